#pragma once

#include "ui/framework/dialog.h"

/// After a young role's defeat: one way to grow stronger, drawn from those whose reminders are lit.
class CDeathNoteDlg : public CSingletonDialog<CDeathNoteDlg> {
public:
    CDeathNoteDlg() : CSingletonDialog("warndialog.layout") {}
    void OnCreate() override;

private:
    void HandleOKClick();

    Button m_ok{this, "warndialog/ok", &CDeathNoteDlg::HandleOKClick};
    Button m_close{this, "warndialog/closed", &CDeathNoteDlg::OnClose};
    void (*m_follow)() = nullptr;
};
