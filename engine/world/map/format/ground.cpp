/*
 * Sizes the ground grids of a map and moves them between memory and a map file. Init derives the
 * dimensions from the map's pixels; reading then fills those cells, so Init has to run first for
 * the same size. Reading and writing go through the fields in one order, which must stay the same
 * on both sides. Older colour blocks are turned into corner colours while reading, so writing
 * knows just corners.
 */
#include "engine/world/map/format/ground.h"

#include "engine/world/map/format/reading.h"

namespace Lorivane::SubMap {
namespace {

constexpr uint32_t kWhite = 0xFFFFFFFF;
constexpr int kFirstWithCornerColors = 45;

template <class Cell>
CellGrid<Cell> squaresOver(int width, int height, int side)
{
    return {cellsOver(width, side), cellsOver(height, side)};
}

} // namespace

bool PGround::Init(int width, int height)
{
    if (!isValidSize(width, height))
        return false;
    // Both divide evenly after the check above, while bigger tiles round up: 384 pixels across
    // make 3 small, 2 middle and 1 big.
    const int columns = width / kSmallTile.x, rows = height / kSmallTile.y;
    water = squaresOver<uint8_t>(width, height, kWaterCell);
    cornerColors = {columns + 1, rows + 1, kWhite};
    smallTiles.fill({columns, rows});
    middleTiles.fill(squaresOver<uint16_t>(width, height, kMiddleTile));
    bigTiles = squaresOver<uint16_t>(width, height, kBigTile);
    return true;
}

std::vector<PGround::Group> PGround::groupsFromBelow() const
{
    std::vector<Group> groups;
    // An order of 0b11'11'00'01 gives SmallTiles, BigTiles, MiddleTiles0: the repeat is dropped,
    // so the list can be shorter than four.
    for (const int shift : {6, 4, 2, 0})
        if (const auto group = static_cast<Group>(order >> shift & 3); !std::ranges::count(groups, group))
            groups.push_back(group);
    return groups;
}

void PGround::unmarshal(const XIStream& in, int version, int blockWidth, int blockHeight)
{
    readAll(in, waterNames);
    readAll(in, water.cells);
    if (version >= kFirstWithCornerColors)
        readAll(in, cornerColors.cells);
    else
        readColorBlocks(in, blockWidth, blockHeight);
    in >> order;
    for (auto& layer : smallTiles)
        readAll(in, layer.cells);
    for (auto& layer : middleTiles)
        readAll(in, layer.cells);
    readAll(in, bigTiles.cells);
}

void PGround::readColorBlocks(const XIStream& in, int blockWidth, int blockHeight)
{
    // A step of 0 would keep the loops below from ending.
    require(blockWidth > 0 && blockHeight > 0);
    const int64_t columns = cornerColors.columns - 1, rows = cornerColors.rows - 1;
    for (int64_t top = 0; top < rows; top += blockHeight) {
        for (int64_t left = 0; left < columns; left += blockWidth) {
            const uint32_t color = in.pop_byte_32();
            // Corners are white since Init, and writing white here would wipe the colour that a
            // neighbour gave to a shared border.
            if (color == kWhite)
                continue;
            // Neighbours share the corners on their border.
            for (int y = top; y <= std::min(top + blockHeight, rows); ++y)
                for (int x = left; x <= std::min(left + blockWidth, columns); ++x)
                    cornerColors.at(x, y) = color;
        }
    }
}

void PGround::marshal(XOStream& out) const
{
    writeAll(out, waterNames);
    writeAll(out, water.cells);
    writeAll(out, cornerColors.cells);
    out << order;
    for (const auto& layer : smallTiles)
        writeAll(out, layer.cells);
    for (const auto& layer : middleTiles)
        writeAll(out, layer.cells);
    writeAll(out, bigTiles.cells);
}

} // namespace Lorivane::SubMap
