#pragma once

#include "base/events.h"
#include "base/singleton.h"

enum enumBattleState : int {
    eBattleStateNull,
    eBattleStateBegin,
    eBattleStateAIBeforeOperate,
    eBattleStateOperateChar,
    eBattleStateOperatePet,
    eBattleStateWait,
    eBattleStateDemo,
    eBattleStateDemoOperate,
    eBattleStateBeforeBattleEnd,
    eBattleStateMax
};

/// The battle that the server runs.
class CBattleManager : public CSingleton<CBattleManager> {
public:
    CBroadcastEvent EventBeginBattle;
    CBroadcastEvent EventEndBattle;
    /// With the battle index.
    CEvent<int> EventBattlerBuffChange;

    enumBattleState GetBattleState() const { return m_state; }
    bool IsInBattle() const;
    bool IsInPVPBattle() const { return m_battleType % 10 == 1; }
    bool isOnBattleWatch() const { return m_watching; }

private:
    enumBattleState m_state = eBattleStateNull;
    int m_battleType = 10;
    bool m_watching = false;
};

/// Null outside the world.
inline CBattleManager* GetBattleManager()
{
    return CBattleManager::m_pInstance;
}
