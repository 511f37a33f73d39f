#pragma once

#include "ui/boxes/box_types.h"

namespace ui {

struct ConfirmRule {
    /// What becomes of a box while another of its type is open.
    enum class Second { refused, onePerId, replaces };

    eConfirmType type;
    Second second;
    bool isModal;
    int titleString;
};

/// Also for the numbers that scripts make up.
ConfirmRule confirmRuleOf(eConfirmType type);

} // namespace ui
