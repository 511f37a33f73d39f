#pragma once

#include "game/ui/input/input_dialog.h"

struct CInPutDialog::Purpose {
    enum Trait {
        kModal = 1 << 0,
        kNoSpaces = 1 << 1,
        kUnsigned = 1 << 2,
        kUpToPackMoney = 1 << 3,
        kPassword = 1 << 4,
        kStartsDisabled = 1 << 5, ///< OK is
        kNeedsEntry = 1 << 6,     ///< OK is disabled whenever the entry is emptied
        kColoured = 1 << 7,       ///< by the size of the amount
    };

    int titleString = 0;
    int promptTip = 0;
    int promptString = 0; ///< where there is no such tip
    int entryTip = 0;
    int length = 0;
    int most = 0; ///< above 0: only numbers up to this
    int traits = 0;
    const char* editArea = nullptr;
    const char* unitArea = nullptr;
    int unitString = 0;
    void (CInPutDialog::*setUp)() = nullptr;
    void (CInPutDialog::*onOk)() = nullptr;

    bool has(Trait trait) const { return traits & trait; }
};

/// "{{0,67},{0.6,6},{0,181},{0.6,28}}"
inline CEGUI::URect areaIn(const char* text)
{
    return CEGUI::PropertyHelper<CEGUI::URect>::fromString(text);
}
