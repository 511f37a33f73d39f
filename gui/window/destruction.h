#pragma once

#include "gui/library.h"

// A handler may destroy the window whose code is calling it. The library would go on with that window, but without its
// parts and its renderer. So what a handler destroys leaves the screen for good, but stays whole until the next frame.
// The same holds for what an effect destroys while the windows are drawn.

namespace gui {

/// Says whether a handler has the window destroyed, and then takes it away. For Window::destroy.
bool putOffDestruction(Window& window);

/// Ends the windows that handlers have destroyed. Not for a handler.
void finishDestructions();

} // namespace gui
