#pragma once

#include <cstddef>
#include <vector>

namespace Lorivane {

/// How many cells it takes to cover a length that is not negative.
constexpr int cellsOver(int length, int cellLength)
{
    return length / cellLength + (length % cellLength != 0);
}

/// Cells row by row.
template <class Cell>
struct CellGrid {
    CellGrid() = default;
    CellGrid(int columns, int rows, const Cell& fill = {})
        : columns(columns), rows(rows), cells(static_cast<size_t>(columns) * rows, fill)
    {
    }

    bool operator==(const CellGrid&) const = default;
    bool contains(int x, int y) const { return x >= 0 && x < columns && y >= 0 && y < rows; }
    Cell& at(int x, int y) { return cells[static_cast<size_t>(y) * columns + x]; }
    const Cell& at(int x, int y) const { return cells[static_cast<size_t>(y) * columns + x]; }

    /// Outside the grid, reads are 0 and writes are lost.
    Cell get(int x, int y) const { return contains(x, y) ? at(x, y) : Cell{}; }
    void set(int x, int y, const Cell& value)
    {
        if (contains(x, y))
            at(x, y) = value;
    }

    int columns = 0;
    int rows = 0;
    std::vector<Cell> cells;
};

} // namespace Lorivane
