// What the world shows of its map, and in which order it draws.

#include "engine/world/world.h"

#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/map/map.h"
#include "engine/world/map/plants.h"
#include "engine/world/turns.h"

namespace Lorivane {

// Brings the water and the camera's draw lists up to date with the view. It needs a map, and costs
// next to nothing while the camera's changed flag is unset.
void World::cull()
{
    if (!m_camera.changed())
        return;
    m_camera.setChanged(false);
    m_map->placeWater();
    const CRECT regions = m_map->regionsAround(GetViewport());
    // `std::exchange` stores the new regions and hands back the old ones to compare. A camera that
    // moves within the same regions keeps its lists.
    if (std::exchange(m_listedRegions, regions) != regions)
        m_map->fillDrawLists(regions, m_camera.drawLists);
}

void World::animateMap(int delta)
{
    // The lists must fit the current view before they are walked, since only the items in them are
    // animated.
    cull();
    if (m_daylight.dayBreaksOn(m_map->file()))
        for (const auto& item : m_map->items)
            if (item->kind == MapItem::Kind::Plant)
                static_cast<LkoTree&>(*item).RandomBrightTime();
    for (int layer = FirstObjectLayer; layer < WorldLayerCount; ++layer)
        giveTurns(m_camera.drawLists[layer], [delta](MapItem& item) { item.animate(delta); });
    m_map->animateWater(delta);
}

void World::Render(int, bool forSelection)
{
    m_drawn.elements.clear();
    draw(forSelection ? &m_drawn : nullptr);
    drawMazeOverlay();
}

void World::draw(Canvas* canvas)
{
    // Requests left from outside this drawing are dropped, even when loading ends it right below.
    m_topEffects.clear();
    if (m_loading)
        return;
    if (m_map) {
        const CameraTarget* followed = isInBattle() ? nullptr : m_camera.attached();
        const CPOINT corner(GetViewport().left, GetViewport().top);
        // The night effect is given the followed sprite's place within the view: a sprite at 500,
        // 400 with the view's corner at 300, 100 gives 200, 300. In battle, or with nothing
        // followed, it gets no place.
        m_daylight.SetNightEffect(m_map->file(),
                                  followed ? std::optional(followed->GetLocation() - corner) : std::nullopt);
    }

    if (showsMap()) {
        cull();
        for (const Backdrop& backdrop : m_map->backdrops)
            backdrop.Render(m_engine);
        drawMapLayers(0, FirstLayerAboveWater);
        m_map->renderWater();
        // Stops short of the sorted layers, because map objects that stand among the sprites are
        // drawn along with them by `m_sprites.render`.
        drawMapLayers(FirstLayerAboveWater, LowerSortedLayer);
    }
    if (!isInBattle())
        m_immovables.forEach([&](ImmovableObj& object) { object.Render(canvas); });
    // Without a map there is a scene only in battle, where the picture can stand in for it.
    if (m_map || isInBattle())
        drawScene(canvas);
    if (m_map) // A sprite's report may have led to its unloading.
        m_daylight.renderShades(m_map->file());
    m_engine.GetRenderer()->FlushDrawPicture();
}

void World::drawMapLayers(int first, int end)
{
    for (int layer = first; layer < end; ++layer)
        giveTurns(m_camera.drawLists[layer], [](MapItem& item) { item.Render(nullptr); });
}

void World::drawScene(Canvas* canvas)
{
    if (isInBattle()) {
        // The layers that otherwise cover the sprites are drawn first here, so that they lie
        // beneath the battle picture and the fighters.
        if (showsMap())
            drawMapLayers(FirstLayerAboveSprites, WorldLayerCount);
        const FRECT screen = toScreen(m_engine, GetViewport());
        m_warGrounds.render({screen.right, screen.bottom}, m_camera.shakeOffset());
        m_effects.render(QZEL_BATTLE_LOW);
        m_sprites.render(QZSL_BATTLE, canvas);
        m_effects.render(QZEL_BATTLE_MID);
        m_effects.render(QZEL_BATTLE_HEIGHT);
    } else {
        // Later calls cover earlier ones, so effects and sprites alternate from the ground
        // upwards, and the map's upper layers hide both sprite layers.
        m_effects.render(QZEL_GROUND);
        m_sprites.render(QZSL_GROUND, canvas);
        m_effects.render(QZEL_UPPER);
        m_sprites.render(QZSL_UPPER, canvas);
        drawMapLayers(FirstLayerAboveSprites, WorldLayerCount);
        m_effects.render(QZEL_TOP);
    }
    // `giveTurns` reads the size anew at each step, so an effect that is added by another one's
    // rendering is still drawn in this pass.
    giveTurns(m_topEffects, [](Effect& effect) { effect.Render(nullptr); });
    m_topEffects.clear();
}

void World::RenderSortedLayer(QZSPRITE_LAYER layer, bool forSelection)
{
    constexpr QZSPRITE_TRANSLUCENT_TYPE kOpaque = 0;

    // The layer is used as an index into an array, so one outside the range has to be turned away.
    if (!SpriteLayers::exists(layer))
        return;
    // `m_drawn` is not emptied here, so the layer adds to what has been collected before.
    m_sprites.render(layer, forSelection ? &m_drawn : nullptr);
    if (m_engine.GetConfigManager()->GetSpriteTranslucentType() != kOpaque)
        m_sprites.renderShineThrough(layer);
    m_engine.GetRenderer()->FlushDrawPicture();
}

void World::drawMazeOverlay()
{
    constexpr QZCOLOR kGridColor = 0x3F00FFFF;

    const ConfigManager& settings = *m_engine.GetConfigManager();
    if (!m_map || m_loading || (!settings.IsShowMazeGrid() && settings.GetMazeMask() == 0))
        return;
    Renderer& renderer = *m_engine.GetRenderer();
    const Maze& maze = m_map->maze();
    const FPOINT cell(Maze::kCellSide * WorldLogicCoord::N, Maze::kCellSide);
    const FRECT view = GetViewport();
    // Gives the first colour whose mask bits are all set in the cell, or the end of the list if
    // there is none.
    const auto colorOf = [&](uint8_t bits) {
        return std::ranges::find_if(m_mazeColors,
                                    [&](const QZMazeColor& color) { return (bits & color.mask) == color.mask; });
    };

    // Truncation starts the loop at the row that the view's edge cuts through: a top of 250 with
    // cells 100 high gives row 2. A view that begins above the map starts at row 0.
    for (int y = std::max(view.top / cell.y, 0.0f); y < maze.rows && y * cell.y < view.bottom; ++y) {
        for (int x = std::max(view.left / cell.x, 0.0f); x < maze.columns && x * cell.x < view.right; ++x) {
            const FRECT rect = toScreen(m_engine, FRECT(0, 0, cell.x, cell.y) + cell * CPOINT(x, y));
            if (settings.IsShowMazeGrid()) {
                // Two sides for each cell are enough, as the neighbours to the right and below
                // draw the others.
                renderer.DrawLine({rect.left, rect.top, rect.right, rect.top}, kGridColor);
                renderer.DrawLine({rect.left, rect.top, rect.left, rect.bottom}, kGridColor);
            }
            // The setting only switches the boxes on or off; which cells get one depends on
            // `m_mazeColors`.
            if (const auto found = colorOf(maze.at(x, y)); settings.GetMazeMask() != 0 && found != m_mazeColors.end())
                renderer.DrawBox(rect, found->color, QZFILL_SOLID);
        }
    }
}

} // namespace Lorivane
