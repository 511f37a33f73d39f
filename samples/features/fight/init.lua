-- The scripts that a battle calls.
local Screen = require "fight.screen"

local FAMOUS_FIGHT = 9020

local function nothing() end

local function saying(words)
    return function() GetGameUIManager():AddMessageTip(words) end
end

Battle = { EndBattle = Screen.DestroyDialog }

function Battle.EnterBattle()
    Screen.getInstanceAndShow()
    GetBattleManager():EndAutoOperate() -- each fight begins by hand
end

LuaBattleUIManager = { ChangeBattleRound = Screen.beginRound, SetOperateTime = Screen.setTime, SetTotalDamage = nothing }
BattleAutoAndSettingButtonVisible = Screen.showButtons
BattleAutoFightDlg = require "fight.auto_switch"
PetOperateDlg = require "fight.pet_bar"

-- The sample game has neither rage skills nor a change of pets.
NuQiSkillOperateDlg = { GetSingletonDialogAndShowIt = saying "You know no rage skill.", DestroyDialog = nothing }
BattlePetSummonDlg = { getInstanceAndShow = saying "No other pet hears you in these hills.", DestroyDialog = nothing }

require "npc.services".add(FAMOUS_FIGHT, function() require "battlers.demonstration".play() end)
