#pragma once

#include "base/clock.h"

namespace Lorivane {

/// Milliseconds on a clock that never jumps. The 32 bits wrap: compare times only through `elapsedBetween`.
inline int GetMilliSeconds()
{
    return static_cast<int>(base::nowMs());
}

/// Negative when `later` is in fact the earlier one.
constexpr int elapsedBetween(int earlier, int later)
{
    return later - earlier;
}

} // namespace Lorivane
