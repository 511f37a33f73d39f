#pragma once

#include "engine/base/geometry.h"
#include "engine/base/vertex.h"

#include <array>
#include <span>

namespace Lorivane {

using TRIANGLE = std::array<FPOINT, 3>;

/// Ear clipping of a simple polygon with 3 to 300 corners. No diagonal longer than about 3162 is cut; a
/// polygon that needs one fails, and the triangles found so far stay in `out`.
class PolygonToTriangles {
public:
    static bool DecomPolygon(const std::vector<FPOINT>& polygon, std::vector<TRIANGLE>& out);
    static bool DecomPolygon(const std::vector<FPOINT>& polygon, QZCOLOR color, std::vector<TCVERTEX>& out);

    /// Whether the signed area is negative.
    static bool orientation(std::span<const FPOINT> polygon);
    /// Whether the turn from a over b to c is negative.
    static bool determinant(FPOINT a, FPOINT b, FPOINT c);
    static double distance2(FPOINT a, FPOINT b);
    /// Whether the triangle that corner `at` forms with its neighbours holds no other corner.
    static bool interior(std::span<const FPOINT> polygon, size_t at, bool orientation);
};

/// Sutherland-Hodgman clipping. Points on a border are inside.
class RectClipPolygon {
public:
    enum RectBorderType { Left = 1, Top = 2, Right = 3, Bottom = 4 };

    static bool ClipPolygon(const CRECT& rect, const std::vector<FPOINT>& in, std::vector<FPOINT>& out);
    static void LineClipPolygon(const CRECT& rect, RectBorderType border, const std::vector<FPOINT>& in,
                                std::vector<FPOINT>& out);
    /// Where the line through both points meets the border's line; it must not run parallel to it.
    static FPOINT ComputeCrossPoint(const CRECT& rect, RectBorderType border, FPOINT p1, FPOINT p2);
};

} // namespace Lorivane
