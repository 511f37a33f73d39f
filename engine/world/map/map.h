#pragma once

#include "engine/anim/xap_batch.h"
#include "engine/world/map/format/map_file.h"
#include "engine/world/map/format/maze.h"
#include "engine/world/map/region_map.h"

#include <functional>

namespace Lorivane {

class PictureRegistry;

namespace SubMap {
class PPathMap;
}

/// The files that a map is loaded from. One that is missing has no bytes.
struct MapFiles {
    enum Kind { Content, WalkGrid, SoundAreas, StepSounds, Count };

    MapFiles(const std::wstring& name, const std::wstring& mazeName);

    std::array<std::wstring, Count> paths;
    std::array<XBuffer, Count> bytes;
};

/// A loaded map. Its pictures come and go through a `Streaming`.
class Map : public RegionMap, public GUObject {
public:
    /// Hears a percentage; false gives the load up.
    using Progress = std::function<bool(int)>;

    explicit Map(EngineBase& engine);

    /// Once. It reports up to 20 percent. Without a sound maze there are no walls.
    bool Load(const MapFiles& files, const SubMap::PPathMap& tileSets, PictureRegistry& registry,
              const Progress& report);

    const PMap& file() const { return m_file; }
    CPOINT size() const { return {m_file.width, m_file.height}; }
    Maze& maze() { return m_maze; }
    /// Lets the engine's path finder walk this map's maze.
    void UseMapMaze();
    bool SetMapMaze(base::ByteView bytes);

    /// Null when the map has none.
    const PStepSoundMap* stepSounds() const { return m_stepSounds.get(); }
    void FreeSoundMap() { m_stepSounds.reset(); }

    bool hasWater() const;
    void setWaterMask(PictureHandle mask);
    /// After the view has changed.
    void placeWater();
    void animateWater(int milliseconds);
    void renderWater();

private:
    void loadStepSounds(const MapFiles& files);

    PMap m_file;
    Maze m_maze;
    std::unique_ptr<PStepSoundMap> m_stepSounds;
    std::array<XapBatch, SubMap::PGround::kWaterKinds> m_water;
};

} // namespace Lorivane
