/*
 * Runs one frame of the application and hands out its touches. A tick finishes the start, moves
 * the clock and lets the host's answers in before it ticks the login and the GUI, then either the
 * battle demo or the open world. Drawing the UI is also where a lost connection becomes a logout
 * and where queued tips reach the GUI. Managers get their turns through the manager table, so the
 * lists in manager_order.h decide who is served and in which order.
 */
#include "app/bridge/host.h"
#include "app/entry.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/session/net_connection.h"
#include "app/session/world_entry.h"
#include "base/log.h"
#include "config/texts.h"
#include "platform/app.h"

namespace {

using app::Manager;
using app::managers;
using app::ManagerSlot;

// OnWindowsMessage returns these as plain ints, 0 to 2 in this order.
enum TouchResult { notHandled, handledByGame, handledByGui };

constexpr int kConnectionLostText = 1136;

} // namespace

void CGameApplication::OnTick(int now, int delta)
{
    // A start that ended in the background has drawn no last loading screen.
    finishStart();
    // The clock moves before the answers and the managers run, so they work with this frame's
    // server time.
    advanceClock(now, delta);
    app::runHostAnswers();
    // The flag tells the connection that the player can only wait: the loading bar shows, or the
    // world is gone and no dialog has come.
    if (m_connection)
        m_connection->limitWait(delta, m_showLoadingBar || seesNothing());
    managers().run(app::order::kLogin, &ManagerSlot::tick, now, delta);
    managers().run(app::order::kGui, &ManagerSlot::tick, now, delta);
    tickWorld(now, delta);
}

bool CGameApplication::IsWorldOpen() const
{
    // A program without a scene of its own plays as soon as it is in the game.
    const ManagerSlot& scene = managers()[Manager::scene];
    return app::isInGame() && (!scene.exists || scene.exists());
}

/// The world has been left for a screen that hasn't come.
bool CGameApplication::seesNothing() const
{
    return app::isInGame() && !IsWorldOpen() && !app::hooks().showsDialogs();
}

void CGameApplication::tickWorld(int now, int delta)
{
    // The demo has a game state of its own, in which IsWorldOpen is false, so it has to be asked
    // for first.
    if (GetGameStateManager() && GetGameStateManager()->getGameState() == eGameStateBattleDemo)
        return managers().run(app::order::kTickInDemo, &ManagerSlot::tick, now, delta);
    if (!IsWorldOpen())
        return;
    LuaTick(delta);
    managers().run(app::order::kTickInGame, &ManagerSlot::tick, now, delta);
}

void CGameApplication::OnBeforeRender(int now)
{
    managers().run(app::order::kBeforeRender, &ManagerSlot::beforeRender, now);
}

void CGameApplication::OnUpdateSpriteAction(Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE type)
{
    managers().run(app::order::kSpriteActions, &ManagerSlot::spriteAction, sprite, type);
}

void CGameApplication::OnRenderUI(int now)
{
    // Read and cleared in one step, so that one loss causes one logout. ExitGame only queues the
    // steps of leaving; leaveNow runs them at once, and the drawing below finds the world already
    // left.
    if (m_connectionLost.exchange(false)) {
        ExitGame(eExitToLoginTypeLogout);
        leaveNow(); // nothing of the world is running here
        TellPlayer(VARQ_UTILS::GETSTRING(kConnectionLostText));
    }
    // The list is emptied before the loop, so a tip that is queued meanwhile waits for the next
    // frame and doesn't disturb the iteration.
    for (const auto& [text, echo] : std::exchange(m_toTell, {}))
        app::hooks().addMessageTip(text, echo);
    // What is drawn later lies on top. The two switches each hold back one layer only: a battle
    // still draws under and after the GUI when both are off.
    managers().run(app::order::kLogin, &ManagerSlot::draw, now);
    if (m_drawScene)
        managers().run(app::order::kScene, &ManagerSlot::draw, now);
    managers().run(app::order::kDrawUnderGui, &ManagerSlot::drawUnderUi, now);
    if (m_drawUi)
        managers().run(app::order::kGui, &ManagerSlot::draw, now);
    managers().run(app::order::kDrawAfterGui, &ManagerSlot::draw, now);
    if (m_showLoadingBar) {
        app::hooks().drawLoadingBar(app::kBarWaitingForServer);
        base::log(base::LogPriority::Verbose, "main", "draw login bar ");
    }
    app::hooks().updateGuiTextureState();
}

void CGameApplication::TellPlayer(const std::wstring& text, app::TipEcho echo)
{
    m_toTell.emplace_back(text, echo);
}

int CGameApplication::OnWindowsMessage(unsigned param, unsigned code, int x, int y)
{
    const auto touch = app::Touch::decode(param, code, x, y);
    // A press that closes the soft keyboard is used up by it and reaches no manager.
    if (touch.kind == app::Touch::Kind::press && app::hooks().closeKeyboard(x, y))
        return handledByGame;
    // Only the GUI hears of a cancelled touch, and its answer doesn't change the result.
    if (touch.kind == app::Touch::Kind::cancel) {
        managers().touch(Manager::gameUi, touch);
        return handledByGui;
    }
    // An active guide takes whatever falls outside the spot that it points at.
    if (managers().touch(Manager::newRoleGuide, touch) || m_firstEntryBlackout)
        return handledByGame;
    // A running cut-scene swallows the touch whether it takes it or not, so nothing behind it can
    // be tapped.
    if (managers()[Manager::sceneMovie].isActive()) {
        managers().touch(Manager::sceneMovie, touch);
        return handledByGame;
    }
    // The last argument counts a touch as taken when the GUI fails on it, so it doesn't fall
    // through to the world behind a dialog.
    if (managers().touch(Manager::gameUi, touch, true))
        return handledByGui;
    return touchWorld(touch) ? handledByGame : notHandled;
}

bool CGameApplication::touchWorld(const app::Touch& touch)
{
    if (!app::isInGame() || m_loading || !managers()[Manager::scene].isPresent() ||
        !managers()[Manager::mainCharacter].isPresent())
        return false;
    // In a battle the main character isn't asked, even when the battle declines the touch.
    const Manager receiver = managers()[Manager::battle].isActive() ? Manager::battle : Manager::mainCharacter;
    if (managers().touch(receiver, touch))
        return true;
    // The press stays unhandled for the caller, although the object under the finger is updated.
    if (touch.kind == app::Touch::Kind::press)
        app::hooks().updateObjectUnderFinger(touch.at);
    return false;
}

void CGameApplication::applicationDidEnterBackground()
{
    SetReloadAllTexturesState(false);
    SetBackgroundMode(true);
}

void CGameApplication::applicationEnterForeground()
{
    SetBackgroundMode(false);
    base::log(base::LogPriority::Debug, "main", "OnReloadAllTexture: applicationEnterForeground");
}

// DrawLoginBar asks for this flag through IsInBackground and draws no frame while it is set.
void SetBackgroundMode(bool background)
{
    plat::app().set_background(background);
}

bool IsInBackground()
{
    return plat::app().in_background();
}
