local Hud = require "hud.hud"

require "character.titles"
require "character.vip"

Hud.addButton { name = "skills", text = "Skills", glyph = "技", order = 20, panel = CAcupointLevelupDlg,
                onClick = function() CAcupointLevelupDlg:ToggleOpenHide() end }

local TIGER_TALLY = 36900

-- Goes on to the server, which awakens the role.
function LuaUseItem(item)
    if item ~= TIGER_TALLY then return end
    Hud.closePanelsBut("skills")
    CAcupointLevelupDlg:GetSingletonDialogAndShowIt():OnUseHuFu()
end

-- The sample has no guilds, and no tabs beside the acupoints.
local function nothing() end
NotifyManager = NotifyManager or { EventLevelChange = nothing }
NotifyManager.SendOpenFactionProtocol = nothing
SkillLable = { DestroyDialog = nothing }
