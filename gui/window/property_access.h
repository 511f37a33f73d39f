#pragma once

#include "gui/library.h"

namespace gui {

// As the window's own functions, but for an unknown name the exception tells whose it was.

void setProperty(Window& window, const String& name, const String& value);
String getProperty(const Window& window, const String& name);

} // namespace gui
