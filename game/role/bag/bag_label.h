#pragma once

#include "ui/framework/tabs.h"

/// The tabs beside the bag. `GetSingletonDialog()->Show(0)` opens the bag with them.
class CMainPackLabelDlg : public CSingletonDialog<CMainPackLabelDlg, CLabelDlg> {
public:
    void OnCreate() override;

protected:
    CDialog* GetDialogInstance(int index, bool create) override;
    int getPrefix() override { return 1; }
    bool followsVisibilityOf(const CDialog& page) const override;
};
