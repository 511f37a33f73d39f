#pragma once

#include "game/role/items/role_item.h"
#include "ui/framework/dialog.h"

#include <CEGUI/widgets/Spinner.h>

/// Asks how many to take off a stack, and puts them on the drag cell. It sends nothing.
class CSplitItemDialog : public CSingletonDialog<CSplitItemDialog> {
public:
    CSplitItemDialog() : CSingletonDialog("SplitItemDlg.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE) {}
    void OnCreate() override;
    void SetSplitItem(CRoleItem* item);

private:
    void HandleOkBtnClicked();
    void HandleNumChange();
    CEGUI::Editbox* editbox() const;

    Child<CEGUI::Spinner> m_count{this, "SplitItemDlg/numEdit", CEGUI::Spinner::EventValueChanged,
                                  &CSplitItemDialog::HandleNumChange};
    Button m_ok{this, "SplitItemDlg/OK", &CSplitItemDialog::HandleOkBtnClicked};
    Button m_cancel{this, "SplitItemDlg/cancel", &CSplitItemDialog::OnClose};
    ItemRef m_item;
};
