#pragma once

#include "engine/base/geometry.h"

#include <algorithm>

namespace app {

/// The smallest centred rectangle of that aspect which covers the screen.
inline Lorivane::FRECT coverScreen(float width, float height, float aspect)
{
    const float sides = std::max(0.0f, (height * aspect - width) / 2);
    const float ends = std::max(0.0f, (width / aspect - height) / 2);
    return {-sides, -ends, width + sides, height + ends};
}

} // namespace app
