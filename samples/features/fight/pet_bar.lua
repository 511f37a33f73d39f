-- The pet's commands, which are asked for after the character's.
local Screen = require "fight.screen"
local Bar = require "ui.dialog".define("petoperatedlg.layout", "PetOperateDlg")

function Bar:onCreate()
    Screen.hint "Now your pet's move."
    self:onClick("attack", function() GetGameUIManager():AddMessageTip("Tap the pet's target.") end)
    self:onClick("skill", function() CBattleSkillPanel:ToggleOpenHide() end)
    self:onClick("defend", function() GetBattleManager():SendBattleCommand(0, eDefenceOperate) end)
    self:onClick("auto", function() GetBattleManager():BeginAutoOperate() end)
end

Bar.GetSingletonDialogAndShowIt = Bar.getInstanceAndShow

function Bar.CSetVisible(shown)
    if Bar.instance then Bar.instance.window:setVisible(shown) end
end

return Bar
