/*
 * Fills and queries two byte grids of a map, one for walking and one for step sounds. Sizes from a
 * file are checked against its length before cells are allocated, with 64-bit products so that
 * they can't overflow. Queries turn a point into a cell by division.
 */
#include "engine/world/map/format/maze.h"

#include "engine/base/bounded.h"
#include "engine/world/logic_coord.h"
#include "engine/world/map/format/reading.h"

namespace Lorivane {
namespace {

constexpr std::string_view kStepSoundMagic = "SSMP";

} // namespace

bool Maze::Load(base::ByteView file)
{
    constexpr int kShortestHeader = 12;

    if (file.size() < kShortestHeader)
        return false;
    const auto word = [&](int index) { return base::loadLE<int32_t>(file.data() + index * sizeof(int32_t)); };
    const int header = word(0), width = word(1), height = word(2);
    // With a header of 12, a grid of 20 by 10 needs exactly 212 bytes. A longer header is accepted
    // and skipped.
    if (header < kShortestHeader || width < 0 || height < 0 || int64_t{width} * height + header != std::ssize(file))
        return false;
    columns = width;
    rows = height;
    cells.assign(file.begin() + header, file.end());
    return true;
}

void Maze::reset(CPOINT mapSize)
{
    // Columns round up so that a partly covered one still counts; the max keeps the divisor at 1
    // or more.
    const float cellWidth = kCellSide * WorldLogicCoord::N;
    *this = {{toInt(std::ceil(mapSize.x / std::max(cellWidth, 1.0f))), mapSize.y / kCellSide}};
}

int Maze::maskAt(int x, int y) const
{
    // Division rounds towards zero, so -5 / 16 would give cell 0 without the sign test.
    return x >= 0 && y >= 0 && contains(x / kCellSide, y / kCellSide) ? at(x / kCellSide, y / kCellSide) : -1;
}

bool Maze::paste(base::ByteView source, const CRECT& block)
{
    const int64_t width = int64_t{block.right} - block.left, height = int64_t{block.bottom} - block.top;
    CRECT inside;
    // Dividing avoids a large product: 11 bytes at 4 across give 2 full rows, too few for a height
    // of 3.
    if (width <= 0 || height <= 0 || height > std::ssize(source) / width ||
        !block.IsCross({0, 0, columns, rows}, inside))
        return false;
    // Source offsets count from the block's own corner. With left -2, top -1 and width 5, cell (0,
    // 0) comes from (0 + 1) * 5 + 0 + 2 = 7.
    for (int y = inside.top; y < inside.bottom; ++y)
        std::copy_n(&source[(y - block.top) * width + inside.left - block.left], inside.Width(), &at(inside.left, y));
    return true;
}

void PStepSoundMap::unmarshal(const XIStream& in)
{
    expectMagic(in, kStepSoundMagic);
    int unused, columns, rows;
    in >> unused >> columns >> rows;
    // Two negative sizes can pass the product test, but Init refuses them.
    require(int64_t{columns} * rows <= static_cast<int64_t>(in.remaining()) && Init(columns, rows));
    readAll(in, m_sounds.cells);
}

void PStepSoundMap::marshal(XOStream& out) const
{
    out.push_byte(kStepSoundMagic.data(), kStepSoundMagic.size()) << 0 << m_sounds.columns << m_sounds.rows;
    writeAll(out, m_sounds.cells);
}

bool PStepSoundMap::Init(int columns, int rows)
{
    if (columns <= 0 || rows <= 0)
        return false;
    m_sounds = {columns, rows};
    return true;
}

uint8_t PStepSoundMap::GetData(CPOINT point) const
{
    return point.x < 0 || point.y < 0 ? 0 : m_sounds.get(point.x / kCellSide, point.y / kCellSide);
}

} // namespace Lorivane
