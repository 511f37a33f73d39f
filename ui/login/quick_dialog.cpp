/*
 * Offers a login with the remembered account, or runs the main script and closes for another one.
 * The connecting function also serves the dialog with typed input: the caller supplies account and
 * password, the login manager the server.
 */
#include "ui/login/quick_dialog.h"

#include "app/frame/application.h"
#include "app/script/script_engine.h"
#include "app/session/login_manager.h"
#include "base/utf8.h"

void CLoginQuickDialog::HandleQuickLoginPushed()
{
    const CLoginManager& login = *GetLoginManager();
    // Only the first press goes on, so that a double tap doesn't connect twice.
    if (std::exchange(m_quickLoginUsed, true))
        return;
    const app::ServerChoice server{login.GetSelectArea(), login.GetSelectServer(), login.GetHost(), login.GetPort()};
    // Connects only if server, account and password are all known.
    if (server.isComplete() && !login.GetAccount().empty() && !login.GetPassword().empty())
        ui::connectToChosenServer(login.GetAccount(), login.GetPassword());
}

void CLoginQuickDialog::HandleLoginPushed()
{
    if (ScriptEngine* scripts = GetScriptEngine())
        scripts->executeScriptFile("main.lua");
    OnClose();
}

void ui::connectToChosenServer(const std::wstring& account, const std::wstring& password)
{
    using base::toUtf8;
    const CLoginManager& login = *GetLoginManager();
    GetGameApplication()->CreateConnection(toUtf8(account), toUtf8(password), toUtf8(login.GetHost()),
                                           toUtf8(login.GetPort()), true, login.GetSelectServer(),
                                           login.GetSelectArea(), authc::Login::AT_AUANY);
}
