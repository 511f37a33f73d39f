/*
 * Keeps the sprites by layer and draws them among the map items. For a frame, `sort` collects what
 * is in view and its order, `render` draws from that, and `renderShineThrough` goes over the same
 * sprites again. Removals and moves between layers are just noted; `applyChanges` carries them out
 * when no layer is being walked.
 */
#include "engine/world/sprite_layers.h"

#include "engine/world/map/map_item.h"
#include "engine/world/sprite/sprite.h"
#include "engine/world/turns.h"

namespace Lorivane {
namespace {

// At (300, 200) with feet from (-20, 0) to (20, 10) the rectangle spans x 260 to 340 and y -300 to
// 300, and the last value is 200 + 5 = 205.
SortBaseRectType sortRecordOf(const Sprite& sprite)
{
    constexpr int kReachUp = 500, kReachDown = 100;

    const auto [left, right] = sprite.footLine();
    const CPOINT at = sprite.GetLocation();
    return footLineRecord(at + left, at + right, CRECT(2 * left.x, -kReachUp, 2 * right.x, kReachDown) + at,
                          at.y + (left.y + right.y) / 2);
}

} // namespace

SpriteLayers::SpriteLayers(Camera& camera) : m_camera(camera) {}

SpriteLayers::~SpriteLayers()
{
    for (Layer& layer : m_layers)
        layer.sprites.markAll();
    // Goes through the usual sweep so that the camera lets go of a sprite that is destroyed here.
    applyChanges();
}

Sprite& SpriteLayers::add(QZSPRITE_LAYER layer, std::unique_ptr<Sprite> sprite)
{
    return m_layers[layer].sprites.add(std::move(sprite));
}

Sprite* SpriteLayers::find(const ISprite* sprite) const
{
    for (const Layer& layer : m_layers)
        if (Sprite* found = layer.sprites.find(sprite))
            return found;
    return nullptr;
}

void SpriteLayers::remove(const ISprite* sprite)
{
    for (Layer& layer : m_layers)
        layer.sprites.mark(sprite);
}

void SpriteLayers::removeAll(QZSPRITE_LAYER layer, bool keepCameraSprite)
{
    if (!exists(layer))
        return;
    m_layers[layer].sprites.markAll();
    // Takes the mark back from the sprite that the camera follows.
    if (keepCameraSprite)
        m_layers[layer].sprites.mark(m_camera.attached(), false);
}

void SpriteLayers::move(const ISprite* sprite, QZSPRITE_LAYER from, QZSPRITE_LAYER to)
{
    if (from != to && exists(from) && exists(to) && find(sprite))
        m_moves.push_back({sprite, from, to});
}

void SpriteLayers::applyChanges()
{
    // These lists hold bare pointers to sprites, so they are emptied even if the rest has to wait;
    // nothing is drawn from them until the next `sort`.
    for (Layer& layer : m_layers) {
        layer.inView.clear();
        layer.order.clear();
    }
    // Marks and moves stay noted for a later call.
    if (std::ranges::any_of(m_layers, [](const Layer& layer) { return layer.sprites.isWalked(); }))
        return;

    // Before the sweep, as the moves hold bare pointers too.
    for (const auto& [sprite, from, to] : m_moves)
        m_layers[from].sprites.moveTo(m_layers[to].sprites, sprite);
    m_moves.clear();
    for (Layer& layer : m_layers) {
        layer.sprites.sweep([&](const Sprite& leaving) {
            if (m_camera.attached() == &leaving)
                m_camera.Attach(nullptr);
        });
    }
}

std::span<MapItem* const> SpriteLayers::mapItemsAmong(QZSPRITE_LAYER layer) const
{
    // Layers above the upper one have no map items.
    if (layer > QZSL_UPPER)
        return {};
    return m_camera.drawLists[layer == QZSL_GROUND ? LowerSortedLayer : UpperSortedLayer];
}

void SpriteLayers::sort(QZSPRITE_LAYER which, bool byPosition)
{
    Layer& layer = m_layers[which];
    const CRECT& view = m_camera.GetViewport();
    layer.inView.clear();
    layer.order.clear();
    layer.sprites.forEach([&](Sprite& sprite) {
        if (sprite.TestViewport(view)) {
            layer.inView.push_back(&sprite);
            layer.order.push_back({sprite.GetGUID(), &sprite, sortRecordOf(sprite)});
        }
    });
    // Effects stay out of the order: `render` draws them after everything sorted.
    for (MapItem* item : mapItemsAmong(which))
        if (item->kind != MapItem::Kind::Effect)
            layer.order.push_back({item->GetGUID(), item, item->sortRecord});
    layer.sorter.Dump(layer.order, byPosition);
}

// The lists are walked by index: a sprite that is drawn off the map tells the game, which may change maps.
void SpriteLayers::render(QZSPRITE_LAYER which, Canvas* canvas) const
{
    const Layer& layer = m_layers[which];
    giveTurns(layer.inView, [](Sprite& sprite) { sprite.RenderBeforeMid(); });
    layer.sprites.whileWalking([&] {
        for (size_t index = 0; index < layer.order.size(); ++index) {
            auto& drawn = *layer.order[index].payload;
            base::survive([&] { drawn.Render(canvas); }, typeid(drawn));
        }
    });
    giveTurns(mapItemsAmong(which), [canvas](MapItem& item) {
        if (item.kind == MapItem::Kind::Effect)
            item.Render(canvas);
    });
}

void SpriteLayers::renderShineThrough(QZSPRITE_LAYER layer) const
{
    giveTurns(m_layers[layer].inView, [](Sprite& sprite) { sprite.RenderSpriteOnly(); });
}

} // namespace Lorivane
