/*
 * Answers the common questions about the battle through the battle manager, and lets other code
 * wait for its end or hide a dialog while it lasts. Each answer is worked out anew from the
 * manager, so nothing is stored here.
 */
#include "game/battle/battle.h"

#include "game/battle/live/battle_manager.h"
#include "ui/framework/dialog.h"

bool isInBattle()
{
    return GetBattleManager() && GetBattleManager()->IsInBattle();
}

bool isBattleRunning()
{
    return GetBattleManager() && GetBattleManager()->GetBattleState() != eBattleStateNull;
}

bool isWatchingBattle()
{
    // isBattleRunning is true only with a manager, so the second half needs no test of its own.
    return isBattleRunning() && GetBattleManager()->isOnBattleWatch();
}

bool isInPvpBattle()
{
    return isBattleRunning() && GetBattleManager()->IsInPVPBattle();
}

bool isCommandingPet()
{
    return GetBattleManager() && GetBattleManager()->GetBattleState() == eBattleStateOperatePet;
}

void outsideBattle(std::function<void()> work)
{
    if (isBattleRunning())
        GetBattleManager()->afterBattle(std::move(work));
    else
        work();
}

void hideInBattles(CDialog& dialog, std::function<void()> onBegin)
{
    if (const auto battle = GetBattleManager()) {
        dialog.listen(battle->EventBeginBattle, [&dialog, onBegin] {
            dialog.SetVisible(false);
            // The default is an empty function, and calling that would throw.
            if (onBegin)
                onBegin();
        });
        dialog.listen(battle->EventEndBattle, [&dialog] { dialog.SetVisible(true); });
    }
    // The events tell only of changes to come, so a battle already running is dealt with here,
    // without onBegin.
    if (isBattleRunning()) // a little game has no end that would show it again
        dialog.SetVisible(false);
}
