// Leaving the world: asked for at any time, and carried out when nothing of the world is running.

#include "app/bridge/host.h"
#include "app/bridge/role_reports.h"
#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/services/operate_state.h"
#include "app/session/net_connection.h"
#include "base/survive.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"

using app::managers;
using app::ManagerSlot;

namespace {

/// A logout does what all the others do.
int reachOf(enumExitType type)
{
    switch (type) {
    case eExitToLoginTypeLogout: return 2;
    case eExitToLoginTypeChangeLogin: return 1;
    default: return 0;
    }
}

/// The next message, or the next answer of the host, may lead into the next world.
void holdArrivals(bool held)
{
    Lorivane::GetEngine()->HoldUserTask(held);
    app::holdHostAnswers(held);
}

} // namespace

void CGameApplication::ExitGame(enumExitType type, int reason)
{
    if (type == eExitToLoginTypeLogout)
        m_connectingLater.endLife();
    if (!m_exit) {
        beginLeaving();
        leaveLater([this] { carryOutExit(); });
        leaveLater([this] { m_exit.reset(); });
    }
    // Asked for twice, perhaps by a script that the exit itself calls.
    if (!m_exit || reachOf(type) > reachOf(m_exit->type))
        m_exit = {type, reason};
}

void CGameApplication::leaveLater(std::function<void()> leave)
{
    m_leaving.push_back(std::move(leave));
    holdArrivals(true);
}

void CGameApplication::leaveNow()
{
    if (!isLeaving())
        return;
    for (const auto& step : std::exchange(m_leaving, {}))
        base::survive(step);
    holdArrivals(isLeaving());
}

void CGameApplication::onceLeft(std::function<void()> work)
{
    if (isLeaving())
        m_leaving.push_back(std::move(work));
    else
        work();
}

/// At once, because what scripts set and ask from now on is meant for the next screen.
void CGameApplication::beginLeaving()
{
    base::survive([this] { reportLogout(); });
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
        base::survive([this] { EndDrawServantIntro(); });
    EndAdjustScreenRoleNum();
    base::survive([this] { m_questions = app::hooks().setQuestionsAside(); });
}

void CGameApplication::reportLogout() const
{
    if (const auto role = app::hooks().playedRole()) {
        const int played = Lorivane::elapsedBetween(m_gameStartedAt, Lorivane::GetMilliSeconds());
        app::reportRoleLogout(role->name, role->level, played / 1000);
    }
}

void CGameApplication::carryOutExit()
{
    const auto [type, reason] = *m_exit;
    leaveWorld([&] {
        if (type == eExitToLoginTypeLogout) {
            base::inTurn({
                [&] { DestroyNetConnection(); },
                [] { Lorivane::GetEngine()->ClearUserTask(); }, // no message of the old session may run
                [&] { StartLogin(); },
                [&] { app::hooks().exitGuiToLogin(reason); },
            });
        } else if (type == eExitToLoginTypeChangeLogin) {
            CGameOperateState::RemoveInstance();
            app::hooks().setGameUiVisible(true); // it may have hidden the controls
        }
    });
    if (m_exit->type != type)
        carryOutExit();
}

/// The role's data and items outlast `between`, in which the dialogs that show them are closed.
void CGameApplication::leaveWorld(const std::function<void()>& between)
{
    m_questions.reset();
    managers().perform(app::order::kLeaveFirst, &ManagerSlot::destroy);
    base::survive(between);
    managers().perform(app::order::kLeaveLast, &ManagerSlot::destroy);
    app::hooks().resetChatChannel();
}
