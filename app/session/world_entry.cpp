#include "app/session/world_entry.h"

#include "app/bridge/device_info.h"
#include "app/bridge/host.h"
#include "app/bridge/role_reports.h"
#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"
#include "config/framework/manager.h"
#include "protocol/common.h"

namespace {

// Where the loading bar stands.
constexpr float kWaitingForTables = 10;
constexpr float kWaitingForServer = 20;

constexpr int kLastLevelFoughtByHand = 5;

void sendEnterWorld(int64_t roleId, int displayedPlayers)
{
    kestal::gsp::CEnterWorld request;
    request.roleid = roleId;
    request.rolesnum = displayedPlayers;
    if (ZVOR::CNetConnection* connection = GetNetConnection())
        connection->send(request);
}

/// A subsystem that is no part of the program isn't missed.
bool isMissing(app::Manager manager)
{
    const app::ManagerSlot& slot = app::managers()[manager];
    return slot.exists && !slot.exists();
}

} // namespace

void app::requestWorldEntry(int64_t roleId)
{
    CGameApplication& game = *GetGameApplication();
    const bool tablesReady = CGameApplication::m_bXmlBeanReady;
    game.BeginDrawServantIntro();
    game.DrawLoginBar(tablesReady ? kWaitingForServer : kWaitingForTables);
    if (CLoginManager* login = GetLoginManager())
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
    CGameApplication& game = *GetGameApplication();
    game.StartGame();
    CDeviceInfo::SendSystemInfo();
    if (isMissing(Manager::roleData) || isMissing(Manager::scene))
        return;

    const WorldEntryReceivers& receivers = hooks().worldEntry;
    receivers.beginScene();
    game.DrawLoginBar(kWaitingForServer);
    reportRoleLogin(role.rolename, role.level);

    const WorldEntry entry{role, mainCharacterOf(role)};
    receivers.character(entry);
    receivers.mainCharacter(entry);
    receivers.formations(entry);
    receivers.items(entry);
    receivers.petsAndTitles(entry);
    managers().create(std::array{Manager::tasks});
    if (role.level > kLastLevelFoughtByHand) {
        receivers.beginAutoOperate();
        CallScriptFunction("BattleAutoFightDlg.CSetVisible", false);
    }
    VARQ_UTILS::flurryEvent(L"enter_game", true);
}
