#pragma once

#include "ui/framework/dialog.h"

/// Logs in with the account and on the server that the login manager remembers.
class CLoginQuickDialog : public CSingletonDialog<CLoginQuickDialog> {
public:
    CLoginQuickDialog() : CSingletonDialog("loginquickdialog.layout") {}

private:
    void HandleQuickLoginPushed();
    void HandleLoginPushed();

    Button m_quickLogin{this, "loginquick/LoginBtn0", &CLoginQuickDialog::HandleQuickLoginPushed};
    Button m_otherAccount{this, "loginquick/LoginBtn1", &CLoginQuickDialog::HandleLoginPushed};
    bool m_quickLoginUsed = false;
};

namespace ui {

/// Connects to the server that the login manager has chosen. The login manager must exist.
void connectToChosenServer(const std::wstring& account, const std::wstring& password);

} // namespace ui
