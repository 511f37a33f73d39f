/*
 * Loads a map from bytes that were read beforehand, then serves its walk grid, step sounds and
 * water. Load parses the content first, because the size of the regions and all that MapBuilder
 * creates come from it, and between stages it asks report whether to go on. Broken content ends
 * the load, while a broken walk grid is survived unless memory is short. Afterwards placeWater
 * fills the water batches for the current view, animateWater advances them and renderWater draws
 * them.
 */
#include "engine/world/map/map.h"

#include "base/memory.h"
#include "engine/core/engine_base.h"
#include "engine/world/map/map_builder.h"
#include "engine/world/map/map_picture.h"
#include "engine/world/path/path_finder.h"
#include "xmlio/file_reader.h"

namespace Lorivane {

MapFiles::MapFiles(const std::wstring& name, const std::wstring& mazeName)
{
    const std::wstring folder = L"/map/" + name;
    // In the order of MapFiles::Kind. The maze is named separately and need not lie in this map's
    // folder.
    paths = {folder + L"/map.rmp", L"/map/" + mazeName, folder + L"/sound.mps", folder + L"/ssm.ssm"};
}

Map::Map(EngineBase& engine) : GUObject(&engine), m_water{XapBatch(&engine), XapBatch(&engine), XapBatch(&engine)} {}

bool Map::Load(const MapFiles& files, const SubMap::PPathMap& tileSets, PictureRegistry& registry,
               const Progress& report)
{
    if (!report(6))
        return false;
    if (!m_file.LoadFromMem(files.bytes[MapFiles::Content])) {
        reportBadMapFile(files.paths[MapFiles::Content]);
        return false;
    }
    // Must precede the builder's work, which files things under these regions.
    RegionMap::operator=(RegionMap(size()));
    MapBuilder builder(*GetEngineBase(), registry, m_file, *this);
    builder.LoadGround(tileSets);

    if (!report(8))
        return false;
    for (size_t kind = 0; kind < m_water.size(); ++kind)
        m_water[kind].SetAni(m_file.ground.waterNames[kind]);

    if (!report(10))
        return false;
    // Fills the table of images that LoadElements and LoadBackGround look up.
    builder.LoadElementPicMap();

    if (!report(14))
        return false;
    builder.LoadElements();
    builder.LoadEffects();
    builder.LoadWaterArea();

    if (!report(16))
        return false;
    builder.LoadLinkedObjs();
    builder.LoadDistortObjs();
    builder.LoadBackGround();

    if (!report(18))
        return false;
    if (!m_maze.Load(files.bytes[MapFiles::WalkGrid].bytes())) {
        reportBadMapFile(files.paths[MapFiles::WalkGrid]);
        if (base::isMemoryShort())
            return false; // rather than let the player walk through walls
        m_maze.reset(size());
    }

    const XBuffer& soundAreas = files.bytes[MapFiles::SoundAreas];
    XMLIO::CFileReader reader;
    // Step sounds are loaded only when the sound areas can be parsed. Without them the load still
    // succeeds, but skips the last report.
    if (soundAreas.empty() || reader.OpenData(soundAreas.constbegin(), soundAreas.size()) != 0 || !reader.GetRootNode())
        return true;
    loadStepSounds(files);
    return report(20);
}

void Map::loadStepSounds(const MapFiles& files)
{
    m_stepSounds = std::make_unique<PStepSoundMap>();
    if (!m_stepSounds->LoadFromMem(files.bytes[MapFiles::StepSounds])) {
        reportBadMapFile(files.paths[MapFiles::StepSounds]);
        FreeSoundMap();
    }
}

void Map::UseMapMaze()
{
    // Load doesn't do this, so a caller has to before paths are searched on the new grid.
    GetEngineBase()->GetPathFinder()->grid = astar::AMap(m_maze.cells, m_maze.columns, m_maze.rows);
}

bool Map::SetMapMaze(base::ByteView bytes)
{
    if (!m_maze.Load(bytes))
        return false;
    UseMapMaze();
    return true;
}

bool Map::hasWater() const
{
    return !std::ranges::all_of(m_file.ground.waterNames, &std::wstring::empty);
}

void Map::setWaterMask(PictureHandle mask)
{
    for (XapBatch& water : m_water)
        water.SetSecondPicture(mask);
}

void Map::placeWater()
{
    constexpr int kSide = SubMap::PGround::kWaterCell;

    for (XapBatch& water : m_water)
        water.ClearRects();
    const CellGrid<uint8_t>& cells = m_file.ground.water;
    const CRECT view = GetEngineBase()->GetViewport();
    // Starts at the cell under the view's edge, so cells cut by it are included. Were the side 64,
    // a view from 130 to 200 would take rows 2 and 3.
    for (int y = std::max(view.top / kSide, 0); y < cells.rows && y * kSide < view.bottom; ++y) {
        for (int x = std::max(view.left / kSide, 0); x < cells.columns && x * kSide < view.right; ++x) {
            const FRECT rect = FRECT(0, 0, kSide, kSide) + FPOINT(CPOINT(x, y)) * kSide;
            // The upper four bits hold the kind plus one, with 0 for no water; the lower four go
            // to the batch. 0x25 is kind 1 with 5.
            if (const int kind = (cells.at(x, y) >> 4) - 1; kind >= 0 && kind < std::ssize(m_water))
                m_water[kind].PushARect(toScreen(*GetEngineBase(), rect), cells.at(x, y) & 15);
        }
    }
}

void Map::animateWater(int milliseconds)
{
    for (XapBatch& water : m_water)
        water.Update(milliseconds);
}

void Map::renderWater()
{
    for (XapBatch& water : m_water)
        water.Render();
}

} // namespace Lorivane
