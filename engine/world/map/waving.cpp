/*
 * Draws pictures that wave, by bending a grid of vertices over each block. Update moves the phase
 * on, displacement turns it into a shift for one grid line, and meshOf puts these shifts into
 * vertex and index arrays shared by the objects. Render chooses between this and flat drawing
 * through canWave, which also guards the size of those arrays. A mesh therefore has to be drawn
 * before the next one is built.
 */
#include "engine/world/map/waving.h"

#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/core/system_resources.h"
#include "engine/render/renderer.h"
#include "engine/world/map/map_picture.h"

#include <numbers>

namespace Lorivane {
namespace {

constexpr int kCell = DistortBase::kCell;
constexpr int kMostLines = 33;

// All objects share these.
std::array<TCT1VERTEX, kMostLines * kMostLines> s_vertices;
// Six indices for each of 32 by 32 cells; the highest vertex number, 1088, fits into 16 bits.
std::array<uint16_t, (kMostLines - 1) * (kMostLines - 1) * 6> s_indices;

int linesOver(int length)
{
    // A line more than there are whole cells, and at least two, since `meshOf` divides by the
    // number of lines less one.
    return std::max(length / kCell + 1, 2);
}

int cellsUpTo(int length)
{
    return static_cast<int>(std::ceil(length / float{kCell}));
}

FPOINT shiftOf(QZDISTORTIONMESHTYPE type, float byColumn, float byRow)
{
    switch (type) {
    case QZDMT_COLUMNS_Y: return {0, byColumn};
    case QZDMT_COLUMNS_XY: return {byColumn, byColumn};
    case QZDMT_ROWS_X: return {byRow, 0};
    case QZDMT_ROWS_XY: return {byRow, byRow};
    }
    // For the remaining mesh type, rows shift sideways and columns up and down at the same time.
    return {byRow, byColumn};
}

std::span<const uint16_t> trianglesOf(int columns, int rows)
{
    auto next = s_indices.begin();
    for (int row = 0; row + 1 < rows; ++row) {
        for (int column = 0; column + 1 < columns; ++column) {
            const int above = row * columns + column, below = above + columns;
            // Two triangles share the diagonal of a cell. With 3 columns, the first cell gives 0,
            // 3, 4 and 4, 1, 0.
            for (const int corner : {above, below, below + 1, below + 1, above + 1, above})
                *next++ = static_cast<uint16_t>(corner);
        }
    }
    return {s_indices.begin(), next};
}

} // namespace

bool DistortBase::Update(float seconds)
{
    constexpr float kTurn = 2 * std::numbers::pi_v<float>;
    if (m_wave.period != 0) {
        m_wave.phase += kTurn * seconds / m_wave.period;
        // Whole turns are taken off, so the phase stays small and keeps its precision however long
        // the map runs. With a period of 4, one second adds a quarter turn.
        m_wave.phase -= kTurn * std::trunc(m_wave.phase / kTurn);
    }
    return true;
}

// Interpolates between control points, which have to be in ascending x. With (0, 0), (0.5, 1) and
// (1, 0), a fraction of 0.25 gives 0.5.
float DistortBase::amplitudeAt(float fraction) const
{
    const std::vector<FPOINT>& points = m_wave.controlPoints;
    if (points.empty())
        return 1;
    // The search leaves out the last point, so `to` can be dereferenced even when no point reaches
    // the fraction.
    const auto to = std::find_if(points.begin(), points.end() - 1, [&](FPOINT point) { return point.x >= fraction; });
    // Before the first point its own height holds, and two points with the same x would otherwise
    // divide by 0.
    if (to == points.begin() || to->x == to[-1].x)
        return to->y;
    const FPOINT from = to[-1];
    return from.y + (fraction - from.x) / (to->x - from.x) * (to->y - from.y);
}

float DistortBase::displacement(int line, int length) const
{
    if (m_wave.period == 0)
        return 0;
    const float amplitude = amplitudeAt(std::min(static_cast<float>(line) / cellsUpTo(length), 1.0f));
    // The sine is counted in cells: an amplitude of 1 shifts a line by up to one cell either way.
    return static_cast<float>(std::sin(double{line * m_wave.strength + m_wave.phase}) * amplitude * kCell);
}

DistortBase::Mesh DistortBase::meshOf(const CRECT& block, QZCOLOR tint) const
{
    // The right and bottom of the last block stand for the size of the whole picture, so that
    // block has to be the one at the bottom right.
    const CRECT& last = blocks.back().rect;
    const int columns = linesOver(block.Width()), rows = linesOver(block.Height());
    std::array<float, kMostLines> byColumn;
    for (int column = 0; column < columns; ++column)
        byColumn[column] = displacement(cellsUpTo(block.left) + column, last.right);

    const FRECT rect = toScreen(*GetEngineBase(), block + m_position);
    const float scale = GetEngineBase()->GetWorldScale();
    auto next = s_vertices.begin();
    for (int row = 0; row < rows; ++row) {
        const float byRow = displacement(cellsUpTo(block.top) + row, last.bottom);
        for (int column = 0; column < columns; ++column) {
            const FPOINT uv(static_cast<float>(column) / (columns - 1), static_cast<float>(row) / (rows - 1));
            // The grid is stretched over the rectangle through `uv`, so it reaches the edge even
            // if the side is no multiple of a cell. The shift is in map units and needs the scale
            // too.
            const FPOINT at = FPOINT(rect.left - 0.5f, rect.top - 0.5f) + uv * FPOINT(rect.Width(), rect.Height()) +
                              shiftOf(m_wave.meshType, byColumn[column], byRow) * scale;
            *next++ = {.x = at.x, .y = at.y, .color = tint, .u = uv.x, .v = uv.y};
        }
    }
    return {{s_vertices.begin(), next}, trianglesOf(columns, rows)};
}

bool DistortBase::canWave() const
{
    EngineBase& engine = *GetEngineBase();
    const SystemResourceManager* device = engine.GetSystemResourceManager();
    const CRECT& last = blocks.back().rect;
    // Sides that are no powers of two pass only if the device allows them, or if there is no
    // device manager to ask.
    const bool sizeFits = (IsPower2(last.right) && IsPower2(last.bottom)) ||
                          ((!device || device->IsTextureCapsNoPow2()) && last.right > 0 && last.bottom > 0);
    return sizeFits && engine.GetConfigManager()->IsEnableLinkedObjs() &&
           std::ranges::all_of(blocks, [](const PictureBlock& block) {
               // More than 33 lines on a side would write past the end of `byColumn` and the
               // shared arrays.
               return linesOver(std::max(block.rect.Width(), block.rect.Height())) <= kMostLines;
           });
}

bool DistortBase::isNightShaded() const
{
    constexpr int kDawn = 750'000, kDusk = 6'750'000;
    const int time = GetEngineBase()->GetGameTime();
    // Night runs over the end of the day, hence the "or". The night pictures count only if there
    // is one for each block.
    return GetEngineBase()->GetConfigManager()->IsRenderNightEffectByShader() && (time < kDawn || time > kDusk) &&
           nightBlocks.size() == blocks.size();
}

bool DistortBase::Render(Canvas*, bool mid)
{
    if (blocks.empty())
        return false;
    Renderer& renderer = *GetEngineBase()->GetRenderer();
    const QZCOLOR tint = colorInPass(color, mid);
    if (!canWave()) {
        for (const PictureBlock& block : blocks)
            renderer.DrawPicture(block.picture->handle(), toScreen(*GetEngineBase(), block.rect + m_position), tint);
        // The pictures are drawn, but without their waves, so the answer is false.
        return false;
    }

    renderer.SetAlphaBlendSrcType(QZBLEND_SRCALPHA);
    renderer.SetAlphaBlendDstType(QZBLEND_INVSRCALPHA);
    renderer.SetTextureColorBlendType(QZTOP_MODULATE);
    const auto isLoaded = [](const PictureBlock& block) { return block.picture->handle() != 0; };
    for (const PictureBlock& block : blocks) {
        if (isLoaded(block)) {
            const Mesh mesh = meshOf(block.rect, tint);
            renderer.DrawIndexVerticeBuffer(block.picture->handle(), mesh.vertices, mesh.indices);
        }
    }
    // Blocks without a handle were skipped above, which makes the answer false. Night pictures are
    // not drawn here, but at night a missing one counts as well.
    return std::ranges::all_of(blocks, isLoaded) && (!isNightShaded() || std::ranges::all_of(nightBlocks, isLoaded));
}

void Distort::setPos(const CRECT& rect)
{
    constexpr int kReach = 50;

    DistortBase::setPos(rect);
    const CPOINT corner(rect.left, rect.top);
    // The foot line's points count from the rectangle's corner. The last argument is the mean
    // height of the line: a top of 300 with points at 100 and 120 gives 410. The record depends on
    // the position, so it is made anew with each call.
    sortRecord = footLineRecord(corner + m_footLine.basePoint1, corner + m_footLine.basePoint2,
                                {rect.left - kReach, rect.top - kReach, rect.right + kReach, rect.bottom + kReach},
                                rect.top + (m_footLine.basePoint1.y + m_footLine.basePoint2.y) / 2);
}

} // namespace Lorivane
