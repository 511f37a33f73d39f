LuaNewRoleGuide = {}

-- Asked before a guide starts; 0 lets it wait.
function LuaNewRoleGuide.PreGuide() return 1 end

-- A bigger game would reveal its buttons one by one as the guides go by.
local function nothing() end
ShowHide, BattleAutoDlg = ShowHide or {}, BattleAutoDlg or {}
ShowHide.NewRoleGuide = ShowHide.NewRoleGuide or nothing
BattleAutoDlg.getInstanceAndShow = BattleAutoDlg.getInstanceAndShow or nothing
