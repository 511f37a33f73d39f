// The GUI as the player enters the world and leaves it.

#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "ui/boxes/message_button_list.h"
#include "ui/boxes/message_manager.h"
#include "ui/framework/distance_timer.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"

using app::Manager;
using namespace app::order;

namespace {

/// How far the loading bar has come when each part of the main screen is open.
constexpr float kBarAfterPart[] = {33, 37, 39, 41, 45, 51};
// The values stand in the order of kMainScreen. A part added there without a value here doesn't
// compile.
static_assert(std::size(kBarAfterPart) == std::size(kMainScreen));
constexpr float kBarStep = 2;

void showAutoBattleSwitch()
{
    if (ui::hooks().hasAutoBattle())
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    else
        CallScriptFunction("BattleAutoDlg.CSetVisible", false);
}

void tellWorldLeft(app::ManagerTable::Order order)
{
    app::managers().perform(order, &app::ManagerSlot::worldLeft);
}

void destroy(app::ManagerTable::Order order)
{
    app::managers().perform(order, &app::ManagerSlot::destroy);
}

} // namespace

void CGameUImanager::OnGameStart()
{
    float bar = kBarAfterPart[0];
    // Draws the bar in steps of 2 up to and including the value, and leaves it one step beyond.
    // The first part draws 33 and leaves 35; a second part at 37 then draws 35 and 37 and leaves
    // 39.
    const auto advanceTo = [&](float value) {
        for (; bar <= value; bar += kBarStep)
            GetGameApplication()->DrawLoginBar(bar);
    };
    for (size_t index = 0; const Manager part : kMainScreen) {
        if (part == bag) {
            openPart(showAutoBattleSwitch);
            // The value is a copy of the bar, so exactly one step is drawn: from 41 it draws 41
            // and stops at 43.
            advanceTo(bar);
        }
        if (app::managers()[part].worldOpened)
            openPart([part] { base::survive(app::managers()[part].worldOpened, part); });
        // Also reached by a part without worldOpened, since the index must keep pace with
        // kMainScreen.
        advanceTo(kBarAfterPart[index++]);
    }
    startScripts();
    GetGameApplication()->DrawLoginBar(100);
    // Set last, so PlayUISound stays silent while the parts open.
    m_gameStarted = true;
}

bool CGameUImanager::opensWhole(const std::function<void()>& open)
{
    // The system's counter is compared before and after: if it has changed, a layout was left out
    // while this part opened.
    const int layoutsLeftOut = m_gui->layoutsLeftOut();
    base::survive(open);
    return m_gui->layoutsLeftOut() == layoutsLeftOut;
}

void CGameUImanager::openPart(std::function<void()> open)
{
    // The part has already run once by now, perhaps with some of its layouts. It is kept to run
    // again from its beginning, so whatever is passed here must bear being opened twice.
    if (!opensWhole(open))
        m_partsLeftOut.push_back(std::move(open));
}

void CGameUImanager::startScripts()
{
    // They add to the other parts, and so start again after one that comes later.
    const bool areWhole = opensWhole([] { CallScriptFunction("ShowHide.OnGameStart"); });
    // False also when only the scripts lacked a layout. The list is then empty, and
    // openPartsLeftOut just starts the scripts again.
    m_hasAllParts = areWhole && m_partsLeftOut.empty();
}

void CGameUImanager::openPartsLeftOut()
{
    if (m_hasAllParts)
        return;
    m_gameStarted = false; // as when they opened first
    // openPart may put a part back on the list, so the list is emptied first and the loop walks
    // over the old contents. If two parts were waiting and one fails again, the new list holds
    // that one.
    for (const auto& open : std::exchange(m_partsLeftOut, {}))
        openPart(open);
    startScripts();
    m_gameStarted = true;
}

void CGameUImanager::bringBackWhatWasLeftOut()
{
    Lorivane::GetEngine()->GetRenderer()->OnReloadAllTexture();
    // Two passes, so that the textures of all these managers are released before the first is
    // loaded again.
    app::managers().perform(kNameTextures, &app::ManagerSlot::releaseTextures);
    app::managers().perform(kNameTextures, &app::ManagerSlot::reloadTextures);
    // Textures come back first, then layouts, and the parts of the main screen after both, since
    // opening them needs layouts.
    m_gui->tryAgain();
    endDialogsLeftOut();
    ui::hooks().outsideBattle([this] {
        ui::hooks().loadMissingMap();
        openPartsLeftOut();
    });

    // Before the world, a screen without any dialog would have no way on.
    const auto login = GetLoginManager();
    if (!login || app::isInGame() || ShowsDialogs() || GetGameApplication()->IsShowLoginBar())
        return;
    switch (login->GetLoginState()) {
    case CLoginManager::State::SelectingRole: return login->ShowSelectRoleDialog();
    case CLoginManager::State::CreatingRole: return login->ShowCreateRoleDialog();
    default:
        if (!GetNetConnection())
            app::hooks().showLogin(false, false);
    }
}

void CGameUImanager::OnExitGameToLogin(int /*reason*/)
{
    // Falls before anything closes, so PlayUISound is silent during the whole teardown.
    m_gameStarted = false;
    tellWorldLeft(kLeftBeforeDialogs);
    // The sheet must be cleared before the login screen opens, or clearSheet would destroy the new
    // screen's windows too. The waiting messages follow after it for the same reason.
    base::inTurn({
        [this] { closeDialogs(); },
        [] { RemoveAllUIEffect(); },
        [] { CallScriptFunction("LuaUIManager.Exit"); },
        [this] { clearSheet(); },
        [this] { dropNewItems(); },
        [] { destroy(kEndBeforeLogin); },
        [] { app::hooks().showLogin(false, false); },
        // Asked since the exit was asked for.
        [] { CMessageButtonListDlg::Follow(GetMessageManager()->GetMessageList()); },
        [] { destroy(kEndAfterLogin); },
    });
}

void CGameUImanager::OnExitGameToSelectRole()
{
    // Unlike the exit to the login, this one opens no screen, keeps the queue of new items and
    // doesn't call the scripts' exit.
    m_gameStarted = false;
    tellWorldLeft(kLeftBeforeDialogs);
    base::inTurn({
        [this] { closeDialogs(); },
        [] { tellWorldLeft(kLeftForRoles); },
        [] { RemoveAllUIEffect(); },
        [this] { clearSheet(); },
        [] { destroy(kEndForRoles); },
    });
}

void CGameUImanager::OnExitGameApp()
{
    m_gameStarted = false;
    // UnInitGameUI runs this before it deletes the system. No manager is told here that the world
    // was left.
    base::inTurn({
        [this] { closeDialogs(); },
        [] { RemoveAllUIEffect(); },
        [this] { clearSheet(); },
    });
    destroy(kEndWithProgram);
}

void CGameUImanager::closeDialogs()
{
    closeKeyboard();
    // Parts left out belong to the world that ends. With the list empty and the flag true, memory
    // that comes back later opens none of them over another screen.
    m_partsLeftOut.clear();
    m_hasAllParts = true;
    destroyAllDialogs();
    CCheckDisTimer::getInstance().CancelAll();
}

void CGameUImanager::clearSheet()
{
    // Clears whichever sheet shows now, which need not be the root. The sheet itself stays and can
    // take new windows at once.
    if (IsInitialised() && m_gui->getGUISheet())
        gui::of(m_gui->getGUISheet()).cleanupNonAutoChildren();
}
