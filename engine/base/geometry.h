#pragma once

#include <cstdint>
#include <vector>

namespace Lorivane {

struct CPOINT {
    int32_t x = 0;
    int32_t y = 0;

    constexpr CPOINT() = default;
    constexpr CPOINT(int32_t x, int32_t y) : x(x), y(y) {}

    bool operator==(const CPOINT&) const = default;
    constexpr CPOINT operator+(CPOINT other) const { return {x + other.x, y + other.y}; }
    constexpr CPOINT operator-(CPOINT other) const { return {x - other.x, y - other.y}; }
    constexpr CPOINT& operator+=(CPOINT other) { return *this = *this + other; }
    constexpr CPOINT& operator-=(CPOINT other) { return *this = *this - other; }

    /// Adds a half and cuts toward zero, so negative coordinates round upwards.
    constexpr CPOINT& operator*=(float factor)
    {
        return *this = {static_cast<int32_t>(x * factor + 0.5f), static_cast<int32_t>(y * factor + 0.5f)};
    }
};

struct FPOINT {
    float x = 0;
    float y = 0;

    constexpr FPOINT() = default;
    constexpr FPOINT(float x, float y) : x(x), y(y) {}
    constexpr FPOINT(CPOINT point) : x(static_cast<float>(point.x)), y(static_cast<float>(point.y)) {}

    bool operator==(const FPOINT&) const = default;
    constexpr FPOINT operator+(FPOINT other) const { return {x + other.x, y + other.y}; }
    constexpr FPOINT operator-(FPOINT other) const { return {x - other.x, y - other.y}; }
    constexpr FPOINT operator*(float factor) const { return {x * factor, y * factor}; }
    /// Component by component.
    constexpr FPOINT operator*(FPOINT other) const { return {x * other.x, y * other.y}; }
    constexpr FPOINT& operator+=(FPOINT other) { return *this = *this + other; }
    constexpr FPOINT& operator-=(FPOINT other) { return *this = *this - other; }

    /// Points on an edge are outside.
    bool isInTriangle(FPOINT a, FPOINT b, FPOINT c) const;
};

struct FRECT;

/// The right and bottom edges lie outside the rectangle.
struct CRECT {
    int32_t left = 0;
    int32_t top = 0;
    int32_t right = 0;
    int32_t bottom = 0;

    constexpr CRECT() = default;
    constexpr CRECT(int32_t left, int32_t top, int32_t right, int32_t bottom)
        : left(left), top(top), right(right), bottom(bottom)
    {
    }

    bool operator==(const CRECT&) const = default;
    constexpr CRECT operator+(CPOINT by) const
    {
        const CPOINT first = CPOINT(left, top) + by, last = CPOINT(right, bottom) + by;
        return {first.x, first.y, last.x, last.y};
    }

    constexpr int32_t Width() const { return right - left; }
    constexpr int32_t Height() const { return bottom - top; }
    constexpr CPOINT Center() const
    {
        return {static_cast<int32_t>((int64_t{left} + right) / 2), static_cast<int32_t>((int64_t{top} + bottom) / 2)};
    }
    constexpr bool PtInRect(CPOINT p) const { return left <= p.x && p.x < right && top <= p.y && p.y < bottom; }

    /// Sets `common` to the intersection; false when the rectangles at most touch.
    bool IsCross(const CRECT& other, CRECT& common) const;

    /// The part of this rectangle that `view` shows: `cut` in the view's coordinates, `uv` as fractions of
    /// this rectangle. False when nothing shows.
    bool Cut(const CRECT& view, CRECT& cut, FRECT& uv) const;
};

struct FRECT {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    constexpr FRECT() = default;
    constexpr FRECT(float left, float top, float right, float bottom)
        : left(left), top(top), right(right), bottom(bottom)
    {
    }
    constexpr FRECT(const CRECT& rect) : FRECT(rect.left, rect.top, rect.right, rect.bottom) {}

    bool operator==(const FRECT&) const = default;
    constexpr FRECT operator+(FPOINT by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
    constexpr FRECT& operator/=(float by) { return *this = {left / by, top / by, right / by, bottom / by}; }

    constexpr float Width() const { return right - left; }
    constexpr float Height() const { return bottom - top; }
    constexpr bool PtInRect(FPOINT p) const { return left <= p.x && p.x < right && top <= p.y && p.y < bottom; }
};

/// The line on which an object stands, from its left to its right end, relative to the object's location.
/// The world sorts by it.
struct QZBase {
    CPOINT basePoint1{-10, 0};
    CPOINT basePoint2{10, 0};

    bool operator==(const QZBase&) const = default;
};

using POINT = CPOINT;
using RECT = CRECT;

constexpr FPOINT Lerpf(FPOINT a, FPOINT b, float t)
{
    return a + (b - a) * t;
}

constexpr bool IsPower2(int n)
{
    return n > 0 && (n & (n - 1)) == 0;
}

/// Rectangles that only touch do not cross.
constexpr bool IsRectCross(const CRECT& a, const CRECT& b)
{
    return b.top < a.bottom && a.top < b.bottom && a.left < b.right && b.left < a.right;
}

float distance(FPOINT a, FPOINT b);

/// Whether the segment a1-a2 crosses the segment b1-b2.
bool IsCross(CPOINT a1, CPOINT a2, CPOINT b1, CPOINT b2);

/// The largest rectangle with height / width = `ratio`, centred in `rect`.
RECT GetMaxRect(const RECT& rect, float ratio);

/// A point's coordinates in the isometric grid.
void TransToDiamondRadix(int x, int y, CPOINT& out);

/// Tiles of the rectangle's size, laid out from (0, 0), that waste little of a power-of-two texture.
/// False when there are none.
bool PartitionRectToPower2(const CRECT& rect, std::vector<CRECT>& tiles);

/// Sine and cosine of whole degrees, from a table.
float QZSIN(int degrees);
float QZCOS(int degrees);

} // namespace Lorivane
