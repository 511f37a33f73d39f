/*
 * Turns a start and a target pixel into the few straight pieces that a walker follows. A clear
 * line gives one waypoint; otherwise the search fills the shared `m_route`, which is merged into
 * waypoints and shortened by the range. What a long route leaves unmerged goes to the caller in
 * `cells`, for later calls of `smoothness2`.
 */
#include "engine/world/path/path_finder.h"

#include "engine/base/bounded.h"

#include <optional>

namespace astar {
namespace {

using Lorivane::toInt;

/// Longer routes are trimmed as cells and smoothed piece by piece.
constexpr size_t kShortRoute = 24;

int rounded(float coordinate)
{
    return toInt(coordinate + 0.5f);
}

Point centreOf(Grid cell)
{
    return {cell.x * float{kCellSize} + kCellSize / 2, cell.y * float{kCellSize} + kCellSize / 2};
}

// `from` may carry a direction and a cell centre has none, so `==` would tell them apart even at
// one spot.
bool samePlace(const Point& a, const Point& b)
{
    return a.x == b.x && a.y == b.y;
}

Point waypoint(const Point& from, const Point& to)
{
    return {to.x, to.y, to.z, to.x - from.x, to.y - from.y, to.z - from.z};
}

/// Moves `end` back towards `start` by `range`. False when the piece is too short: `range` is then what remains.
bool pullBack(Point& end, float& range, const Point& start)
{
    if (range <= 0)
        return true;
    const float length = Direction{end.x - start.x, end.y - start.y}.M();
    const float kept = length - range;
    range -= length;
    // A piece of length 0 ends here, so nothing is divided by zero below. With 10 pixels and a
    // range of 4, 6 are kept and `end` lands at 0.6 of the way.
    if (range > 0)
        return false;
    end.x = start.x + kept / length * (end.x - start.x);
    end.y = start.y + kept / length * (end.y - start.y);
    return true;
}

/// Only the last piece is shortened, however long the range is.
void trim(const Point& from, Path& points, float range)
{
    if (!points.empty() && !pullBack(points.back(), range, points.size() > 1 ? points.end()[-2] : from))
        points.pop_back();
}

/// Likewise no further than to the last bend.
void trim(const Point& from, Cells& cells, float range)
{
    std::optional<Direction> lastPiece;
    while (range > 0 && !cells.empty()) {
        const bool isFirst = cells.size() == 1;
        Point end = centreOf(cells.back());
        const Point before = isFirst ? from : centreOf(cells.end()[-2]);
        const Direction step{before.x - end.x, before.y - end.y};
        // The piece that begins at `from` is exempt from the bend test, as the walker need not
        // stand on a cell centre.
        if (!lastPiece)
            lastPiece = step;
        else if (!isFirst && !lastPiece->near_equals(step))
            return;

        if (pullBack(end, range, before)) {
            cells.back() = cellOf(end.x, end.y);
            return;
        }
        cells.pop_back();
    }
}

} // namespace

Grid cellOf(float x, float y)
{
    return {toInt(x / kCellSize), toInt(y / kCellSize)};
}

FindResult PathFinder::find(const Point& from, int x, int y, int smoothLimit, Cells& cells, Path& points, int range,
                            Cells* wholeRoute)
{
    const int fromX = rounded(from.x), fromY = rounded(from.y);
    if (smoothLimit != 1 && grid.isLineClear(fromX, fromY, x, y)) {
        cells.clear();
        points.clear();
        if (fromX == x && fromY == y)
            return FindResult::SamePixel;
        points.push_back(waypoint(from, {static_cast<float>(x), static_cast<float>(y)}));
        trim(from, points, range);
        return points.empty() ? FindResult::InRange : FindResult::Found;
    }

    if (!m_search.find(grid, cellOf(from.x, from.y), {x / kCellSize, y / kCellSize}, m_route))
        return FindResult::NoRoute;
    if (wholeRoute)
        *wholeRoute = m_route;
    points.clear();
    // A long route is shortened first, because its last cells may stay unmerged, where trimming
    // `points` can't reach them. A short one is merged whole, so its end can be cut to the pixel.
    if (m_route.size() > kShortRoute) {
        trim(from, m_route, range);
        smoothness2(from, m_route, smoothLimit, points);
    } else {
        smoothness2(from, m_route, 0, points);
        trim(from, points, range);
    }
    cells = m_route;
    return points.empty() ? FindResult::InRange : FindResult::Found;
}

void PathFinder::smoothness2(const Point& from, Cells& cells, int count, Path& points) const
{
    // A batch that holds only the anchor's own centre yields no waypoint, hence the loop. Each
    // pass erases at least one cell, so it ends.
    while (!cells.empty() && points.empty())
        smoothness(from, cells, count, points);
}

void PathFinder::smoothness(Point anchor, Cells& cells, int count, Path& points) const
{
    const size_t used = count < 1 ? cells.size() : std::min<size_t>(count, cells.size());
    Point candidate = centreOf(cells.front());
    for (size_t index = 1; index < used; ++index) {
        const Point next = centreOf(cells[index]);
        // `candidate` is the farthest centre accepted so far; when the line to the next is
        // blocked, it becomes a waypoint and the new anchor. From (8, 8), the open centres (24,
        // 8), (40, 8) and (56, 8) come down to one waypoint at (56, 8).
        if (!samePlace(anchor, candidate) &&
            !grid.isLineClear(rounded(anchor.x), rounded(anchor.y), rounded(next.x), rounded(next.y))) {
            points.push_back(waypoint(anchor, candidate));
            anchor = candidate;
        }
        candidate = next;
    }
    if (!samePlace(anchor, candidate))
        points.push_back(waypoint(anchor, candidate));
    cells.erase(cells.begin(), cells.begin() + used);
}

} // namespace astar
