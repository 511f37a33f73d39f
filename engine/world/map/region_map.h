#pragma once

#include "engine/world/map/backdrop.h"
#include "engine/world/map/layers.h"

#include <set>

namespace Lorivane {

/// All that a map shows, sorted into square regions so that only those around the view have to be looked at.
class RegionMap {
public:
    static constexpr int kRegionSide = 256;

    struct WaterArea {
        uint32_t depth;
        uint32_t border;
        CRECT rect;
    };

    struct TriggerArea {
        uint32_t group;
        CRECT rect;
    };

    struct RegionInfo {
        std::vector<MapItem*> items;
        // What has to be in memory while the region is near the view.
        std::vector<Streamed*> groundPictures; ///< Those under the water.
        std::vector<Streamed*> plantPictures;
        std::vector<Streamed*> otherResources;

        std::vector<WaterArea> waterAreas;
        std::vector<TriggerArea> triggerAreas;
    };

    RegionMap() = default;
    explicit RegionMap(CPOINT size);

    /// The nearest one for a point off the map.
    RegionInfo& regionAt(CPOINT point);
    /// The columns and rows that a rectangle touches, edges included.
    CRECT regionsUnder(const CRECT& rect) const;
    /// The columns and rows that a view shows, and one more on every side.
    CRECT regionsAround(const CRECT& view) const;

    void forEachRegion(const CRECT& span, auto visit)
    {
        for (int y = span.top; y < span.bottom; ++y)
            for (int x = span.left; x < span.right; ++x)
                visit(regions.at(x, y));
    }

    void fillDrawLists(const CRECT& span, DrawLists& lists);
    /// Of a point on the map.
    unsigned waterDepthAt(CPOINT point);

    // The others point into these two.
    std::set<std::shared_ptr<MapPicture>> pictures;
    std::map<std::wstring, LoadedImg> imgs;

    std::vector<std::unique_ptr<MapItem>> items;
    std::vector<Backdrop> backdrops;
    CellGrid<RegionInfo> regions;

private:
    CPOINT nearestRegion(CPOINT point) const;
};

} // namespace Lorivane
