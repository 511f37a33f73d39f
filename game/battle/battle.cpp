#include "game/battle/battle.h"

#include "game/battle/live/battle_manager.h"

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
