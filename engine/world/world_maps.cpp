// How the world gets its map, at once or in the background, and what it tells about it.

#include "engine/world/world.h"

#include "base/survive.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/core/iapp.h"
#include "engine/render/renderer.h"
#include "engine/world/map_prefetch.h"
#include "engine/world/path/path_finder.h"
#include "pfs/env.h"

namespace Lorivane {
namespace {

// The loading bar, in percent.
constexpr int kPercentPerFile = 3;
constexpr int kPrefetchedFilesRead = 12;
constexpr int kPrefetchedMapBuilt = 33;
constexpr int kPicturesShare = 64;
constexpr int kPicturesLoaded = 96;

constexpr wchar_t kWaterMask[] = L"/map/tiles/tilemask.png";

} // namespace

bool World::report(int percent) const
{
    return m_engine.GetApp()->LoadingMapNotify(percent);
}

// A prefetch of this name whose map is already built is switched to right here, even for an async
// call. Otherwise the old prefetch goes, and async merely starts a new one that switches when
// done. Without param nothing changes.
bool World::LoadMap(const std::wstring& name, const std::wstring& mazeName, const QZLoadmapParam* param,
                    int firstPercent, bool async)
{
    if (!param)
        return false;
    const CPOINT centre(param->x, param->y);
    if (!m_prefetch || !m_prefetch->map || m_prefetch->name != name) {
        CancelPrefetch();
        if (async)
            return m_loading = PrefetchMapRes(name, mazeName, centre, true);
    }

    m_loading = true;
    const bool loaded = base::survive([&] { return replaceMap(name, mazeName, *param, firstPercent); });
    // replaceMap sets m_mapName as its last step and takeMap clears it, so an empty name means
    // that the new map is incomplete and must go. If the app refuses before the old map is taken
    // down, the name is still there and the old map stays.
    if (m_mapName.empty())
        dropMap(); // half of one
    // Kept until now because it may hold pictures that the new map has just asked for.
    CancelPrefetch();
    m_loading = false;
    return loaded;
}

bool World::replaceMap(const std::wstring& name, const std::wstring& mazeName, const QZLoadmapParam& param,
                       int firstPercent)
{
    // Squeezes the steps into what is left of the bar: with firstPercent 96, share(50) is 96 + 4 *
    // 50 / 100 = 98.
    const auto share = [&](int percent) { return firstPercent + (100 - firstPercent) * percent / 100; };

    if (!report(share(1)))
        return false;
    if (param.asStage)
        putMapAside();
    else
        UnloadMap();
    if (!report(share(5)))
        return false;
    m_map = m_prefetch ? std::move(m_prefetch->map) : readMap(name, mazeName);
    if (!m_map)
        return false;
    m_streaming = std::make_unique<Streaming>(*m_map);
    m_map->UseMapMaze();
    useWaterMask(m_map->hasWater());
    m_map->setWaterMask(m_waterMask);

    int reported = share(22);
    // Reports steps of two percent or more. From 22, 10 of 100 pictures give 22 + 6 = 28, which is
    // reported; 29 is then passed over and 30 reported. Passing over returns true, as a report
    // does when the load may go on.
    const auto reportPictures = [&](size_t done, size_t total) {
        const int percent = std::min<int>(share(22) + kPicturesShare * done / total, kPicturesLoaded);
        return percent <= reported + 1 || report(reported = percent);
    };
    const auto loadPictures = [&] {
        m_camera.Reset({param.x, param.y}, m_map->size().x, m_map->size().y);
        return report(reported) && m_streaming->loadAtOnce(GetViewport(), reportPictures) &&
               report(std::max(reported, kPicturesLoaded));
    };
    if (!report(share(21)) || !loadPictures() || !report(share(99)) || !report(100))
        return false;
    m_mapName = name;
    return true;
}

std::unique_ptr<Map> World::readMap(const std::wstring& name, const std::wstring& mazeName)
{
    MapFiles files(name, mazeName);
    for (size_t kind = 0; kind < MapFiles::Count; ++kind)
        m_engine.GetFileIOManager()->GetFileImage(files.paths[kind], files.bytes[kind]);
    return buildMap(files, 0);
}

std::unique_ptr<Map> World::buildMap(const MapFiles& files, int firstPercent)
{
    auto map = std::make_unique<Map>(m_engine);
    if (!map->Load(files, m_tileSets, m_pictures, [&](int percent) { return report(firstPercent + percent); }))
        return nullptr;
    return map;
}

// The mask outlives its map: maps with water that follow each other share one picture, and the
// first map without water frees it. The handle goes back to 0 then, so that the next water map
// loads it anew.
void World::useWaterMask(bool needed)
{
    if (!needed)
        m_engine.GetRenderer()->FreePicture(std::exchange(m_waterMask, 0));
    else if (!m_waterMask && PFS::CEnv::IsFileExisting(kWaterMask)) // water does without
        m_waterMask = m_engine.GetRenderer()->LoadPicture(kWaterMask);
}

bool World::UnloadMap()
{
    m_own.reset();
    dropMap();
    return true;
}

// While a stage is shown this is the map put aside, which is null if there was none when the stage
// began.
Map* World::ownMap() const
{
    return m_own ? m_own->map.get() : m_map.get();
}

void World::dropMap()
{
    // The returned map dies at the end of this statement, before prune runs.
    takeMap();
    m_pictures.prune();
}

void World::putMapAside()
{
    // A stage that follows a stage must not overwrite the player's own map, so just the stage's
    // map goes.
    if (m_own)
        return dropMap();
    auto own = std::make_unique<MapPrefetch>();
    own->name = m_mapName;
    own->map = takeMap();
    m_own = std::move(own);
}

void World::LeaveStage(CPOINT centre)
{
    if (!m_own)
        return;
    CancelPrefetch();
    if (!m_own->map) {
        UnloadMap();
        return;
    }
    // Posing as a finished prefetch, the map put aside is taken over by LoadMap without reading
    // its files again. The move also empties m_own, which ends the stage.
    m_prefetch = std::move(m_own);
    const QZLoadmapParam param{centre.x, centre.y};
    // The name is copied because LoadMap destroys m_prefetch, which owns it.
    LoadMap(std::wstring(m_prefetch->name), {}, &param, false);
}

std::unique_ptr<Map> World::takeMap()
{
    if (!m_map)
        return {};
    DeleteAllImmovableObj();
    deleteMarked();
    m_effects.clear();

    // Streaming without a map of its own marks a prefetch for the present map, as PrefetchMapRes
    // makes it. One that still reads another map's files has no streaming yet and survives.
    if (m_prefetch && m_prefetch->streaming && !m_prefetch->map)
        m_prefetch.reset(); // it holds pictures of this map
    m_engine.GetPathFinder()->grid = {};
    m_camera.ClearCache();
    m_listedRegions = {};
    m_streaming.reset();
    m_mapName.clear();
    return std::move(m_map);
}

void World::AssureMapResource(bool async)
{
    if (!m_map || m_loading)
        return;
    if (async)
        m_streaming->follow(GetViewport());
    else
        m_streaming->loadAtOnce(GetViewport());
}

// Prefetching

bool World::PrefetchMapRes(const std::wstring& name, const std::wstring& mazeName, CPOINT centre, bool switchWhenDone)
{
    // An empty name asks for pictures of the present map around a new centre. That gets a fresh
    // prefetch without files, while a built prefetch of another map is kept and just pointed at
    // the new centre.
    const bool isPresentMap = name.empty() || name == m_mapName;
    if (isPresentMap || !m_prefetch || m_prefetch->name != name) {
        CancelPrefetch();
        if (isPresentMap && !m_map)
            return false;
        m_prefetch = isPresentMap ? std::make_unique<MapPrefetch>()
                                  : std::make_unique<MapPrefetch>(*m_engine.GetFileIOManager(), name, mazeName);
    } else if (!m_prefetch->map) {
        return false;
    }

    m_prefetch->centre = centre;
    m_prefetch->switchWhenDone = switchWhenDone;
    if (!m_prefetch->files)
        prefetchPictures(isPresentMap ? *m_map : *m_prefetch->map, 0);
    return true;
}

void World::CancelPrefetch()
{
    // A load in the background ends with its prefetch.
    if (std::exchange(m_prefetch, nullptr)) {
        m_loading = false;
        // The old prefetch died with the condition above, so prune can free what it held.
        m_pictures.prune();
    }
}

CRECT World::viewAround(CPOINT centre, const Map& map) const
{
    return CRECT(0, 0, GetViewport().Width(), GetViewport().Height()) +
           m_camera.GetLTPosFromCenterPos(centre, map.size().x, map.size().y);
}

void World::prefetchPictures(Map& map, int firstPercent)
{
    MapPrefetch& prefetch = *m_prefetch;
    if (!prefetch.streaming)
        prefetch.streaming.emplace(map);
    prefetch.streaming->follow(viewAround(prefetch.centre, map));
    // With nothing to read, the end is still reported.
    prefetch.pictureCount = std::max<size_t>(prefetch.streaming->pendingCount(), 1);
    prefetch.reported = 0;
    prefetch.firstPercent = firstPercent;
}

// The game may cancel the prefetch whenever it hears of it.
void World::advancePrefetch()
{
    // The loops test m_prefetch anew on each round, because report can destroy it. The second file
    // read shows 6 percent; the last one builds the map instead.
    while (m_prefetch && m_prefetch->files && m_prefetch->reported < m_prefetch->finishedReads()) {
        if (const size_t files = ++m_prefetch->reported; files < MapFiles::Count)
            report(static_cast<int>(files) * kPercentPerFile);
        else
            finishPrefetchedFiles();
    }

    while (m_prefetch && m_prefetch->reported < m_prefetch->pictureCount) {
        MapPrefetch& prefetch = *m_prefetch;
        // Goes on while finished pictures are still unreported. Of 10 with 7 pending and 2
        // reported one is left, so from 33 the bar moves to 33 + 3 * 63 / 10 = 51.
        if (prefetch.reported + prefetch.streaming->pendingCount() >= prefetch.pictureCount)
            return;
        const int span = kPicturesLoaded - prefetch.firstPercent;
        report(prefetch.firstPercent + static_cast<int>(++prefetch.reported * span / prefetch.pictureCount));
    }
    if (m_prefetch && m_prefetch->streaming && m_prefetch->switchWhenDone)
        switchToPrefetched();
}

void World::finishPrefetchedFiles()
{
    // A copy, because buildMap reports to the app, which may cancel the prefetch or start another.
    // The paths then tell whether it is still the same one.
    const MapFiles files = *m_prefetch->files;
    std::unique_ptr<Map> map = base::survive([&] { return buildMap(files, kPrefetchedFilesRead); });
    if (!m_prefetch || !m_prefetch->files || m_prefetch->files->paths != files.paths)
        return;
    if (!map) {
        CancelPrefetch();
        return m_engine.GetApp()->LoadingMapFaildNotify();
    }
    m_prefetch->files.reset();
    m_prefetch->map = std::move(map);
    prefetchPictures(*m_prefetch->map, kPrefetchedMapBuilt);
}

void World::switchToPrefetched()
{
    const auto [x, y] = m_prefetch->centre;
    if (m_prefetch->map) {
        const QZLoadmapParam param{x, y};
        LoadMap(std::wstring(m_prefetch->name), {}, &param, kPicturesLoaded, false);
        return;
    }
    // AssureMapResource does nothing while m_loading is set. The prefetch goes last, so that its
    // pictures are still held when m_streaming asks for them.
    m_loading = false;
    SetViewport({x, y}, false);
    AssureMapResource(true);
    CancelPrefetch();
}

bool World::CheckMapGUID(uint32_t id) const
{
    return (m_map && m_map->GetGUID() == id) || (m_prefetch && m_prefetch->map && m_prefetch->map->GetGUID() == id);
}

// Questions

bool World::GetMapSize(CPOINT& size) const
{
    if (const Map* map = ownMap())
        size = map->size();
    return hasMap();
}

CPOINT World::GetShownMapSize() const
{
    return m_map ? m_map->size() : CPOINT();
}

// With a single map, replaceMap has already put its maze to use; with a stage beside it, the maze
// wanted must be chosen anew.
bool World::chooseMaze(bool ofStage)
{
    Map* map = ofStage ? m_map.get() : ownMap();
    if (m_own && map)
        map->UseMapMaze();
    return map;
}

// No map gives true with depth 0; false is kept for points outside the map.
bool World::GetWaterDepth(const CPOINT& point, unsigned& depth) const
{
    depth = 0;
    if (!m_map)
        return true;
    if (!CRECT(0, 0, m_map->size().x, m_map->size().y).PtInRect(point))
        return false;
    depth = m_map->waterDepthAt(point);
    return true;
}

bool World::SetMapMaze(base::ByteView file)
{
    return hasMap() && ownMap()->SetMapMaze(file);
}

bool World::SetMazeMask(base::ByteView cells, const CRECT& block)
{
    return hasMap() && ownMap()->maze().paste(cells, block);
}

int World::GetMazeMask(int x, int y) const
{
    return hasMap() ? ownMap()->maze().maskAt(x, y) : -1;
}

bool World::GetAStartPath(astar::Path& points, CPOINT from, CPOINT to)
{
    const astar::Point start{static_cast<float>(from.x), static_cast<float>(from.y)};
    astar::Cells cells;
    const int smoothLimit = m_engine.GetConfigManager()->GetSpriteMoveSmoothLimit();
    if (!chooseMaze(false) ||
        m_engine.GetPathFinder()->find(start, to.x, to.y, smoothLimit, cells, points) == astar::FindResult::NoRoute)
        return false;
    points.insert(points.begin(), start);
    return true;
}

bool World::SetSoundAreas(const XMLIO::CINode&, const PStepSoundMap*)
{
    if (m_map)
        m_map->FreeSoundMap();
    return hasMap();
}

} // namespace Lorivane
