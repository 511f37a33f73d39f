#pragma once

#include "gui/renderer/adapter.h"
#include "gui/renderer/zoom.h"
#include "platform/gl/draw_runs.h"

#include <memory>
#include <vector>

namespace gui {

class Qerro2DRenderer;
class Qerro2DTexture;
class RenderEffect;
class Viewport;

/// The triangles of one window, which the renderer draws together with those of others. Where a picture isn't there,
/// they are left out.
class Qerro2DGeometryBuffer : public CEGUI::GeometryBuffer {
public:
    explicit Qerro2DGeometryBuffer(Qerro2DRenderer& renderer) : m_renderer(renderer) {}

    void draw() const override;

    void setTranslation(const CEGUI::Vector3f& translation) override { move(m_translation, translation); }
    void setRotation(const CEGUI::Quaternion& rotation) override { move(m_rotation, rotation); }
    void setPivot(const CEGUI::Vector3f& pivot) override { move(m_pivot, pivot); }
    /// Applies after the other transformations, and to the clipping region too.
    void setZoom(const Zoom& zoom)
    {
        move(m_zoom.scale, zoom.scale);
        move(m_zoom.offset, zoom.offset);
    }
    void setClippingRegion(const Rectf& region) override { move(m_clip, region); }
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
    struct Batch {
        std::shared_ptr<Qerro2DTexture> texture;
        Vector2f texelScaling; ///< that the vertices' coordinates were made with
        bool isClipped;
        size_t first;
        size_t count = 0;
        plat::DrawBox box;
        PixelBox scissor;
    };

    template <class T>
    void move(T& place, const T& now)
    {
        if (!(place == now))
            m_placedIn = 0;
        place = now;
    }

    /// Starts a batch unless the last one can take what comes next.
    void performBatchManagement();
    /// Works out what stays the same until something moves.
    void place(const Viewport& viewport) const;
    void drawBatch(Batch& batch, const Viewport& viewport) const;
    void matchTexelScaling(Batch& batch) const;
    void runEffect() const;

    Qerro2DRenderer& m_renderer;
    std::shared_ptr<Qerro2DTexture> m_activeTexture;
    // Drawing puts right the coordinates that were made before their picture's size was known.
    mutable std::vector<Batch> m_batches;
    mutable std::vector<plat::Vertex> m_vertices;
    mutable std::vector<plat::Vertex> m_placed; ///< the same as the viewport takes them
    mutable unsigned m_placedIn = 0;            ///< the viewport's revision; 0 when something has changed
    mutable PixelBox m_scissor;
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
