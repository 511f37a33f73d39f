#include "app/session/world_entry.h"

#include "app/bridge/device_info.h"
#include "app/bridge/host.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"
#include "base/survive.h"
#include "config/framework/manager.h"
#include "protocol/common.h"

namespace {

constexpr float kBarWaitingForTables = 10;

void sendEnterWorld(int64_t roleId, int displayedPlayers)
{
    kestal::gsp::CEnterWorld request;
    request.roleid = roleId;
    request.rolesnum = displayedPlayers;
    if (ZVOR::CNetConnection* connection = GetNetConnection())
        connection->send(request);
}

/// It has stayed up until now, so that the player has something to see. The loading screen and the login go on.
void leaveLastServersWorld()
{
    CGameApplication& game = *GetGameApplication();
    const bool isLoading = game.IsShowLoginBar();
    const auto login = std::make_shared<CLoginManager*>();
    app::setGameState(eGameStateRunning); // what the world still sends is not for this server
    game.leaveLater([=] { *login = std::exchange(CLoginManager::m_pInstance, nullptr); });
    game.ExitGame(eExitToLoginTypeChangeLogin);
    game.SetShowLoginBar(isLoading);
    game.leaveLater([=, &game] {
        // There is another login when a script has asked for the login screen meanwhile.
        if (CLoginManager* const next = std::exchange(CLoginManager::m_pInstance, *login)) {
            CLoginManager::RemoveInstance();
            CLoginManager::m_pInstance = next;
            return game.SetShowLoginBar(false);
        }
        app::hooks().exitGuiToRoles();
        if (isLoading)
            game.BeginDrawServantIntro();
    });
}

} // namespace

void app::requestWorldEntry(int64_t roleId)
{
    CGameApplication& game = *GetGameApplication();
    const bool tablesReady = CGameApplication::m_bXmlBeanReady;
    game.BeginDrawServantIntro();
    game.DrawLoginBar(tablesReady ? kBarWaitingForServer : kBarWaitingForTables);
    if (const auto login = GetLoginManager())
        login->Exit();
    game.SetShowLoginBar(true);

    if (tablesReady) {
        sendEnterWorld(roleId, CallScriptFunction("AdvanSettingDlg.GetMaxDisplayPlayerNum"));
    } else {
        game.SetWaitToEnterWorld(true);
        game.SetEnterWorldRoleID(roleId);
    }
}

void CGameApplication::OnXmlBeanReady()
{
    m_bXmlBeanReady = true;
    if (std::exchange(m_waitingToEnterWorld, false))
        sendEnterWorld(std::exchange(m_roleIdToEnter, 0), m_maxDisplayedPlayers);
}

void CGameApplication::AddAsyncLoadBeanTask()
{
    // Opening the tables reads nothing, and only the GL thread may do it.
    // Not one of the engine's tasks: a return to the login screen drops those.
    app::postHostAnswer([] {
        XMLCONFIG::InitialAsync();
        GetGameApplication()->OnXmlBeanReady();
    });
}

void app::enterWorld(const kestal::gsp::RoleDetail& role)
{
    ZVOR::CNetConnection* connection = GetNetConnection();
    if (connection && !connection->hasEntered() && managers()[Manager::scene].isPresent()) {
        leaveLastServersWorld();
        return GetGameApplication()->onceLeft(base::whileAlive(*connection, [role] { enterWorld(role); }));
    }
    if (connection)
        connection->enterWorld();
    GetGameApplication()->StartGame();
    base::inTurn({
        [] { CDeviceInfo::SendSystemInfo(); },
        [&] { hooks().enterWorld(role); },
    });
}
