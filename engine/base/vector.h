/*
 * Gives three- and four-component float vectors their arithmetic, component by component, and
 * blends two of the latter with Lerpf. Results are new values; the operands stay unchanged.
 */
#pragma once

#include <cmath>

namespace Lorivane {

struct QZVECTOR3 {
    float x = 0;
    float y = 0;
    float z = 0;

    // Compares exactly, without tolerance; a NaN component makes a vector unequal even to itself.
    bool operator==(const QZVECTOR3&) const = default;
    constexpr QZVECTOR3 operator+(const QZVECTOR3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr QZVECTOR3 operator-(const QZVECTOR3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr QZVECTOR3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }

    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

/// As a colour: red, green, blue and alpha in 0..1.
struct QZVECTOR4 {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    bool operator==(const QZVECTOR4&) const = default;
    constexpr QZVECTOR4 operator+(const QZVECTOR4& o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr QZVECTOR4 operator-(const QZVECTOR4& o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr QZVECTOR4 operator*(float factor) const { return {x * factor, y * factor, z * factor, w * factor}; }
};

constexpr QZVECTOR4 Lerpf(const QZVECTOR4& a, const QZVECTOR4& b, float t)
{
    // t isn't clamped: from 0 to 10, 0.25 gives 2.5 and 1.5 gives 15.
    return a + (b - a) * t;
}

} // namespace Lorivane
