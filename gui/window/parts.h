#pragma once

#include "gui/library.h"

namespace gui {

/// The scroll bars, title bars and buttons that a widget is made of. It would look for them in vain.
bool isPart(const Window& window);

/// Whether `child` was put into the widget, which may keep it in one of its parts: a scrollable pane does, and others.
bool holds(const Window& widget, const CEGUI::Element& child);

/// Throws when a look has given a widget a part of another class than the library casts it to.
void checkPart(const Window& widget, const Window& part);

} // namespace gui
