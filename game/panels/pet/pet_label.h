#pragma once

#include "ui/framework/tabs.h"

/// The tabs of the pet panels. `GetSingletonDialog()->Show(kPropertyTab)` opens a page with them.
class CPetLabelDlg : public CSingletonDialog<CPetLabelDlg, CLabelDlg> {
public:
    enum Tab { kPropertyTab, kBloodLineTab, kRebirthTab };

    void OnCreate() override;

protected:
    CDialog* GetDialogInstance(int index, bool create) override;
    int getPrefix() override { return 4; }
};
