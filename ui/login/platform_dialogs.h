#pragma once

#include "ui/framework/dialog.h"

/// The first screen. Its button has the account platform log the player in.
class CAndroidLoginDialog : public CSingletonDialog<CAndroidLoginDialog> {
public:
    CAndroidLoginDialog();
    void OnCreate() override;

    /// Shows the dialog. `autoLogin` goes on as its button would; else `platformLogin` asks the platform in any case.
    static void ShowLogin(bool autoLogin, bool platformLogin);
    /// Goes on to the choice of server, by way of the platform unless that knows the player already.
    static void Login();

private:
    void HandleLogin();

    Button m_login{this, "loginquicksimple/LoginBtn1", &CAndroidLoginDialog::HandleLogin};
};

/// The platform's answer to a login; 0 is success.
void androidOnLogin(void* context, int result);

/// The same screen for a platform that the scripts drive: its button does nothing by itself.
class C91LoginDialog : public CSingletonDialog<C91LoginDialog> {
public:
    C91LoginDialog() : CSingletonDialog("loginquicksimple.layout") {}

    void SetLoginButtonVisible(bool visible) { m_login->setVisible(visible); }

private:
    Button m_login{this, "loginquicksimple/LoginBtn1"};
};
