#pragma once

#include "engine/base/renderable.h"
#include "engine/render/render_types.h"
#include "engine/world/draw_order.h"
#include "engine/world/map/streamed.h"

#include <array>
#include <memory>

namespace Lorivane {

class Effect;
class MapPicture;

/// A picture file's part of a larger picture.
struct PictureBlock {
    MapPicture* picture = nullptr;
    CRECT rect;
};

/// Where the world's camera shows a rectangle of the map.
FRECT toScreen(const EngineBase& engine, const FRECT& onMap);

/// Something of a map that is drawn in one of its layers.
class MapItem : public Renderable {
public:
    /// Within a layer that is not sorted, in this order.
    enum class Kind { Picture, Plant, Distortion, Effect };

    MapItem(EngineBase* engine, Kind kind) : Renderable(engine), kind(kind) {}

    /// Once a frame while it is near the view.
    virtual void animate(int /*milliseconds*/) {}

    /// The `mid` pass lets what lies behind shine through. False when something was left out.
    virtual bool Render(Canvas* canvas, bool mid) = 0;
    bool Render(Canvas* canvas) override { return Render(canvas, false); }
    void RenderMid(Canvas* canvas) override { Render(canvas, true); }

    const Kind kind;
    int layer = 0;
    /// Tiles don't overlap, so those of one picture share a number and are drawn together.
    uint32_t drawOrder = GetGUID();
    SortBaseRectType sortRecord;

protected:
    QZCOLOR colorInPass(QZCOLOR color, bool mid) const;
};

/// A tile, or one block of an object's picture.
class PicEle final : public MapItem {
public:
    /// Anticlockwise from the top left.
    using Corners = std::array<QZCOLOR, 4>;

    PicEle(EngineBase* engine, const MapPicture& picture, const FRECT& rect, const Corners& colors)
        : MapItem(engine, Kind::Picture), m_picture(picture), m_rect(rect), m_colors(colors)
    {
    }

    bool Render(Canvas* canvas, bool mid) override;

private:
    const MapPicture& m_picture;
    FRECT m_rect;
    Corners m_colors;
};

/// An effect that belongs to the map, and plays while it is near the view.
class MapEffect final : public MapItem, public Streamed {
public:
    explicit MapEffect(std::unique_ptr<Effect> effect);
    ~MapEffect() override;

    const Effect& effect() const { return *m_effect; }
    void animate(int milliseconds) override;
    bool Render(Canvas* canvas, bool mid) override;

private:
    void load(bool async) override;
    void unload() override;

    std::unique_ptr<Effect> m_effect;
};

} // namespace Lorivane
