/*
 * Receives the battle's messages and passes them on to CBattleManager and its script player. A
 * battle opens with startBattle or startWatching, goes through rounds of choosing and playback,
 * and closes with endBattle. Fighter indices arrive in the sender's numbering and are turned
 * before a battler is looked up. Handlers that would disturb a finished battle ask goesOn first.
 */
#include "app/script/calls.h"
#include "game/battle/battler/battler.h"
#include "game/battle/live/battle_manager.h"
#include "game/battle/live/registration.h"
#include "game/battle/round/decoding.h"
#include "game/battle/round/script_player.h"
#include "game/handling.h"
#include "game/npc/guide/guide.h"
#include "protocol/battle.h"

using namespace kestal::gsp::battle;

namespace {

using Battle = CBattleManager;

/// What comes for a battle that is over would start it again, with nothing to end it.
bool goesOn(const Battle& battle)
{
    return battle.GetBattleState() != eBattleStateNull && battle.GetBattleState() != eBattleStateBeforeBattleEnd;
}

// Gives null when no battler has the index, so the callers test the result.
CBattler* battlerAt(const Battle& battle, int serverIndex)
{
    return battle.FindBattlerByID(battle.turned(serverIndex));
}

void startBattle(Battle& battle, const SSendBattleStart& start)
{
    base::survive([&] {
        battle.takeSides(start.enemyside != 0, {start.friendformation, start.friendformationlevel},
                         {start.enemyformation, start.enemyformationlevel});
    });
    battle.scriptPlayer().ClearBattleDemoScript();
    battle.BeginBattleScene(start.battletype, start.roundnum, start.battleconfigid);
}

void startWatching(Battle& battle, const SSendWatchBattleStart& start)
{
    const Battle::Formation first{start.friendformation, start.friendformationlevel};
    const Battle::Formation second{start.enemyformation, start.enemyformationlevel};
    const bool secondSide = start.enemyside != 0;
    // The watched side's formation must come first. If enemyside is not 0, the two are swapped
    // here, whereas startBattle passes them on as they were sent.
    base::survive([&] { battle.takeSides(secondSide, secondSide ? second : first, secondSide ? first : second); });
    battle.BeginWatchScene(start.battletype, start.roundnum, start.watchid);
}

void addFighters(Battle& battle, const SSendAddFighters& sent)
{
    if (goesOn(battle))
        for (const FighterInfo& fighter : sent.fighters)
            battle.queueBattler(fighterOf(fighter, battle));
}

void startRound(Battle& battle, const SSendRoundStart& round)
{
    if (goesOn(battle))
        battle.scriptPlayer().DoBattleClear();
    // Asked again because the clearing above may have ended the battle, and then no new round must
    // begin.
    if (!goesOn(battle))
        return;
    battle.SetBattleEnvironmentID(round.environmentid);
    // The time comes in seconds, and ResetOperateTime multiplies it by 1000.
    battle.ResetOperateTime(round.operatetime);
    CallScriptFunction("LuaBattleUIManager.SetOperateTime", round.operatetime);
    battle.DealAIActionBeforeOpearte(aiActionsOf(round.aiactions, battle));
}

void takeOperateState(Battle& battle, const SSendBattlerOperateState& sent)
{
    if (CBattler* battler = battlerAt(battle, sent.battleid))
        battler->SetOperateState(static_cast<enumOperateState>(sent.state));
    // The player's own fighter is already waiting while the choosing is still open, so it is
    // closed as if a command had been sent. After the character this leads on to the pet.
    if (sent.state == eOperateStateWait && battle.IsInBattleOperate() && battle.IsMySelf(battle.turned(sent.battleid)))
        battle.FinishBattleOperate(battle.GetOperateMainBatterType());
}

void playRound(Battle& battle, const SSendRoundScript& script)
{
    if (goesOn(battle)) {
        // Must run before the playback, since it judges whether the player gave a command in the
        // choosing that has just ended.
        battle.checkForIdlePlayer();
        finishGuide();
    }
    if (!goesOn(battle))
        return;
    CBattleScriptPlayer& player = battle.scriptPlayer();
    player.setFinalAttributes(wholeAttributes(script.roleattrs), wholeAttributes(script.petattrs));
    // Emptied before this round's actions are added, or those of the last round would run again.
    player.ClearRoundAIAction();
    for (const AIAction& action : script.aiactions)
        player.AddAI(aiActionOf(action, battle));
    for (const NewResultItem& demo : script.results)
        player.PushDemoScript(demoOf(demo, battle));

    battle.SetBattlerOperateStateNull();
    battle.AddNotAddFighterList();
    battle.beginPlayback();
    // Comes last, when the attributes, actions and results of the round are all in the player.
    player.Play();
}

void markAsShown(Battle& battle, const SSendRoundPlayEnd& sent)
{
    if (CBattler* battler = battlerAt(battle, sent.battleid))
        battler->SetDemoShowEnd(true);
}

void endBattle(Battle& battle, const SSendBattleEnd& end)
{
    // Less strict than goesOn: a battle in eBattleStateBeforeBattleEnd still gets its closing
    // actions.
    if (battle.GetBattleState() == eBattleStateNull)
        return;
    battle.RemoveFormationEffect();
    battle.DealAIActionBeforeBattleEnd(aiActionsOf(end.aiactions, battle));
}

void addInstruction(Battle& battle, const SAddConductInfo& sent)
{
    const CBattler* commander = battlerAt(battle, sent.conductorid);
    // An instruction from an unknown commander is still shown, with an empty name. One for an
    // unknown target is dropped.
    if (CBattler* target = battlerAt(battle, sent.targetid))
        target->AddBattleCommand(sent.conduct, commander ? commander->GetName() : L"");
}

void clearInstructions(Battle& battle, const SConductInfoForOneRound& sent)
{
    // Instructions are matched by the commander's name, because AddBattleCommand received only
    // that. If the commander is gone, nothing is cleared.
    if (const CBattler* commander = battlerAt(battle, sent.battleid))
        battle.forEachBattler([name = commander->GetName()](CBattler& battler) { battler.ClearBattleCommand(name); });
}

} // namespace

void game::handleBattleMessages()
{
    onMessages(
        startBattle, startWatching, addFighters, startRound, takeOperateState, playRound, markAsShown, endBattle,
        addInstruction, clearInstructions,
        [](Battle& battle, const SRemoveWatcher& sent) { battle.removeWatcher(sent.battleid); },
        [](Battle& battle, const SSendAlreadyUseItem& sent) { battle.usedItems = sent.useditems; });
}
