/*
 * Turns logical areas into GL viewports and projections, for the screen and for cached window
 * pictures. A cache that is activated merely gathers render queues. When the screen is activated,
 * the noted caches fit their surfaces and draw those queues first, since each leaves the active
 * viewport null. apply stores the view and projection that uncutBy reads, so it has to run before;
 * setActiveViewport sees to that.
 */
#include "gui/renderer/render_targets.h"

#include "gui/renderer/geometry_runs.h"
#include "gui/renderer/renderer.h"
#include "gui/renderer/texture.h"
#include "gui/system/errors.h"
#include "platform/gl/matrices.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace gui {
namespace {

constexpr float kFieldOfView = 30;
constexpr float kTanOfHalfTheView = 0.26794919f;
constexpr float kFirstCacheSide = 128;

// The clamp keeps the conversion to int, and sums of two such results, from overflowing.
int rounded(float value)
{
    constexpr float kFarOutside = 1 << 24;
    return static_cast<int>(std::lround(std::clamp(value, -kFarOutside, kFarOutside)));
}

/// A perspective, so that windows can be turned about any axis; at z = 0 it shows the area exactly.
plat::Matrix projectionOf(const Sizef& size)
{
    const float width = std::max(size.d_width, 1.f);
    const float height = std::max(size.d_height, 1.f);
    // At this distance a view of 30 degrees spans exactly the height: for 600 it is 300 / 0.26795,
    // about 1120, with the near plane at 560 and the far one at 2239.
    const float distance = height / 2 / kTanOfHalfTheView;
    plat::MatrixStack projection;
    projection.perspective(kFieldOfView, width / height, distance / 2, distance * 2);
    projection.look_at({width / 2, height / 2, -distance}, {width / 2, height / 2, 1}, {0, -1, 0});
    return projection.top();
}

} // namespace

void Viewport::apply() const
{
    static unsigned revisions = 0;

    const View now = {pixels(), m_area.getSize(), displayScale(m_renderer.adapter())};
    // Pixels and scale don't enter the projection, but a change of them must still give a new
    // revision, which tells that geometry placed before is stale.
    if (m_view != now) {
        m_projection = projectionOf(now.size);
        m_revision = ++revisions;
        m_view = now;
    }
    glViewport(now.pixels.x, now.pixels.y, now.pixels.width, now.pixels.height);
    // Geometry comes with x and y as this projection makes them.
    const plat::Matrix& p = m_projection;
    // x and y pass through unchanged, while depth and w are still made from z here, for the
    // perspective division.
    plat::matrices().projection.load({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, p[10], p[11], 0, 0, p[14], p[15]});
    plat::matrices().model_view.identity();
}

PixelBox Viewport::LogicToScreen(const Rectf& logical) const
{
    const PixelBox view = pixels();
    const float scale = displayScale(m_renderer.adapter());
    const int left = rounded(logical.left() * scale);
    const int top = rounded(logical.top() * scale);
    const int right = std::min(left + rounded(logical.getWidth() * scale), view.width);
    const int bottom = std::min(top + rounded(logical.getHeight() * scale), view.height);
    // GL counts y from the bottom: in a view 800 high, a box from 40 to 120 starts 680 above
    // view.y. A box that begins at -10 and ends at 40 keeps 40 pixels, and one wholly outside gets
    // size 0, not a negative one.
    return {view.x + std::max(left, 0), view.y + view.height - bottom, std::max(right - std::max(left, 0), 0),
            std::max(bottom - std::max(top, 0), 0)};
}

plat::DrawBox Viewport::uncutBy(const PixelBox& scissor) const
{
    constexpr float kLessThanHalfAPixel = 0.4f; // whose centre then isn't reached

    const auto& [pixels, size, scale] = m_view;
    const float edge = m_projection[15]; // of the viewport, at z = 0
    // Maps a pixel to -1..1 and multiplies by w, as the division by w is still to come: pixel 200
    // of 800 gives -0.5 times edge.
    const auto along = [&](float pixel, int length) { return (pixel / length * 2 - 1) * edge; };
    const float left = scissor.x - pixels.x - kLessThanHalfAPixel;
    const float bottom = scissor.y - pixels.y - kLessThanHalfAPixel;
    return {along(left, pixels.width), along(bottom, pixels.height),
            along(left + scissor.width + 2 * kLessThanHalfAPixel, pixels.width),
            along(bottom + scissor.height + 2 * kLessThanHalfAPixel, pixels.height)};
}

