-- Shows while the automatic fight is on, and stops it.
local Screen = require "fight.screen"
local Switch = require "ui.dialog".define("battleautofightdlg.layout", "BattleAutoFightDlg")

function Switch:onCreate()
    self:onClick("stop", function() GetBattleManager():EndAutoOperate() end)
end

Switch.getInstanceAndShow = Switch.getInstance

function Switch.CSetVisible(shown)
    if Switch.instance then Switch.instance.window:setVisible(shown) end
end

function Switch.CSetAutoFight(on)
    Switch.CSetVisible(on and GetBattleManager():IsInBattle())
    Screen.showTurn(not on and GetBattleManager():IsInBattleOperate())
end

return Switch
