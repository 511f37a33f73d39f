#pragma once

#include "engine/world/path/point.h"

#include <span>

namespace astar {

/// Where a walker may go: the map's maze, which it doesn't own, and what of that is open to this walker.
class AMap {
public:
    /// Nothing can be walked.
    AMap() = default;
    /// One byte a cell, row by row, and all of it open. Too few cells make an empty grid.
    AMap(std::span<const uint8_t> cells, int width, int height);

    int width() const { return m_width; }
    int height() const { return m_height; }
    bool contains(Grid cell) const { return cell.x >= 0 && cell.x < m_width && cell.y >= 0 && cell.y < m_height; }

    /// The bits of a cell that block the walker.
    void setWalkMask(uint32_t mask) { m_mask = mask; }
    /// Only cells from `first` up to, but without, the column and row of `end` may be entered.
    void setBounds(Grid first, Grid end);
    void clearBounds() { setBounds({}, {m_width, m_height}); }

    bool walkable(int x, int y) const
    {
        return x >= m_first.x && x < m_end.x && y >= m_first.y && y < m_end.y && !(m_cells[x + y * m_width] & m_mask);
    }

    /// Whether all pixels of the straight line can be walked; the first one doesn't count.
    bool isLineClear(int x0, int y0, int x1, int y1) const;

private:
    const uint8_t* m_cells = nullptr;
    int m_width = 0;
    int m_height = 0;
    uint32_t m_mask = 0;
    Grid m_first;
    Grid m_end;
};

} // namespace astar
