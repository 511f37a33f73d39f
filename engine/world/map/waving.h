#pragma once

#include "engine/base/vertex.h"
#include "engine/world/map/format/object_files.h"
#include "engine/world/map/map_item.h"

#include <span>

namespace Lorivane {

/// A picture, such as a banner, drawn through a mesh that a wave runs across.
class DistortBase : public MapItem {
public:
    static constexpr int kCell = 16; ///< Pixels.

    struct Mesh {
        std::span<const TCT1VERTEX> vertices;
        std::span<const uint16_t> indices;
    };

    DistortBase(EngineBase* engine, DistortionEffectParam wave)
        : MapItem(engine, Kind::Distortion), m_wave(std::move(wave))
    {
    }

    virtual void setPos(const CRECT& rect) { m_position = {rect.left, rect.top}; }
    bool Update(float seconds);
    void animate(int milliseconds) override { Update(milliseconds / 1000.0f); }

    using MapItem::Render;
    /// False also when the picture had to be drawn flat.
    bool Render(Canvas* canvas, bool mid) override;

    /// On the screen, for a block that is small enough to wave. Good until the next mesh of any object is made.
    Mesh meshOf(const CRECT& block, QZCOLOR tint) const;

    std::vector<PictureBlock> blocks;
    std::vector<PictureBlock> nightBlocks;
    QZCOLOR color;

private:
    bool canWave() const;
    bool isNightShaded() const;
    float amplitudeAt(float fraction) const;
    /// How far the wave moves a line of the mesh, in a picture of that length.
    float displacement(int line, int length) const;

    DistortionEffectParam m_wave;
    CPOINT m_position;
};

/// A waving picture that stands on a map.
class Distort final : public DistortBase {
public:
    Distort(EngineBase* engine, DistortionEffectParam wave, const QZBase& footLine)
        : DistortBase(engine, std::move(wave)), m_footLine(footLine)
    {
    }

    void setPos(const CRECT& rect) override;

private:
    QZBase m_footLine;
};

} // namespace Lorivane
