#include "engine/base/geometry.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <numbers>

namespace Lorivane {
namespace {

float dot(FPOINT a, FPOINT b)
{
    return a.x * b.x + a.y * b.y;
}

struct VisibleSpan {
    int from, to;
    float fromFraction, toFraction;
};

VisibleSpan visibleSpan(int from, int to, int viewFrom, int viewTo)
{
    const auto fraction = [&](int at) {
        return static_cast<float>(int64_t{at} - from) / static_cast<float>(int64_t{to} - from);
    };
    return {std::max(from, viewFrom) - viewFrom, std::min(to, viewTo) - viewFrom,
            viewFrom > from ? fraction(viewFrom) : 0.0f, viewTo < to ? fraction(viewTo) : 1.0f};
}

bool extentsOverlap(int a1, int a2, int b1, int b2)
{
    return std::min(b1, b2) < std::max(a1, a2) && std::min(a1, a2) < std::max(b1, b2);
}

/// -1, 0 or 1 by the side of the line from-to on which the point lies.
int sideOf(CPOINT point, CPOINT from, CPOINT to)
{
    const auto difference = [](int a, int b) { return static_cast<long double>(a) - b; };
    const long double cross =
        difference(to.x, from.x) * difference(point.y, from.y) - difference(to.y, from.y) * difference(point.x, from.x);
    return (cross > 0) - (cross < 0);
}

std::vector<int> texturePieces(int length)
{
    constexpr int kLargestPiece = 512;
    constexpr int kToleratedWaste = 64;

    std::vector<int> pieces;
    while (length > 0) {
        int piece = kLargestPiece;
        if (length <= kLargestPiece) {
            const int texture = static_cast<int>(std::bit_ceil(static_cast<unsigned>(length)));
            piece = texture - length <= kToleratedWaste ? length : texture / 2;
        }
        pieces.push_back(piece);
        length -= piece;
    }
    return pieces;
}

} // namespace

bool FPOINT::isInTriangle(FPOINT a, FPOINT b, FPOINT c) const
{
    const FPOINT ca = c - a, ba = b - a, pa = *this - a;
    const float d00 = dot(ca, ca), d01 = dot(ca, ba), d02 = dot(ca, pa), d11 = dot(ba, ba), d12 = dot(ba, pa);
    const float area = d00 * d11 - d01 * d01;
    if (area == 0)
        return false;
    const float inverse = 1 / area;
    const float u = (d11 * d02 - d01 * d12) * inverse;
    const float v = (d00 * d12 - d01 * d02) * inverse;
    return u > 0 && v > 0 && u + v < 1;
}

bool CRECT::IsCross(const CRECT& other, CRECT& common) const
{
    if (!IsRectCross(*this, other))
        return false;
    common = {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
              std::min(bottom, other.bottom)};
    return true;
}

bool CRECT::Cut(const CRECT& view, CRECT& cut, FRECT& uv) const
{
    if (!IsRectCross(*this, view))
        return false;
    const VisibleSpan x = visibleSpan(left, right, view.left, view.right);
    const VisibleSpan y = visibleSpan(top, bottom, view.top, view.bottom);
    cut = {x.from, y.from, x.to, y.to};
    uv = {x.fromFraction, y.fromFraction, x.toFraction, y.toFraction};
    return true;
}

float distance(FPOINT a, FPOINT b)
{
    return std::sqrt(dot(a - b, a - b));
}

bool IsCross(CPOINT a1, CPOINT a2, CPOINT b1, CPOINT b2)
{
    return extentsOverlap(a1.y, a2.y, b1.y, b2.y) && extentsOverlap(a1.x, a2.x, b1.x, b2.x) &&
           sideOf(b1, a1, a2) * sideOf(b2, a1, a2) <= 0 && sideOf(a1, b1, b2) * sideOf(a2, b1, b2) <= 0;
}

RECT GetMaxRect(const RECT& rect, float ratio)
{
    const float width = rect.Width(), height = rect.Height();
    if (width <= 0 || height <= 0 || !(ratio > 0))
        return rect;

    RECT fitted = rect;
    if (height / width > ratio) {
        const float centre = rect.top + height * 0.5f, half = width * ratio * 0.5f;
        fitted.top = static_cast<int>(centre - half);
        fitted.bottom = static_cast<int>(centre + half);
    } else {
        const float centre = rect.left + width * 0.5f, half = height / ratio * 0.5f;
        fitted.left = static_cast<int>(centre - half);
        fitted.right = static_cast<int>(centre + half);
    }
    return fitted;
}

void TransToDiamondRadix(int x, int y, CPOINT& out)
{
    constexpr double kSineOfViewAngle = 0.5299192642332049; // 32 degrees
    const int depth = static_cast<int>(y / kSineOfViewAngle);
    out = {(x + depth) / 2, (depth - x) / 2};
}

bool PartitionRectToPower2(const CRECT& rect, std::vector<CRECT>& tiles)
{
    tiles.clear();
    const std::vector<int> widths = texturePieces(rect.Width());
    int y = 0;
    for (int height : texturePieces(rect.Height())) {
        int x = 0;
        for (int width : widths) {
            tiles.emplace_back(x, y, x + width, y + height);
            x += width;
        }
        y += height;
    }
    return !tiles.empty();
}

float QZSIN(int degrees)
{
    static const auto QZ_SIN = [] {
        std::array<float, 181> table;
        for (size_t k = 0; k < table.size(); ++k)
            table[k] = static_cast<float>(std::sin(k * std::numbers::pi / 180));
        return table;
    }();
    const int turned = (degrees % 360 + 360) % 360;
    return turned <= 180 ? QZ_SIN[turned] : -QZ_SIN[turned - 180];
}

float QZCOS(int degrees)
{
    return QZSIN(degrees % 360 + 90);
}

} // namespace Lorivane
