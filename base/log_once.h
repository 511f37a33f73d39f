#pragma once

#include "base/log.h"

namespace base {

/// For what doesn't change while the program runs, such as a missing file: the same text is logged only once.
/// Any thread.
void logOnce(LogPriority priority, std::string_view tag, std::string_view text);

} // namespace base
