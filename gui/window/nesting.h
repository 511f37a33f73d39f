#pragma once

#include "gui/library.h"

namespace gui {

/// Windows, and branches of a tree: each of them takes some of the stack when it is laid out, drawn or destroyed, and a
/// Java thread's is small.
inline constexpr int kMostLevels = 200;

/// Whether `child`, with all that lies in it, would lie too deep in `parent`.
bool wouldLieTooDeep(const Window& parent, const Window& child);

/// Why a script cannot put `child` into `parent`; null when it can.
const char* reasonAgainst(const Window& parent, const Window& child);

} // namespace gui
