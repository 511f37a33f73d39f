#pragma once

#include "engine/world/draw_order.h"
#include "engine/world/iworld.h"
#include "engine/world/owned_list.h"

namespace Lorivane {

class Canvas;
class Sprite;

/// The world's sprites, and the order in which each layer of them is drawn with the map's objects.
class SpriteLayers {
public:
    /// The camera is detached from a sprite that goes.
    explicit SpriteLayers(Camera& camera);
    ~SpriteLayers();

    static constexpr bool exists(QZSPRITE_LAYER layer) { return layer >= QZSL_GROUND && layer <= QZSL_BATTLE; }

    Sprite& add(QZSPRITE_LAYER layer, std::unique_ptr<Sprite> sprite);
    /// Null for one that is not here.
    Sprite* find(const ISprite* sprite) const;
    void forEach(auto visit) const
    {
        for (const Layer& layer : m_layers)
            layer.sprites.forEach(visit);
    }

    // These wait for `applyChanges`.
    void remove(const ISprite* sprite);
    void removeAll(QZSPRITE_LAYER layer, bool keepCameraSprite);
    void move(const ISprite* sprite, QZSPRITE_LAYER from, QZSPRITE_LAYER to);
    /// Does nothing while a sprite is reporting. The layers have to be sorted anew afterwards.
    void applyChanges();

    /// Orders the layer's sprites in the view, and the map's objects that stand among them.
    void sort(QZSPRITE_LAYER layer, bool byPosition);
    void render(QZSPRITE_LAYER layer, Canvas* canvas) const;
    /// The sprites once more, translucent.
    void renderShineThrough(QZSPRITE_LAYER layer) const;

private:
    struct Layer {
        OwnedList<Sprite> sprites;
        RectTopologyList sorter;
        std::vector<Sprite*> inView;
        std::vector<TopologySortBase> order;
    };

    struct Move {
        const ISprite* sprite;
        QZSPRITE_LAYER from;
        QZSPRITE_LAYER to;
    };

    std::span<MapItem* const> mapItemsAmong(QZSPRITE_LAYER layer) const;

    Camera& m_camera;
    std::array<Layer, QZSL_BATTLE + 1> m_layers;
    std::vector<Move> m_moves;
};

} // namespace Lorivane
