#pragma once

#include "base/survive.h"
#include "gui/library.h"

namespace gui {

/// Writes to the GUI log. Any thread.
void logError(const String& message);

using base::survive;

} // namespace gui
