#pragma once

#include "gui/library.h"

// The library tells all siblings of each change in the drawing order, so that many windows that open or close at once
// take quadratic time. Hardly any window has a subscriber for that, and these alone are told.

namespace gui {

/// The window has got a subscriber for EventZOrderChanged.
void addOrderWatcher(Window& window);
void removeOrderWatcher(const Window& window);

/// Another place in the drawing order of its parent has been given to `moved`, or it has left its parent.
void tellOrderWatchers(Window& moved);

} // namespace gui
