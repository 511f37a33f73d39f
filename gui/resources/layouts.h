#pragma once

#include "gui/library.h"

namespace gui {

/// Makes the windows of a layout, with `namePrefix` before the name of each. A fault is logged, and costs only the
/// element that it stands in; a window that can't be made is replaced by a plain one. Null for a layout without
/// windows. Throws for a file that is missing, or is no layout at all, and where memory doesn't suffice for all of it.
Window* loadLayout(const String& file, const String& namePrefix = {}, const String& resourceGroup = {});
Window* loadLayoutText(const String& layout);

} // namespace gui
