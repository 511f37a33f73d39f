// From the server's role list to the request to enter the world.

#include "app/bridge/role_reports.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "app/session/world_entry.h"
#include "config/role.h"
#include "config/texts.h"
#include "net/protocol/handlers.h"
#include "protocol/common.h"

using namespace kestal::gsp;

namespace {

// Both login dialogs go, the script's first. The script runs at once, so a caller that is a member
// function must expect that its object may be gone afterwards.
void closeLoginDialogs()
{
    CallScriptFunction("LoginDialog.DestroyDialog");
    app::hooks().closeQuickLoginDialog();
}

/// Codes other than these few are ids of tips themselves.
int tipOfCreationError(int code)
{
    switch (code) {
    case 3:
    case 6:
    case 7: return 140403;
    case 4: return 140404;
    default: return code;
    }
}

} // namespace

void CLoginManager::registerMessages(ProtocolHandlers& handlers)
{
    handlers.on<SRoleList>(onRoleList);
    handlers.on<SCreateRole>([](const SCreateRole& created) { GetLoginManager()->onRoleCreated(created.newinfo); });
    handlers.on<SCreateRoleError>([](const SCreateRoleError& error) {
        GetGameApplication()->TellPlayer(VARQ_UTILS::GetTipsMsg(tipOfCreationError(error.errorcode)));
    });
}

// Being static, this runs even when the login manager is gone: the waiting dialog still closes and
// a role in battle still gets its entry request. Otherwise the list is dropped unless both
// managers exist.
void CLoginManager::onRoleList(const SRoleList& list)
{
    CallScriptFunction("LoginWaitingDialog.DestroyDialog");
    const auto manager = GetLoginManager();
    if (manager)
        manager->SaveAccount();

    // A role still in battle skips the choice, and m_roles stays as it was. The flag alone isn't
    // enough: with an id of 0 the normal path is taken.
    if (list.prevroleinbattle == 1 && list.prevloginroleid > 0) {
        closeLoginDialogs();
        app::requestWorldEntry(list.prevloginroleid);
    } else if (manager && GetGameStateManager()) {
        manager->m_roles.assign(list.roles.begin(), list.roles.end());
        app::setGameState(eGameStateRoleList);
        // Set before UpdateRoleList, which overwrites it when there is exactly one role. With none
        // or several, the server's value stays.
        manager->m_roleIdToEnter = list.prevloginroleid;
        manager->UpdateRoleList();
    }
}

void CLoginManager::UpdateRoleList()
{
    // Taken before the dialogs close, because their scripts may delete this manager. After that
    // not even m_roles may be read.
    const base::LifeToken self = token();
    closeLoginDialogs();
    if (!self.alive())
        return;
    if (m_roles.empty())
        return ShowCreateRoleDialog();
    if (m_roles.size() > 1)
        return ShowSelectRoleDialog();
    // The server's "last played" may be none, or a role that is gone.
    m_roleIdToEnter = m_roles.front().roleid;
    app::requestWorldEntry(m_roleIdToEnter);
}

void CLoginManager::ShowSelectRoleDialog()
{
    m_state = State::SelectingRole;
    RunScriptString("require \"ui.selectroledialog\":getInstanceAndShow()");
}

void CLoginManager::ShowCreateRoleDialog()
{
    m_state = State::CreatingRole;
    RunScriptString("require \"ui.createroledialog\":getInstance()");
}

void CLoginManager::onRoleCreated(const RoleInfo& role)
{
    // Entries with id 0 are removed before the new role joins the list.
    std::erase_if(m_roles, [](const RoleInfo& listed) { return listed.roleid == 0; });
    m_roles.push_back(role);
    m_roleIdToEnter = role.roleid;
    app::reportRoleCreated(role.roleid, role.rolename,
                           role::GetSchoolInfoTableInstance().getRecorder(role.school).name);
    RunScriptString("local dlg = require \"ui.createroledialog\":getInstance()\nif dlg then dlg:DestroyDialog() end");
    app::requestWorldEntry(role.roleid);
    VARQ_UTILS::flurryEvent(L"LoginManager_create_role");
}

// Null for an unknown id. The pointer leads into m_roles, so it holds only until a new list
// arrives or a role is created.
const RoleInfo* CLoginManager::GetRoleInfoByID(int64_t roleId) const
{
    const auto found = std::ranges::find(m_roles, roleId, &RoleInfo::roleid);
    return found == m_roles.end() ? nullptr : &*found;
}
