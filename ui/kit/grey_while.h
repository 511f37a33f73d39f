#pragma once

#include "ui/framework/window_owner.h"

namespace ui {

/// For a button that is of no use while something lasts, such as the wait for the answer to its request. At other times
/// it stays as others switch it.
template <std::predicate Condition>
void greyWhile(WindowOwner& owner, gui::Window& button, Condition lasts)
{
    owner.subscribe(button, gui::Window::EventUpdated, [&button, lasts, isGrey = std::make_shared<bool>()] {
        if (const bool mustBeGrey = lasts(); std::exchange(*isGrey, mustBeGrey) != mustBeGrey)
            button.setEnabled(!mustBeGrey);
    });
}

} // namespace ui
