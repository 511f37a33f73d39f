#include "engine/world/path/walk_grid.h"

#include <algorithm>

namespace astar {
namespace {

/// Follows a line pixel by pixel along its major axis, with the minor one in 16.16 fixed point. While the major
/// coordinate stays in one cell the minor one touches two at most, so the two ends of such a run tell all.
template <class IsOpen>
bool followLine(int64_t major, int64_t minor, int64_t majorEnd, int64_t minorEnd, IsOpen isOpen)
{
    constexpr int64_t kOne = 1 << 16;

    const bool forward = majorEnd > major;
    const int64_t quotient = (minorEnd - minor) * kOne / (majorEnd - major);
    const int64_t slope = quotient < 0 ? quotient + 1 : quotient;
    const int64_t start = minor * kOne + (forward ? 0x7FFF : 0x8000);
    const auto isOpenAt = [&](int64_t along) {
        const int across = static_cast<int>((start + (along - major) * slope) >> 16);
        return isOpen(static_cast<int>(along) / kCellSize, across / kCellSize);
    };

    for (int64_t last = major; last != majorEnd;) {
        const int64_t first = forward ? last + 1 : last - 1;
        last = forward ? std::min(first | (kCellSize - 1), majorEnd) : std::max(first & ~(kCellSize - 1), majorEnd);
        if (!isOpenAt(first) || !isOpenAt(last))
            return false;
    }
    return true;
}

} // namespace

AMap::AMap(std::span<const uint8_t> cells, int width, int height)
{
    if (width <= 0 || height <= 0 || cells.size() / width < static_cast<size_t>(height))
        return;
    m_cells = cells.data();
    m_width = width;
    m_height = height;
    clearBounds();
}

void AMap::setBounds(Grid first, Grid end)
{
    m_first = {std::max(first.x, 0), std::max(first.y, 0)};
    m_end = {std::min(end.x, m_width), std::min(end.y, m_height)};
}

bool AMap::isLineClear(int x0, int y0, int x1, int y1) const
{
    if (x0 == x1 && y0 == y1)
        return true;
    if (std::abs(int64_t{x1} - x0) >= std::abs(int64_t{y1} - y0))
        return followLine(x0, y0, x1, y1, [this](int x, int y) { return walkable(x, y); });
    return followLine(y0, x0, y1, x1, [this](int y, int x) { return walkable(x, y); });
}

} // namespace astar
