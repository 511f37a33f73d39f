/*
 * Tests points against circles and polygons, makes larger or smaller copies of them, and draws
 * them with handles. Polygons are closed: the loops over edges begin with the last vertex as the
 * previous one, which brings in the edge back to the first. Growing a polygon moves its edges
 * sideways, to a side chosen by the sign of doubledArea, since vertices may wind either way.
 */
#include "engine/render/hit_shapes.h"

#include "engine/render/renderer.h"

#include <algorithm>
#include <limits>

namespace Lorivane {
namespace {

constexpr QZCOLOR kWhite = 0xFFFFFFFF, kFirstHandleColor = 0xFFFF0000;

FRECT handleAt(FPOINT centre, int size)
{
    return FRECT(-size, -size, size, size) + centre;
}

float distanceToSegment(FPOINT point, FPOINT from, FPOINT to)
{
    const FPOINT along = to - from, offset = point - from;
    const float squaredLength = along.x * along.x + along.y * along.y;
    // The clamp keeps the nearest point on the segment: from (0, 0) to (10, 0) with the point (13,
    // 4), the share 1.3 becomes 1 and the distance is 5. An edge without length counts as its
    // first point.
    const float share = squaredLength > 0 ? (along.x * offset.x + along.y * offset.y) / squaredLength : 0;
    return distance(point, Lerpf(from, to, std::clamp(share, 0.0f, 1.0f)));
}

FPOINT unitDirection(FPOINT from, FPOINT to)
{
    const float length = distance(from, to);
    // The zero vector for equal points makes the cross product in offsetCorner 0, so such a corner
    // stays.
    return length > 0 ? FPOINT((to.x - from.x) / length, (to.y - from.y) / length) : FPOINT();
}

/// Where a corner goes when both its edges move sideways by `delta`. It stays if they form no corner.
CPOINT offsetCorner(const std::vector<CPOINT>& polygon, size_t at, int delta)
{
    constexpr float kStraight = 1e-4f;

    const size_t count = polygon.size();
    const FPOINT in = unitDirection(polygon[(at + count - 1) % count], polygon[at]);
    const FPOINT out = unitDirection(polygon[at], polygon[(at + 1) % count]);
    const float cross = in.x * out.y - in.y * out.x;
    if (std::abs(cross) < kStraight)
        return polygon[at];
    // At the corner (10, 0), with directions (1, 0) and (0, 1) and a delta of -5, this is (5, -5)
    // and the cross product 1: the corner goes to (15, -5).
    const FPOINT turn = (out - in) * delta;
    return polygon[at] + CPOINT(static_cast<int>(turn.x / cross), static_cast<int>(turn.y / cross));
}

/// Above 0 for one winding, below for the other.
int64_t doubledArea(const std::vector<CPOINT>& polygon)
{
    int64_t area = 0;
    CPOINT previous = polygon.back();
    for (CPOINT vertex : polygon) {
        // In 64 bits, as the product of two coordinates may not fit in an int.
        area += int64_t{previous.x} * vertex.y - int64_t{vertex.x} * previous.y;
        previous = vertex;
    }
    return area;
}

} // namespace

std::unique_ptr<QZIShape> QZCircle::Extension(int delta) const
{
    // A negative `delta` can leave a radius of 0 or less, which IsVaild then reports.
    return std::make_unique<QZCircle>(centre, radius + delta);
}

void QZCircle::Render(Renderer* renderer, const CRECT& view, QZCOLOR color, QZFILLMODE fill, int handleSize) const
{
    const FPOINT shown = centre - CPOINT(view.left, view.top);
    renderer->DrawCircle(shown.x, shown.y, radius, color, fill);
    if (handleSize != 0)
        renderer->DrawBox(handleAt(shown + FPOINT(radius, 0), handleSize), kWhite, QZFILL_SOLID);
}

bool QZPolygon::IsPointIn(int x, int y) const
{
    if (vertices.size() < 2)
        return false;
    bool inside = false;
    CPOINT previous = vertices.back();
    for (CPOINT vertex : vertices) {
        // Only edges that span the point's x matter, and those at a greater y flip the result.
        // Counting an equal x as one fixed side keeps a vertex between two edges from being
        // crossed twice.
        if ((vertex.x >= x) != (previous.x >= x)) {
            const CPOINT edge = vertex - previous;
            const bool leftOfEdge = edge.x * (int64_t{y} - previous.y) < edge.y * (int64_t{x} - previous.x);
            inside ^= (previous.x >= vertex.x) != leftOfEdge;
        }
        previous = vertex;
    }
    return inside;
}

float QZPolygon::DistanceTo(int x, int y) const
{
    if (vertices.empty())
        return 0;
    float nearest = std::numeric_limits<float>::max();
    CPOINT previous = vertices.back();
    for (CPOINT vertex : vertices) {
        nearest = std::min(nearest, distanceToSegment(CPOINT(x, y), previous, vertex));
        previous = vertex;
    }
    return nearest;
}

std::unique_ptr<QZIShape> QZPolygon::Extension(int delta) const
{
    if (!IsVaild())
        return nullptr;
    const int outwards = doubledArea(vertices) > 0 ? -delta : delta;
    auto grown = std::make_unique<QZPolygon>();
    for (size_t at = 0; at < vertices.size(); ++at)
        grown->vertices.push_back(offsetCorner(vertices, at, outwards));
    return grown;
}

void QZPolygon::Render(Renderer* renderer, const CRECT& view, QZCOLOR color, QZFILLMODE fill, int handleSize) const
{
    std::vector<FPOINT> shown;
    std::vector<FRECT> handles;
    for (CPOINT vertex : vertices) {
        shown.push_back(vertex - CPOINT(view.left, view.top));
        handles.push_back(handleAt(shown.back(), handleSize));
    }
    renderer->DrawPolygon(shown, color, fill);
    if (handleSize != 0 && !handles.empty()) {
        renderer->DrawBox(handles.front(), kFirstHandleColor, QZFILL_SOLID);
        renderer->DrawBox(std::span(handles).subspan(1), kWhite, QZFILL_SOLID);
    }
}

} // namespace Lorivane
