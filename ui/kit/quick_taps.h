#pragma once

#include "gui/widgets/buttons.h"

namespace ui {

/// For a button that is tapped in quick succession: its animation would swallow a tap, and so would a double click.
inline void takeQuickTaps(gui::Window& button)
{
    if (auto* animated = dynamic_cast<gui::PushButton*>(&button))
        animated->d_clickAnimation = false;
    button.setWantsMultiClickEvents(false);
}

} // namespace ui
