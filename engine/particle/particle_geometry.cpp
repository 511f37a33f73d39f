/*
 * Measures angles and distances, tells whether a point lies near a line, finds points on cubic
 * Bezier curves, and scales, turns and mirrors lists of points. The functions share no state and
 * can be called in any order. They calculate in floating point, but the points they give back are
 * whole numbers.
 */
#include "engine/particle/particle_geometry.h"

#include "engine/base/bounded.h"

namespace Lorivane {
namespace {

bool strictlyBetween(int value, int a, int b)
{
    return (a < value && value < b) || (b < value && value < a);
}

} // namespace

float Computer2VectorAngle(FPOINT a, FPOINT b)
{
    const double lengths = double{VectorLength(a)} * VectorLength(b);
    // Written as a negation so that NaN also ends here, not just a vector without length.
    if (!(lengths > 0))
        return 0;
    const double cosine = (double{a.x} * b.x + double{a.y} * b.y) / lengths;
    // Rounding can push the cosine slightly past 1, where `acos` would give NaN.
    return static_cast<float>(std::acos(NormalizeParam(-1.0, cosine, 1.0)));
}

float ComputerDistance(POINT a, POINT b)
{
    return distance(a, b);
}

// For the line (0,0)-(10,0) and the point (4,3), the projection is 40 of 100, the nearest point
// (4,0) and the answer 3. A line without length has projection 0 and returns at its start, before
// the division.
float PointToLineMinDis(CPOINT point, const LINE& line)
{
    const FPOINT along = FPOINT(line.end) - line.start;
    const FPOINT toPoint = FPOINT(point) - line.start;
    const float projection = along.x * toPoint.x + along.y * toPoint.y;
    const float squaredLength = along.x * along.x + along.y * along.y;
    if (projection <= 0)
        return ComputerDistance(line.start, point);
    if (projection > squaredLength)
        return ComputerDistance(line.end, point);
    const FPOINT nearest = FPOINT(line.start) + along * (projection / squaredLength);
    return ComputerDistance({toInt(nearest.x), toInt(nearest.y)}, point);
}

bool PtInLine(CPOINT point, const LINE& line)
{
    constexpr float kLongestDetour = 1.1f;
    if (!strictlyBetween(point.x, line.start.x, line.end.x) || !strictlyBetween(point.y, line.start.y, line.end.y))
        return false;
    // How much longer the way through the point is, as a negative number. On (0,0)-(10,10), the
    // point (5,6) gives about -0.07 and passes, while (2,8) gives about -2.35 and doesn't.
    const float detour = ComputerDistance(line.start, line.end) - ComputerDistance(line.start, point) -
                         ComputerDistance(line.end, point);
    return std::abs(detour) < kLongestDetour;
}

POINT Computer3BezierCurvePoint(float t, POINT p0, POINT p1, POINT p2, POINT p3)
{
    const float u = 1 - t;
    const FPOINT point = FPOINT(p0) * std::pow(u, 3.0f) + FPOINT(p1) * (3 * t * u * u) + FPOINT(p2) * (3 * t * t * u) +
                         FPOINT(p3) * std::pow(t, 3.0f);
    return {toInt(point.x), toInt(point.y)};
}

int TransformPoint(std::span<POINT> points, float scale, float degrees, int mirror)
{
    const double radians = degrees * 0.017453292f;
    const double cosine = std::cos(radians);
    const double sine = std::sin(radians);
    // The signs are applied after the conversion to whole numbers, so a mirrored point is the
    // exact negative. With scale 2, no turn and PATHMIRRORTYPE_LR, (10,4) becomes (-20,8).
    const int signX = mirror == PATHMIRRORTYPE_LR || mirror == PATHMIRRORTYPE_LRTB ? -1 : 1;
    const int signY = mirror == PATHMIRRORTYPE_TB || mirror == PATHMIRRORTYPE_LRTB ? -1 : 1;
    for (POINT& point : points) {
        const FPOINT p = FPOINT(point) * scale;
        point = {signX * toInt(p.x * cosine - p.y * sine), signY * toInt(p.x * sine + p.y * cosine)};
    }
    return static_cast<int>(points.size());
}

} // namespace Lorivane
