#include "engine/base/polygon.h"

#include <optional>

namespace Lorivane {
namespace {

constexpr size_t kMostCorners = 300;
constexpr double kLongestDiagonalSquared = 1.0e7;

TRIANGLE cornerAt(std::span<const FPOINT> polygon, size_t at)
{
    const size_t count = polygon.size();
    return {polygon[(at + count - 1) % count], polygon[at], polygon[(at + 1) % count]};
}

std::optional<size_t> shortestEar(std::span<const FPOINT> polygon, bool orientation)
{
    std::optional<size_t> ear;
    double shortest = kLongestDiagonalSquared;
    for (size_t at = 0; at < polygon.size(); ++at) {
        const auto [previous, corner, next] = cornerAt(polygon, at);
        const double diagonal = PolygonToTriangles::distance2(previous, next);
        if (diagonal < shortest && PolygonToTriangles::determinant(previous, corner, next) == orientation &&
            PolygonToTriangles::interior(polygon, at, orientation)) {
            shortest = diagonal;
            ear = at;
        }
    }
    return ear;
}

/// Positive inside the border, negative outside.
float depthInside(const CRECT& rect, RectClipPolygon::RectBorderType border, FPOINT point)
{
    switch (border) {
    case RectClipPolygon::Left: return point.x - rect.left;
    case RectClipPolygon::Top: return point.y - rect.top;
    case RectClipPolygon::Right: return rect.right - point.x;
    case RectClipPolygon::Bottom: return rect.bottom - point.y;
    }
    return 0;
}

} // namespace

bool PolygonToTriangles::orientation(std::span<const FPOINT> polygon)
{
    float area = 0;
    for (size_t at = 0; at < polygon.size(); ++at) {
        const FPOINT from = polygon[at], to = polygon[(at + 1) % polygon.size()];
        area += from.x * to.y - to.x * from.y;
    }
    return area < 0;
}

bool PolygonToTriangles::determinant(FPOINT a, FPOINT b, FPOINT c)
{
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y) < 0;
}

double PolygonToTriangles::distance2(FPOINT a, FPOINT b)
{
    const double x = a.x - b.x, y = a.y - b.y;
    return x * x + y * y;
}

bool PolygonToTriangles::interior(std::span<const FPOINT> polygon, size_t at, bool orientation)
{
    const auto [previous, corner, next] = cornerAt(polygon, at);
    for (size_t ahead = 2; ahead + 1 < polygon.size(); ++ahead) {
        const FPOINT other = polygon[(at + ahead) % polygon.size()];
        if (determinant(corner, previous, other) != orientation && determinant(previous, next, other) != orientation &&
            determinant(next, corner, other) != orientation)
            return false;
    }
    return true;
}

bool PolygonToTriangles::DecomPolygon(const std::vector<FPOINT>& polygon, std::vector<TRIANGLE>& out)
{
    if (polygon.size() < 3 || polygon.size() > kMostCorners)
        return false;
    out.clear();

    const bool winding = orientation(polygon);
    std::vector<FPOINT> rest = polygon;
    while (rest.size() > 3) {
        const std::optional<size_t> ear = shortestEar(rest, winding);
        if (!ear)
            return false;
        out.push_back(cornerAt(rest, *ear));
        rest.erase(rest.begin() + *ear);
    }
    out.push_back(cornerAt(rest, 1));
    return true;
}

bool PolygonToTriangles::DecomPolygon(const std::vector<FPOINT>& polygon, QZCOLOR color, std::vector<TCVERTEX>& out)
{
    std::vector<TRIANGLE> triangles;
    const bool whole = DecomPolygon(polygon, triangles);
    out.clear();
    for (const TRIANGLE& triangle : triangles)
        for (FPOINT corner : triangle)
            out.push_back({.x = corner.x, .y = corner.y, .color = color});
    return whole;
}

bool RectClipPolygon::ClipPolygon(const CRECT& rect, const std::vector<FPOINT>& in, std::vector<FPOINT>& out)
{
    std::vector<FPOINT> working = in;
    for (RectBorderType border : {Left, Top, Right, Bottom}) {
        LineClipPolygon(rect, border, working, out);
        working.swap(out);
    }
    out.swap(working);
    return true;
}

void RectClipPolygon::LineClipPolygon(const CRECT& rect, RectBorderType border, const std::vector<FPOINT>& in,
                                      std::vector<FPOINT>& out)
{
    out.clear();
    for (size_t at = 0; at < in.size(); ++at) {
        const FPOINT from = in[at], to = in[(at + 1) % in.size()];
        const float fromDepth = depthInside(rect, border, from), toDepth = depthInside(rect, border, to);
        if (fromDepth >= 0)
            out.push_back(from);
        if ((fromDepth < 0 && toDepth > 0) || (fromDepth > 0 && toDepth < 0))
            out.push_back(ComputeCrossPoint(rect, border, from, to));
    }
}

FPOINT RectClipPolygon::ComputeCrossPoint(const CRECT& rect, RectBorderType border, FPOINT p1, FPOINT p2)
{
    const FPOINT along = p2 - p1;
    const auto atX = [&](float x) { return FPOINT(x, p1.y + (x - p1.x) * along.y / along.x); };
    const auto atY = [&](float y) { return FPOINT(p1.x + (y - p1.y) * along.x / along.y, y); };
    switch (border) {
    case Left: return atX(rect.left);
    case Top: return atY(rect.top);
    case Right: return atX(rect.right);
    case Bottom: return atY(rect.bottom);
    }
    return {};
}

} // namespace Lorivane
