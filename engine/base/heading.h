#pragma once

#include "engine/base/direction.h"
#include "engine/base/geometry.h"

namespace Lorivane {

constexpr QZDIRECTION nearestDiagonal(FPOINT heading)
{
    if (heading.y > 0)
        return heading.x > 0 ? QZDIR_BOTTOMRIGHT : QZDIR_BOTTOMLEFT;
    return heading.x > 0 ? QZDIR_TOPRIGHT : QZDIR_TOPLEFT;
}

/// The top for a heading without length.
constexpr QZDIRECTION nearestDirection(FPOINT heading)
{
    // The squared cosines of 22.5 and 67.5 degrees.
    constexpr double kSideways = 0.8535534;
    constexpr double kDiagonal = 0.1464466;

    if (heading == FPOINT())
        return QZDIR_TOP;
    const double x = heading.x, y = heading.y;
    const double share = x * x / (x * x + y * y);
    if (share > kSideways)
        return x > 0 ? QZDIR_RIGHT : QZDIR_LEFT;
    if (share > kDiagonal)
        return nearestDiagonal(heading);
    return y > 0 ? QZDIR_BOTTOM : QZDIR_TOP;
}

} // namespace Lorivane
