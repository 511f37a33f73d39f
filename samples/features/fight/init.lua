-- The scripts that a battle calls.
local Screen = require "fight.screen"

local FAMOUS_FIGHT = 9020

Battle = { EndBattle = Screen.DestroyDialog }

function Battle.EnterBattle()
    Screen.getInstanceAndShow()
    GetBattleManager():EndAutoOperate() -- each fight begins by hand
end

LuaBattleUIManager = {
    ChangeBattleRound = Screen.beginRound, SetOperateTime = Screen.setTime, SetTotalDamage = Screen.showDamage
}
BattleAutoAndSettingButtonVisible = Screen.showButtons
BattleAutoFightDlg = require "fight.auto_switch"
PetOperateDlg = require "fight.pet_bar"

NuQiSkillOperateDlg = require "fight.rage"
BattlePetSummonDlg = require "fight.summon"

require "fight.duel"
require "npc.services".add(FAMOUS_FIGHT, function() require "battlers.demonstration".play() end)
