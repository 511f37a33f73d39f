local Hud = require "hud.hud"

Hud.addButton { name = "skills", text = "Skills", glyph = "技", order = 20,
                onClick = function() CAcupointLevelupDlg:ToggleOpenHide() end }

-- The sample has no ranks to buy, no guilds, and no tabs beside the acupoints.
local function nothing() end
Hud.onStart(function() CPetAndUserIcon:GetSingletonDialog():SetVipBtnVisable(false) end)
NotifyManager = NotifyManager or { EventLevelChange = nothing }
NotifyManager.SendOpenFactionProtocol = nothing
SkillLable = { DestroyDialog = nothing }
