#pragma once

#include "engine/world/map/format/map_tables.h"
#include "engine/world/map/map_item.h"

namespace Lorivane {

/// A ".img" of the map, with its numbers in a range that can be reckoned with.
struct LoadedImg {
    CPOINT size;
    QZBase footLine;
    CPOINT blockCounts; ///< Across and down.
    std::vector<PictureBlock> blocks;
};

/// A grid of pictures behind the ground that moves at a pace of its own.
class Backdrop {
public:
    /// `sample` gives the number and size of the blocks in each cell; it has one, and that is not empty.
    Backdrop(const SubMap::_PBackGoundInfo& info, CellGrid<const LoadedImg*> cells, const LoadedImg& sample,
             CPOINT mapSize);

    /// Adds the pictures up to `margin` pixels around the view.
    void collect(const CRECT& view, int margin, std::vector<Streamed*>& pictures) const;
    void Render(EngineBase& engine) const;

private:
    struct Axis {
        int anchor;
        float parallax;
        int blockLength;
        int blocksInCell;
        int64_t blockCount;
        int64_t length; ///< That of the map where the grid repeats.
    };

    /// Calls `visit(picture, rectangle on the map)`.
    void forEachBlock(const CRECT& view, int margin, auto visit) const;

    CRECT m_activeArea;
    CellGrid<const LoadedImg*> m_cells;
    Axis m_x;
    Axis m_y;
};

} // namespace Lorivane
