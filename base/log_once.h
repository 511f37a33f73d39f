#pragma once

#include "base/log.h"

namespace base {

/// For what may be asked for in every frame: the same text is logged only once. Any thread.
void logOnce(LogPriority priority, std::string_view tag, std::string_view text);

} // namespace base
