-- The one skill that costs rage, which the hero gains by every blow taken.
local Rage = require "ui.dialog".define("nuqiskilloperatedlg.layout", "NuQiSkillOperateDlg")

local ROAR = 400001

function Rage:onCreate()
    local skill = kestal.gsp.skill.GetCEquipSkillTableInstance():getRecorder(ROAR)
    local rage = GetMainRoleDataManager():GetMainCharacterAttribute(kestal.gsp.attr.AttrType.SP)
    CSkillBoxControl:GetInstance():SetSkillInfo(CEGUI.toSkillBox(self:child("skill")), ROAR)
    self:setText("name", skill.name)
    self:setText("rage", ("Rage: %d, needs %d"):format(rage, skill.costnum))
    self:child("use"):setEnabled(rage >= skill.costnum)
    self:onClick("use", function()
        GetBattleManager():SetCurSelectedSkillID(ROAR)
        GetBattleManager():SendBattleCommand(0, eSkillOperate)
    end)
    self:onClick("Close", Rage.DestroyDialog)
end

Rage.GetSingletonDialogAndShowIt = Rage.getInstanceAndShow

return Rage
