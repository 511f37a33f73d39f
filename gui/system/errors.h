#pragma once

#include "gui/library.h"

#include <exception>

namespace gui {

/// Writes to the GUI log. Any thread.
void logError(const String& message);

/// Logs the exception, unless something was only missing, and hands a script's error to the game's hook for it.
void reportException(const std::exception& exception);

/// Runs `action` so that its failure ends nothing else; false when it threw.
template <class Action>
bool guarded(Action&& action)
{
    try {
        action();
        return true;
    } catch (const std::exception& exception) {
        reportException(exception);
        return false;
    }
}

} // namespace gui
