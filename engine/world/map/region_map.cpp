/*
 * Sorts what a map holds into square regions and answers questions about a point or a view from
 * the regions concerned. Points become region numbers through nearestRegion, which clamps them to
 * the grid; spans built from them are half-open, as forEachRegion expects.
 */
#include "engine/world/map/region_map.h"

#include <algorithm>
#include <tuple>

namespace Lorivane {

// The extra region takes in the remainder and the far edge: a width of 1000 gives 4 columns, and
// 1024 gives 5.
RegionMap::RegionMap(CPOINT size) : regions(size.x / kRegionSide + 1, size.y / kRegionSide + 1) {}

CPOINT RegionMap::nearestRegion(CPOINT point) const
{
    return {std::clamp(point.x / kRegionSide, 0, regions.columns - 1),
            std::clamp(point.y / kRegionSide, 0, regions.rows - 1)};
}

RegionMap::RegionInfo& RegionMap::regionAt(CPOINT point)
{
    const CPOINT region = nearestRegion(point);
    return regions.at(region.x, region.y);
}

CRECT RegionMap::regionsUnder(const CRECT& rect) const
{
    const CPOINT first = nearestRegion({rect.left, rect.top}), last = nearestRegion({rect.right, rect.bottom});
    return {first.x, first.y, last.x + 1, last.y + 1};
}

CRECT RegionMap::regionsAround(const CRECT& view) const
{
    // The view's right and bottom are exclusive, hence the -1: a view from 0 to 512 reaches 767
    // and ends with column 2, where 768 would add column 3.
    return regionsUnder(
        {view.left - kRegionSide, view.top - kRegionSide, view.right - 1 + kRegionSide, view.bottom - 1 + kRegionSide});
}

void RegionMap::fillDrawLists(const CRECT& span, DrawLists& lists)
{
    for (auto& list : lists)
        list.clear();
    forEachRegion(span, [&](const RegionInfo& region) {
        for (MapItem* item : region.items)
            lists[item->layer].push_back(item);
    });
    // A wide plant is in several regions.
    for (auto& list : lists) {
        // Tiles can share a `drawOrder`, so the GUID comes last to bring the copies of one item
        // side by side; `unique` removes only neighbours.
        std::ranges::sort(list, {},
                          [](const MapItem* item) { return std::tuple(item->kind, item->drawOrder, item->GetGUID()); });
        list.erase(std::unique(list.begin(), list.end()), list.end());
    }
}

unsigned RegionMap::waterDepthAt(CPOINT point)
{
    unsigned deepest = 0;
    for (const auto& [depth, border, rect] : regionAt(point).waterAreas) {
        if (!rect.PtInRect(point))
            continue;
        const unsigned toEdge =
            std::min({point.x - rect.left, rect.right - point.x, point.y - rect.top, rect.bottom - point.y});
        // Depth grows evenly from the edge to the border: depth 80, border 32 and 8 from the edge
        // give 20. A border of 0 takes the first branch, so nothing is divided by 0, and 64 bits
        // keep the product from overflowing.
        deepest =
            std::max(deepest, toEdge >= border ? depth : static_cast<unsigned>(uint64_t{depth} * toEdge / border));
    }
    return deepest;
}

} // namespace Lorivane
