#pragma once

#include "ui/framework/dialog.h"

/// A small offer on the main screen, of which there may be many. It owns itself, and hides for a battle.
class ItemCard : public CDialog {
public:
    void DestroyDialog() override;

protected:
    using CDialog::CDialog;

    /// The number goes before the names of its windows.
    void open(int number);
    virtual void OnBattleBegin() {}
};
