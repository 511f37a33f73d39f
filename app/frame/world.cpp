#include "app/bridge/role_reports.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/services/operate_state.h"
#include "app/session/net_connection.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"

using app::Manager;
using app::managers;
using app::ManagerSlot;

void CGameApplication::StartLogin()
{
    if (CGameOperateState* cursor = GetGameOperateState())
        cursor->ResetCursor();
    app::setGameState(eGameStateLogin);
    managers().create(app::order::kLoginScreen);
    managers().start(app::order::kLoginScreen);
}

void CGameApplication::FinishLogin()
{
    app::setGameState(eGameStateRunning);
    app::hooks().clearLogin();
}

void CGameApplication::StartGame()
{
    managers().start(app::order::kBeforePlay);
    FinishLogin();
    InitFont();
    app::InitSpecialEffectList(m_specialEffects);

    const bool hadBattle = managers()[Manager::battle].isPresent();
    managers().start(app::order::kPlay);
    if (!hadBattle)
        managers().perform(app::order::kApplySettings, &ManagerSlot::applySettings);
    m_gameStartedAt = Lorivane::GetMilliSeconds();
}

void CGameApplication::ExitGame(enumExitType type, int reason)
{
    leaveWorld([&] {
        if (type == eExitToLoginTypeLogout) {
            DestroyNetConnection();
            Lorivane::GetEngine()->ClearUserTask(); // no message of the old session may run
            StartLogin();
            app::hooks().exitGuiToLogin(reason);
        } else if (type == eExitToLoginTypeChangeLogin) {
            if (CGameOperateState* cursor = GetGameOperateState())
                cursor->ResetCursor(); // or the controls that it hides would stay hidden
            CGameOperateState::RemoveInstance();
        }
    });
}

/// The role's data and items outlast `between`, in which the dialogs that show them are closed.
void CGameApplication::leaveWorld(const std::function<void()>& between)
{
    if (const auto role = app::hooks().playedRole()) {
        const int played = Lorivane::elapsedBetween(m_gameStartedAt, Lorivane::GetMilliSeconds());
        app::reportRoleLogout(role->name, role->level, played / 1000);
    }
    m_waitingToEnterWorld = false;
    m_roleIdToEnter = 0;
    m_showLoadingBar = false;
    m_specialEffects.clear();
    // What scripts had switched for the world would lock the player out of the login screen or of the next world.
    m_littleGame = false;
    m_drawScene = m_drawUi = true;
    if (m_connection)
        m_connection->setInWorld(false);
    if (m_loading)
        EndDrawServantIntro();
    EndAdjustScreenRoleNum();

    managers().perform(app::order::kLeaveFirst, &ManagerSlot::destroy);
    between();
    managers().perform(app::order::kLeaveLast, &ManagerSlot::destroy);
    app::hooks().resetChatChannel();
}

void CGameApplication::EnterBattleDemo()
{
    app::setGameState(eGameStateBattleDemo);
}

void CGameApplication::EnterBattleAnimEdit()
{
    app::setGameState(eGameStateBattleAnimEdit);
}

void CGameApplication::ExitBattleDemo()
{
    app::setGameState(eGameStateLogin);
}

void CGameApplication::ExitBattleAnimEdit()
{
    app::setGameState(eGameStateLogin);
}
