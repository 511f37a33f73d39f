/*
 * Reads and writes a whole map file: magic, header, ground, then the sections that follow. Both
 * directions walk the sections through forEachSection, so their order is kept in one place. The
 * ground grids are made from the header's size before their cells are read. Tile access checks the
 * layer here and leaves the cell check to the grid.
 */
#include "engine/world/map/format/map_file.h"

#include "engine/world/map/format/reading.h"

namespace Lorivane {
namespace {

using SubMap::PGround;

constexpr std::string_view kMagic = "RMAP";
constexpr int kFirstWithFlags = 42;
constexpr int kLastWithColorBlocks = 44;

bool isIndexOf(const auto& array, int index)
{
    return index >= 0 && index < std::ssize(array);
}

// Four layers of two bytes make 8 bytes a place, so 1280 by 640 pixels need 10 * 10 * 8 = 800.
// Expects a valid size, since a negative one would become huge as an unsigned number.
uint64_t smallTileBytes(int width, int height)
{
    constexpr uint64_t kBytesPerPlace = std::tuple_size_v<decltype(PGround::smallTiles)> * sizeof(uint16_t);
    return kBytesPerPlace * (width / PGround::kSmallTile.x) * (height / PGround::kSmallTile.y);
}

} // namespace

void PMap::forEachSection(auto& map, auto visit)
{
    visit(map.waterAreas);
    for (auto& section : map.objects)
        visit(section);
    visit(map.transparencies);
    visit(map.timeEffects);
    visit(map.masks);
    visit(map.triggers);
    visit(map.backgrounds);
}

void PMap::unmarshal(const XIStream& in)
{
    expectMagic(in, kMagic);
    in >> version >> width >> height;
    flags = version >= kFirstWithFlags ? in.pop<int32_t>() : 0;
    // The size is only believed when the file is long enough for it.
    require(PGround::isValidSize(width, height) && smallTileBytes(width, height) <= in.remaining() && Init());
    CPOINT block;
    // Files up to 44 put the block size between header and ground. The limit has to agree with the
    // ground's own reading, where corner colours start at 45.
    if (version <= kLastWithColorBlocks)
        in >> block;
    ground.unmarshal(in, version, block.x, block.y);
    forEachSection(*this, [&](auto& section) { section.unmarshal(in, version); });
}

void PMap::marshal(XOStream& out) const
{
    // Writes the newest version number, not the member `version`, because the layout is the newest
    // whatever was read.
    out.push_byte(kMagic.data(), kMagic.size()) << kVersion << width << height << flags;
    ground.marshal(out);
    forEachSection(*this, [&](const auto& section) { section.marshal(out); });
}

bool PMap::Init(int newWidth, int newHeight)
{
    // Checked before the members are assigned, so a refused size leaves the old width and height
    // in place.
    if (!PGround::isValidSize(newWidth, newHeight))
        return false;
    width = newWidth;
    height = newHeight;
    return Init();
}

uint16_t PMap::GetSmlTileData(int layer, int x, int y) const
{
    return isIndexOf(ground.smallTiles, layer) ? ground.smallTiles[layer].get(x, y) : 0;
}

void PMap::SetSmlTileData(int layer, int x, int y, uint16_t tile)
{
    if (isIndexOf(ground.smallTiles, layer))
        ground.smallTiles[layer].set(x, y, tile);
}

uint16_t PMap::GetMidTileData(int layer, int x, int y) const
{
    return isIndexOf(ground.middleTiles, layer) ? ground.middleTiles[layer].get(x, y) : PGround::BIGGER_TILE_NULL;
}

void PMap::SetMidTileData(int layer, int x, int y, uint16_t tile)
{
    if (isIndexOf(ground.middleTiles, layer))
        ground.middleTiles[layer].set(x, y, tile);
}

std::wstring PMap::GetWaterName(int kind) const
{
    return isIndexOf(ground.waterNames, kind) ? ground.waterNames[kind] : L"";
}

} // namespace Lorivane
