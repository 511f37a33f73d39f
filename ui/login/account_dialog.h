#pragma once

#include "app/session/account_file.h"
#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"
#include "ui/login/password_keys.h"

/// Logs in with an account and a password that the player types.
class CLoginDialog : public CSingletonDialog<CLoginDialog> {
public:
    struct SystemMsgInfo {
        bool shown = false;
        std::wstring title;
        std::wstring content;
    };

    struct WebAddresses {
        std::wstring registration;
        std::wstring passwordRecovery;
        std::wstring notes;
    };

    CLoginDialog() : CSingletonDialog("LoginDialog.layout") {}
    void OnCreate() override;

    void LoginGame();
    /// Offers the accounts used before, and fills in the current one.
    void InitAccountList();
    void LoadAdrInfo();
    /// Advances the fade-in.
    void UpdateAlpha(float seconds);

    void SetSelectServerInfo(const std::wstring& area, const std::wstring& server, const std::wstring& host,
                             const std::wstring& port, int hostType);
    /// The middle of the port range that the server list gives for that server; empty when it isn't listed.
    std::wstring FindPortBuyHost() const;
    const WebAddresses& GetWebAddresses() const { return m_addresses; }

    /// Shows the operator's notice, or hides it.
    void DisplaySystemMsg(const SystemMsgInfo& message);

private:
    /// What stands in the boxes becomes the login manager's account and password.
    void keepTyped();
    void chooseServer();
    void toggleKeys();

    Child<CEGUI::Combobox> m_account{this, "LoginDialog/nameEdit", CEGUI::Combobox::EventTextAccepted,
                                     &CLoginDialog::LoginGame};
    Child<gui::Editbox> m_password{this, "LoginDialog/keyEdit", gui::Editbox::EventTextAccepted,
                                   &CLoginDialog::LoginGame};
    Button m_login{this, "LoginDialog/LoginBtn", &CLoginDialog::LoginGame};
    Child<> m_serverName{this, "LoginDialog/servername", gui::Window::EventMouseClick, &CLoginDialog::chooseServer};
    Child<CEGUI::ToggleButton> m_saveAccount{this, "LoginDialog/saveAccount"};
    Child<CEGUI::ToggleButton> m_forceLogin{this, "LoginDialog/forcelogin"};

    Button m_toggleKeys{this, "LoginDialog/keyEdit/SoftkeyboradBT", &CLoginDialog::toggleKeys};
    Child<> m_keysPanel{this, "loginBack/softkeybroad/background"};
    ui::PasswordKeys m_keys{m_password};

    Child<> m_notice{this, "loginBack/back/back"};
    Child<> m_noticeTitle{this, "loginBack/back/systemmsg/title"};
    Child<gui::RichEditbox> m_noticeText{this, "loginBack/back/systemmsg"};
    Child<> m_refreshNotice{this, "loginBack/back/refreshbtn"};

    app::ServerChoice m_server;
    WebAddresses m_addresses;
    float m_fadeInSeconds = 0;
};
