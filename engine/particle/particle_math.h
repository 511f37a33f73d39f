#pragma once

#include "engine/base/bounded.h"
#include "engine/particle/particle_geometry.h"

#include <array>
#include <numbers>

// What runs for every particle in every frame: tables stand in for powers, sines and cosines.

namespace Lorivane {

inline constexpr float kPi = std::numbers::pi_v<float>;
inline constexpr float kDegreesPerRadian = 57.2958f;
inline constexpr float kRadiansPerDegree = 0.0174533f;

/// Both ends are included, and may come in either order.
int RandomNumber(int a, int b);
float RandomNumber(float a, float b);

/// From 0 to `count` - 1, also for a negative value; 0 when `count` is not positive.
constexpr int wrapped(int value, int count)
{
    if (count <= 0)
        return 0;
    const int rest = value % count;
    return rest < 0 ? rest + count : rest;
}

constexpr float ratioOr(float dividend, float divisor, float fallback)
{
    return divisor != 0 ? dividend / divisor : fallback;
}

inline CPOINT truncated(FPOINT point)
{
    return {toInt(point.x), toInt(point.y)};
}

/// Row i, column j is (j / 40) to the power of (i / 10). The last column repeats its neighbour.
using PowerTable = std::array<std::array<float, 42>, 11>;
PowerTable makePowerTable();

inline const PowerTable& QZ_POWF()
{
    static const PowerTable table = makePowerTable();
    return table;
}

/// `x` bent by a curve, both from 0 to 1: 0.5 is straight, a smaller one nears 1 early and a larger one late.
inline float GetPowfLerpValue(float x, float curve)
{
    x = NormalizeParam(0.0f, x, 1.0f);
    if (curve == 0.5f)
        return x;
    const bool mirrored = curve > 0.5f;
    const auto& row = QZ_POWF()[static_cast<int>(NormalizeParam(0.0f, mirrored ? 1 - curve : curve, 0.5f) * 20)];
    const float place = (mirrored ? 1 - x : x) * 40;
    const int column = static_cast<int>(place);
    const float bent = row[column] + (place - column) * (row[column + 1] - row[column]);
    return mirrored ? 1 - bent : bent;
}

/// A rotation, clockwise on the screen.
struct Turn {
    float cosine = 1;
    float sine = 0;

    static Turn ofWhole(int degrees)
    {
        static const Table table = makeTable();
        return table[wrapped(degrees, table.size())];
    }
    static Turn ofRounded(float degrees) { return ofWhole(toInt(degrees + 0.5f)); }
    static Turn ofTruncatedRadians(float radians) { return ofWhole(toInt(radians * kDegreesPerRadian)); }

    /// Follows the fraction of a degree too.
    static Turn of(float degrees)
    {
        const int whole = toInt(degrees);
        const float fraction = (degrees - whole) * kRadiansPerDegree;
        const Turn near = ofWhole(whole);
        return {near.cosine - near.sine * fraction, near.sine + near.cosine * fraction};
    }

    /// Where the x axis points afterwards.
    FPOINT heading() const { return {cosine, sine}; }
    /// And the y axis.
    FPOINT sideways() const { return {-sine, cosine}; }
    FPOINT operator()(FPOINT p) const { return {p.x * cosine - p.y * sine, p.x * sine + p.y * cosine}; }
    FPOINT about(FPOINT pivot, FPOINT p) const { return pivot + (*this)(p - pivot); }

private:
    using Table = std::array<Turn, 360>;
    static Table makeTable();
};

} // namespace Lorivane
