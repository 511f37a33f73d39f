#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

// Routes are in logic pixels: see `WorldLogicCoord`.

namespace astar {

inline constexpr int kCellSize = 16;

/// A cell of the walk grid.
struct Grid {
    int32_t x = 0;
    int32_t y = 0;

    bool operator==(const Grid&) const = default;
};

struct Direction {
    float x = 0;
    float y = 0;
    float z = 0;

    float M() const { return std::sqrt(x * x + y * y + z * z); }

    /// Whether the two are parallel and point the same way; never when one has no length.
    bool near_equals(const Direction& other) const
    {
        const double lengths = double{M()} * other.M();
        return double{x} * other.x + double{y} * other.y + double{z} * other.z > 0.99999988f * lengths;
    }
};

/// A position and a direction. That of a waypoint is the way to it from the one before.
struct Point {
    float x = 0;
    float y = 0;
    float z = 0;
    float dx = 0;
    float dy = 0;
    float dz = 0;

    bool operator==(const Point&) const = default;
};

using Cells = std::vector<Grid>;
using Path = std::vector<Point>;

} // namespace astar
