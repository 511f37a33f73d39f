-- The client calls these, but the sample game has no such dialogs and nothing to do then.
local function nothing() end

BattleAutoDlg = { getInstanceAndShow = nothing, CSetVisible = nothing }
BattleAutoFightDlg = { CSetVisible = nothing }
CheckTipsWnd = { OnLButtonDown = nothing }
FormationManager = { InitFormation = nothing }
LoginDialog = { DestroyDialog = nothing }
