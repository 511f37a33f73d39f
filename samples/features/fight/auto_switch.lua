-- Shows while the automatic fight is on, and stops it.
local Screen = require "fight.screen"
local Switch = require "ui.dialog".define("battleautofightdlg.layout", "BattleAutoFightDlg")

local PLAIN = { [0] = "Attack", "Attack", "Defend" }

local function nameOf(command)
    return PLAIN[command] or GetRoleSkillManager():GetSkillNameByID(command)
end

function Switch:onCreate()
    self:onClick("stop", function() GetBattleManager():EndAutoOperate() end)
end

Switch.getInstanceAndShow = Switch.getInstance

function Switch.CSetVisible(shown)
    if Switch.instance then Switch.instance.window:setVisible(shown) end
end

-- The last commands go on, be it only to defend. Before his first the hero uses a skill.
function Switch.showCommands()
    if not Switch.instance then return end
    local battle, skills = GetBattleManager(), GetRoleSkillManager()
    local hero = battle:GetManulSkillID()
    if hero == 0 and skills then hero = skills:GetAutoFightSkillID() end
    local pet = battle:GetMainBattlePetID() ~= 0 and " | " .. nameOf(battle:GetPetSkillID()) or ""
    Switch.instance:setText("commands", nameOf(hero) .. pet)
end

function Switch.CSetAutoFight(on)
    Switch.showCommands()
    Switch.CSetVisible(on and GetBattleManager():IsInBattle())
    Screen.showTurn(not on and GetBattleManager():IsInBattleOperate())
end

return Switch
