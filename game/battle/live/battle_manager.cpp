#include "game/battle/live/battle_manager.h"

#include "app/frame/application.h"

bool CBattleManager::IsInBattle() const
{
    return m_state != eBattleStateNull || GetGameApplication()->IsLittleGameState();
}
