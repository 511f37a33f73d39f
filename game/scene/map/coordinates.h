#pragma once

#include "engine/base/geometry.h"
#include "engine/world/logic_coord.h"

#include <algorithm>
#include <cstdlib>

namespace game {

/// The side of a cell of the walk grid, in logic units.
inline constexpr int kCell = 16;
inline constexpr Lorivane::CPOINT kNowhere{-1, -1};
/// Positions travel in 16 bits, so no map has more cells along a side.
inline constexpr int kMostCells = 0x8000 / kCell;

/// The larger of the distances along the two axes.
inline int axisDistance(Lorivane::CPOINT a, Lorivane::CPOINT b)
{
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
}

/// The top left of a cell, in logic units. One that no map has stays outside.
constexpr Lorivane::CPOINT cornerOfCell(int column, int row)
{
    return {std::clamp(column, -kMostCells, kMostCells) * kCell, std::clamp(row, -kMostCells, kMostCells) * kCell};
}

/// The same in world pixels.
constexpr Lorivane::CPOINT pixelOfCell(int column, int row)
{
    return {column * 24, row * 16};
}

inline Lorivane::CPOINT pixelToLogic(Lorivane::CPOINT pixel)
{
    return {static_cast<int>(pixel.x / Lorivane::WorldLogicCoord::N), pixel.y};
}

inline Lorivane::CPOINT logicToPixel(Lorivane::CPOINT point)
{
    return {static_cast<int>(point.x * Lorivane::WorldLogicCoord::N), point.y};
}

} // namespace game
