#pragma once

#include "engine/base/stream.h"
#include "engine/world/map/format/grid.h"

#include <array>

namespace Lorivane::SubMap {

/// The tiles, their corner colours and the water of a map.
struct PGround {
    // Pixels.
    static constexpr CPOINT kSmallTile{128, 64};
    static constexpr int kWaterCell = 128;
    static constexpr int kMiddleTile = 256;
    static constexpr int kBigTile = 512;

    static constexpr uint16_t BIGGER_TILE_NULL = 0;
    static constexpr int kWaterKinds = 3;

    enum Group { BigTiles, MiddleTiles0, MiddleTiles1, SmallTiles };

    /// A map is made of whole small tiles.
    static constexpr bool isValidSize(int width, int height)
    {
        return width > 0 && height > 0 && width % kSmallTile.x == 0 && height % kSmallTile.y == 0;
    }

    /// Makes the grids, empty. False, and nothing changes, for a size that is not valid.
    bool Init(int width, int height);
    /// Each group that the order names, once.
    std::vector<Group> groupsFromBelow() const;

    /// After `Init`. Old files colour blocks of that many small tiles instead of corners.
    void unmarshal(const XIStream& in, int version, int blockWidth, int blockHeight);
    void marshal(XOStream& out) const;

    std::array<std::wstring, kWaterKinds> waterNames;
    /// The high half of a cell is 0 or the number of its animation from 1; the low half is its piece of the mask.
    CellGrid<uint8_t> water;
    CellGrid<uint32_t> cornerColors;
    uint8_t order = 0b11'10'01'00; ///< Four groups, the lowest in the highest bits.
    std::array<CellGrid<uint16_t>, 4> smallTiles;
    std::array<CellGrid<uint16_t>, 2> middleTiles;
    CellGrid<uint16_t> bigTiles;

private:
    void readColorBlocks(const XIStream& in, int blockWidth, int blockHeight);
};

} // namespace Lorivane::SubMap
