#pragma once

#include "ui/framework/tabs.h"

/// The tabs beside the character's pages. `GetSingletonDialog()->Show(tab)` opens one with them.
class CCharacterLabelDlg : public CSingletonDialog<CCharacterLabelDlg, CLabelDlg> {
public:
    enum Tab { kProperties, kInformation };

    void OnCreate() override;

protected:
    CDialog* GetDialogInstance(int index, bool create) override;
    int getPrefix() override { return 2; }
};