PixelBox Qerro2DViewportTarget::pixels() const
{
    const IAdapter& adapter = m_renderer.adapter();
    return {adapter.GetDisplayOffsetX(), adapter.GetDisplayOffsetY(), adapter.GetDisplayWidth(),
            adapter.GetDisplayHeight()};
}

void Qerro2DViewportTarget::activate()
{
    m_renderer.drawCaches();
    m_renderer.setActiveViewport(this);
}

void Qerro2DViewportTarget::deactivate()
{
    m_renderer.setActiveViewport(nullptr);
}

Qerro2DTextureTarget::Qerro2DTextureTarget(Qerro2DRenderer& renderer)
    : Qerro2DRenderTarget(renderer), m_texture(std::make_shared<Qerro2DTexture>(renderer, ""))
{
    declareRenderSize({kFirstCacheSide, kFirstCacheSide});
}

Qerro2DTextureTarget::~Qerro2DTextureTarget()
{
    m_texture->retire();
}

CEGUI::Texture& Qerro2DTextureTarget::getTexture() const
{
    fitSurface();
    return *m_texture;
}

void Qerro2DTextureTarget::declareRenderSize(const Sizef& size)
{
    setArea({m_area.getPosition(), size});
    clear();
}

void Qerro2DTextureTarget::fitSurface() const
{
    const Sizef size = m_area.getSize();
    const float scale = displayScale(m_renderer.adapter());
    const int width = std::max(rounded(size.d_width * scale), 1);
    const int height = std::max(rounded(size.d_height * scale), 1);
    // A size of 300 by 90 at scale 1.5 needs 450 by 135 pixels, hence a side of 512 and a box
    // starting at y = 377. The surface is remade only when the side changes.
    const int side = static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::max(width, height))));
    if (!m_surface || m_surface->texture()->width() != side)
        m_surface = plat::RenderTexture::create(side, side);

    // The library looks for an inverted picture at the upper end of the texture.
    m_pixels = m_surface ? PixelBox{0, side - height, width, height} : PixelBox{};
    m_texture->setQerro2DTexture(m_surface ? m_surface->texture() : nullptr,
                                 {width / std::max(size.d_width, 1.f), height / std::max(size.d_height, 1.f)});
}

void Qerro2DTextureTarget::activate()
{
    m_queues.clear();
    m_renderer.drawLater(*this);
}

void Qerro2DTextureTarget::letEngineDraw() const
{
    if (!m_surface)
        return;
    const IAdapter& adapter = m_renderer.adapter();
    const float scale = displayScale(adapter);
    // With the picture's upper edge at 512, the area 150 pixels down and a display 1200 high, the
    // viewport starts at -538, so that screen row 150 lands on 512.
    const int top = m_pixels.y + m_pixels.height + rounded(m_area.top() * scale);
    glViewport(-rounded(m_area.left() * scale), top - adapter.GetDisplayHeight(), adapter.GetDisplayWidth(),
               adapter.GetDisplayHeight());
    m_renderer.noteIncompleteCache(); // it may draw something else in the next frame
}

void Qerro2DTextureTarget::drawCache()
{
    m_renderer.geometry().flush();
    const bool isWhole = survive([this] {
        fitSurface();
        if (m_surface)
            m_surface->begin(false);
        if (m_surface && std::exchange(m_needsClearing, false)) {
            plat::gl_state().clear(0, 0, 0, 0);
            m_texture->clearSources();
        }
        m_renderer.setActiveViewport(this);
        // Taken out first, as drawing may run scripts that activate this target and change
        // m_queues.
        for (const CEGUI::RenderQueue& queue : std::exchange(m_queues, {}))
            queue.draw();
    });
    // Flushes the last triangles, so it must come before the surface ends, also after a failure.
    m_renderer.setActiveViewport(nullptr);
    if (m_surface)
        m_surface->end();
    if (!isWhole)
        m_renderer.noteIncompleteCache();
}

} // namespace gui
