#pragma once

#include <array>
#include <vector>

namespace Lorivane {

class MapItem;

/// A map's layers, from below. Those under `FirstObjectLayer` hold the tiles.
enum WorldLayer : int {
    FirstObjectLayer = 7,
    FirstLayerAboveWater = 9,
    LowerSortedLayer = 15, ///< What stands among the sprites on the ground.
    UpperSortedLayer,      ///< What stands among those on bridges and roofs.
    FirstLayerAboveSprites,
    WorldLayerCount = 19,
};

/// What of the map lies around the view, by layer and in the order of drawing.
using DrawLists = std::array<std::vector<MapItem*>, WorldLayerCount>;

} // namespace Lorivane
