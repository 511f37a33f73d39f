#pragma once

#include "engine/world/map/format/map_file.h"
#include "engine/world/map/format/tile_paths.h"
#include "engine/world/map/region_map.h"

namespace Lorivane {

class PictureRegistry;

/// Puts what a map file lists into the regions. An object whose files are missing or damaged is left out.
class MapBuilder {
public:
    MapBuilder(EngineBase& engine, PictureRegistry& registry, const PMap& file, RegionMap& map)
        : m_engine(engine), m_registry(registry), m_file(file), m_map(map)
    {
    }

    void LoadGround(const SubMap::PPathMap& tileSets);
    /// Reads the ".img" files of the picture section.
    void LoadElementPicMap();
    void LoadElements();
    /// And the trigger areas.
    void LoadEffects();
    void LoadWaterArea();
    void LoadLinkedObjs();
    void LoadDistortObjs();
    void LoadBackGround();

private:
    void loadTiles(const CellGrid<uint16_t>& tiles, int layer, TILE_SIZE_TYPE size, const SubMap::PPathMap& tileSets);
    MapPicture& picture(const std::wstring& path);
    /// Null when it is of no use.
    const LoadedImg* LoadImg(const std::wstring& path);
    const LoadedImg* elementImg(uint32_t fileId) const;

    /// Calls `visit(object, its layer in the world, its file's name)`.
    void forEachObject(PMap::Section section, auto visit);
    /// The same with the object's file in place of its name.
    template <class File>
    void forEachObjectFile(PMap::Section section, auto visit);

    template <class Item, class... Arguments>
    Item& make(int layer, Arguments&&... arguments);
    PicEle& addPicture(int layer, MapPicture& picture, const FRECT& rect, const PicEle::Corners& colors);
    void listWhereverItLies(MapItem& item, const CRECT& rect);

    EngineBase& m_engine;
    PictureRegistry& m_registry;
    const PMap& m_file;
    RegionMap& m_map;
    std::map<uint32_t, const LoadedImg*> m_elementImgs;
};

} // namespace Lorivane
