#pragma once

#include "engine/world/path/search.h"

namespace astar {

enum class FindResult {
    Found,
    NoRoute,   ///< The outputs are untouched.
    InRange,   ///< There is nothing to walk, and the outputs are empty.
    SamePixel, ///< Likewise.
};

/// The cell that a point lies in.
Grid cellOf(float x, float y);

/// The engine's one path finder: a straight line where that is clear, else a search and the few straight pieces
/// that its route comes down to.
class PathFinder {
public:
    /// Finds the way to `range` pixels short of (x, y). `points` receives the waypoints to walk first, `cells` what
    /// is left for `smoothness2`, and `wholeRoute` all cells of a searched route.
    ///
    /// A long route is smoothed `smoothLimit` cells at a time, or all at once when that is below 1. A limit of 1
    /// also forbids the straight line.
    FindResult find(const Point& from, int x, int y, int smoothLimit, Cells& cells, Path& points, int range = 0,
                    Cells* wholeRoute = nullptr);

    /// Turns the first of `cells` into waypoints, `count` at a time, until there is one or no cell is left.
    void smoothness2(const Point& from, Cells& cells, int count, Path& points) const;

    /// Whoever loads a map sets it, and empties it before the maze goes. Mask and bounds stay as the last walker
    /// has left them.
    AMap grid;

private:
    void smoothness(Point anchor, Cells& cells, int count, Path& points) const;

    AStar m_search;
    /// Shared by all walkers, so that none needs room for a whole route.
    Cells m_route;
};

} // namespace astar
