#pragma once

#include "gui/renderer/adapter.h"
#include "gui/renderer/zoom.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace gui {

class Qerro2DRenderer;
class Qerro2DTexture;
class RenderEffect;
class Viewport;

/// The triangles of one window. Each run of them with one texture is one draw call; a run whose picture isn't there
/// is left out.
class Qerro2DGeometryBuffer : public CEGUI::GeometryBuffer {
public:
    explicit Qerro2DGeometryBuffer(Qerro2DRenderer& renderer) : m_renderer(renderer) {}

    void draw() const override;

    void setTranslation(const CEGUI::Vector3f& translation) override { m_translation = translation; }
    void setRotation(const CEGUI::Quaternion& rotation) override { m_rotation = rotation; }
    void setPivot(const CEGUI::Vector3f& pivot) override { m_pivot = pivot; }
    /// Applies after the other transformations, and to the clipping region too.
    void setZoom(const Zoom& zoom) { m_zoom = zoom; }
    void setClippingRegion(const Rectf& region) override { m_clip = region; }
    void setClippingActive(bool active) override { m_clippingActive = active; }
    bool isClippingActive() const override { return m_clippingActive; }

    void setActiveTexture(CEGUI::Texture* texture) override;
    CEGUI::Texture* getActiveTexture() const override;
    void appendVertex(const CEGUI::Vertex& vertex) override { appendGeometry(&vertex, 1); }
    void appendGeometry(const CEGUI::Vertex* vertices, CEGUI::uint count) override;
    void reset() override;
    CEGUI::uint getVertexCount() const override { return m_vertices.size(); }
    CEGUI::uint getBatchCount() const override { return m_batches.size(); }

    /// The buffer owns what a gui::RenderEffect is `forBuffer`; the library keeps those that it made.
    void setRenderEffect(CEGUI::RenderEffect* effect) override;
    CEGUI::RenderEffect* getRenderEffect() override { return m_effect; }

private:
    struct Vertex {
        float x, y, z;
        std::array<uint8_t, 4> colour;
        float u, v;
    };

    struct Batch {
        std::shared_ptr<Qerro2DTexture> texture;
        Vector2f texelScaling; ///< that the vertices' coordinates were made with
        bool isClipped;
        size_t first;
        size_t count = 0;
    };

    /// Starts a batch unless the last one can take what comes next.
    void performBatchManagement();
    void loadMatrix() const;
    void drawBatch(Batch& batch, const Viewport& viewport, const PixelBox& scissor) const;
    void matchTexelScaling(Batch& batch) const;
    void runEffect(const PixelBox& scissor) const;

    Qerro2DRenderer& m_renderer;
    std::shared_ptr<Qerro2DTexture> m_activeTexture;
    // Drawing puts right the coordinates that were made before their picture's size was known.
    mutable std::vector<Batch> m_batches;
    mutable std::vector<Vertex> m_vertices;
    Rectf m_clip{0, 0, 0, 0};
    bool m_clippingActive = true;
    CEGUI::Vector3f m_translation{0, 0, 0};
    CEGUI::Quaternion m_rotation = CEGUI::Quaternion::IDENTITY;
    CEGUI::Vector3f m_pivot{0, 0, 0};
    Zoom m_zoom;
    CEGUI::RenderEffect* m_effect = nullptr;
    std::shared_ptr<RenderEffect> m_ownedEffect;
};

} // namespace gui
