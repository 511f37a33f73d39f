#pragma once

#include "gui/library.h"

namespace gui {

/// Gives a window those of the properties that the game sets on looks which its own look lacks. Setting one is told and
/// does nothing: a slip in a layout costs its own window, not all that the game does after it.
void standInForMissingProperties(Window& window);
/// Keeps them out of the way of a new look or renderer, which may bring what they stand in for.
class StandInsAside {
public:
    explicit StandInsAside(Window& window);
    ~StandInsAside();
    StandInsAside(const StandInsAside&) = delete;

private:
    Window* m_window; ///< null when it has none
};
/// Not one that only stands in.
bool hasProperty(const Window& window, const String& name);

// As the window's own functions, but for an unknown name the exception tells whose it was.

void setProperty(Window& window, const String& name, const String& value);
String getProperty(const Window& window, const String& name);

} // namespace gui
