#pragma once

#include "gui/library.h"
#include "gui/renderer/adapter.h"
#include "platform/gl/draw_runs.h"
#include "platform/gl/matrices.h"
#include "platform/gl/render_texture.h"

#include <memory>
#include <vector>

namespace gui {

class Qerro2DRenderer;
class Qerro2DTexture;

/// Where geometry is drawn: an area of logical coordinates, shown in a viewport.
class Viewport {
public:
    virtual ~Viewport() = default;

    /// Sets the GL viewport and the matrices.
    void apply() const;
    /// Geometry comes with x and y as this makes them.
    const plat::Matrix& projection() const { return m_projection; }
    /// Changes with whatever geometry is placed by, and differs from every other viewport's.
    unsigned revision() const { return m_revision; }
    /// The pixels of a logical rectangle that lie in the viewport. Its size is rounded on its own, so that it is the
    /// same wherever the rectangle lies.
    PixelBox LogicToScreen(const Rectf& logical) const;
    /// What lies in it, as geometry comes, has no pixel outside that scissor box.
    plat::DrawBox uncutBy(const PixelBox& scissor) const;

    virtual PixelBox pixels() const = 0;
    /// Sets the GL viewport for what the engine draws in between, in the whole screen's coordinates.
    virtual void letEngineDraw() const {}
    /// The texture that is drawn into; null for the screen.
    virtual Qerro2DTexture* cache() const { return nullptr; }

protected:
    explicit Viewport(Qerro2DRenderer& renderer) : m_renderer(renderer) {}

    Qerro2DRenderer& m_renderer;
    Rectf m_area{0, 0, 0, 0};

private:
    struct View {
        PixelBox pixels;
        Sizef size{0, 0};
        float scale = 0;

        bool operator==(const View&) const = default;
    };

    mutable View m_view; ///< that the projection was made for
    mutable plat::Matrix m_projection{};
    mutable unsigned m_revision = 0;
};

template <class Interface>
class Qerro2DRenderTarget : public Interface, public Viewport {
public:
    void draw(const CEGUI::GeometryBuffer& buffer) override { buffer.draw(); }
    void draw(const CEGUI::RenderQueue& queue) override { queue.draw(); }
    const Rectf& getArea() const override { return m_area; }
    bool isImageryCache() const override { return cache() != nullptr; }

    void setArea(const Rectf& area) override
    {
        if (std::exchange(m_area, area) == area)
            return;
        CEGUI::RenderTargetEventArgs args(this);
        this->fireEvent(Interface::EventAreaChanged, args, Interface::EventNamespace);
    }

    /// Touches don't follow a rotation.
    void unprojectPoint(const CEGUI::GeometryBuffer&, const Vector2f& point, Vector2f& result) const override
    {
        result = point;
    }

protected:
    using Viewport::Viewport;
};

class Qerro2DViewportTarget : public Qerro2DRenderTarget<CEGUI::RenderTarget> {
public:
    explicit Qerro2DViewportTarget(Qerro2DRenderer& renderer) : Qerro2DRenderTarget(renderer) {}

    PixelBox pixels() const override;
    void activate() override;
    void deactivate() override;
};

/// Caches the picture of a window, at the screen's resolution, in a square whose side is a power of two.
///
/// The library asks for it while it walks through the windows. What is drawn then may run scripts, which change the
/// windows, so this only notes it and draws it later, before the screen.
class Qerro2DTextureTarget : public Qerro2DRenderTarget<CEGUI::TextureTarget> {
public:
    explicit Qerro2DTextureTarget(Qerro2DRenderer& renderer);
    ~Qerro2DTextureTarget() override;

    /// Draws what was noted since it was activated.
    void drawCache();

    PixelBox pixels() const override { return m_pixels; }
    void letEngineDraw() const override;
    Qerro2DTexture* cache() const override { return m_texture.get(); }
    void activate() override;
    using Qerro2DRenderTarget::draw;
    void draw(const CEGUI::RenderQueue& queue) override { m_queues.push_back(queue); }
    void deactivate() override {}
    void clear() override { m_needsClearing = true; }
    CEGUI::Texture& getTexture() const override;
    void declareRenderSize(const Sizef& size) override;
    bool isRenderingInverted() const override { return true; }

private:
    /// Only when it is drawn: a window changes its size several times while its layout is read.
    void fitSurface() const;

    std::shared_ptr<Qerro2DTexture> m_texture;
    mutable std::unique_ptr<plat::RenderTexture> m_surface; ///< null also when the driver can't make it
    mutable PixelBox m_pixels;
    bool m_needsClearing = true;
    std::vector<CEGUI::RenderQueue> m_queues;
};

} // namespace gui
