#pragma once

#include "base/singleton.h"

enum eGameState {
    eGameStateLogin,
    eGameStateRoleList,
    eGameStateRunning,
    eGameStateBattleDemo,
    eGameStateBattleAnimEdit
};

/// Where the player is. Made with the GUI, and kept until the process ends.
class CGameStateManager : public CSingleton<CGameStateManager> {
public:
    eGameState getGameState() const { return m_state; }
    void setGameState(eGameState state) { m_state = state; }

private:
    eGameState m_state = eGameStateLogin;
};

inline CGameStateManager* GetGameStateManager()
{
    return CGameStateManager::m_pInstance;
}

namespace app {

inline bool isInGame()
{
    return GetGameStateManager() && GetGameStateManager()->getGameState() == eGameStateRunning;
}

/// Does nothing before the GUI's start.
inline void setGameState(eGameState state)
{
    if (CGameStateManager* manager = GetGameStateManager())
        manager->setGameState(state);
}

} // namespace app
