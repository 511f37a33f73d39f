/*
 * Lays a grid of picture blocks behind the map and shifts it as the view's centre moves. The
 * constructor reduces each axis to a few numbers, from which one walk finds the blocks that meet
 * the view; collecting and drawing share this walk, so both agree on positions. The grid's images
 * are only pointed to and must outlive it.
 */
#include "engine/world/map/backdrop.h"

#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/map/map_picture.h"

namespace Lorivane {

Backdrop::Backdrop(const SubMap::_PBackGoundInfo& info, CellGrid<const LoadedImg*> cells, const LoadedImg& sample,
                   CPOINT mapSize)
    : m_activeArea(info.activeArea), m_cells(std::move(cells))
{
    // 3 cells of 4 blocks, each 256 long, make 12 blocks and a length of 3072. A repeating axis
    // takes the map's length instead, and the walk wraps the block number.
    const auto axis = [](int anchor, float parallax, int blockLength, int blocksInCell, int cellCount, int repeatOver) {
        const int64_t blockCount = int64_t{blocksInCell} * cellCount;
        const int64_t length = repeatOver ? repeatOver : toInt(blockCount) * int64_t{blockLength};
        return Axis{toInt(anchor), parallax, blockLength, blocksInCell, blockCount, length};
    };
    const CRECT& block = sample.blocks.front().rect;
    m_x = axis(info.anchor.x, info.parallax.x, block.Width(), sample.blockCounts.x, m_cells.columns,
               info.tilesAcross ? mapSize.x : 0);
    m_y = axis(info.anchor.y, info.parallax.y, block.Height(), sample.blockCounts.y, m_cells.rows,
               info.tilesDown ? mapSize.y : 0);
}

void Backdrop::forEachBlock(const CRECT& view, int margin, auto visit) const
{
    const CRECT area(view.left - margin, view.top - margin, view.right + margin, view.bottom + margin);
    if (!IsRectCross(area, m_activeArea))
        return;

    // Parallax 0 pins the grid to the map, 1 moves it along with the view. With anchor 1000,
    // parallax 0.5, centre 1400 and length 3072 the origin is 1000 + 200 - 1536 = -336; a range
    // from 1000 to 1800 then takes blocks 5 to 8, the first being block 1 of cell 1, at 944.
    const auto walk = [](const Axis& axis, int centre, int from, int to, auto step) {
        const int64_t origin = axis.anchor + toInt((centre - axis.anchor) * axis.parallax) - axis.length / 2;
        const int64_t end = std::min(to - origin, axis.length);
        for (int64_t at = std::max<int64_t>(from - origin, 0) / axis.blockLength; at * axis.blockLength < end; ++at) {
            const int64_t block = at % axis.blockCount;
            step(int(block / axis.blocksInCell), int(block % axis.blocksInCell), toInt(origin + at * axis.blockLength));
        }
    };
    walk(m_y, view.Center().y, area.top, area.bottom, [&](int cellY, int row, int top) {
        walk(m_x, view.Center().x, area.left, area.right, [&](int cellX, int column, int left) {
            const LoadedImg* img = m_cells.at(cellX, cellY);
            // An image may have fewer columns than the sample. Without this test, column 3 of an
            // image 3 wide would show the next row's first block.
            if (!img || column >= img->blockCounts.x)
                return;
            if (const int64_t index = int64_t{row} * img->blockCounts.x + column; index < std::ssize(img->blocks))
                visit(*img->blocks[index].picture, CRECT(left, top, left + m_x.blockLength, top + m_y.blockLength));
        });
    });
}

void Backdrop::collect(const CRECT& view, int margin, std::vector<Streamed*>& pictures) const
{
    forEachBlock(view, margin, [&](MapPicture& picture, const CRECT&) { pictures.push_back(&picture); });
}

void Backdrop::Render(EngineBase& engine) const
{
    forEachBlock(engine.GetViewport(), 0, [&](const MapPicture& picture, const CRECT& onMap) {
        const FRECT rect = toScreen(engine, onMap);
        engine.GetRenderer()->LazyDrawPicture({.handle = picture.handle(), .pRect = &rect});
    });
}

} // namespace Lorivane
