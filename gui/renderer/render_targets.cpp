#include "gui/renderer/render_targets.h"

#include "gui/renderer/renderer.h"
#include "gui/renderer/texture.h"
#include "platform/gl/matrices.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace gui {
namespace {

constexpr float kFieldOfView = 30;
constexpr float kTanOfHalfTheView = 0.26794919f;
constexpr float kFirstCacheSide = 128;

int rounded(float value)
{
    constexpr float kFarOutside = 1 << 24;
    return static_cast<int>(std::lround(std::clamp(value, -kFarOutside, kFarOutside)));
}

} // namespace

void Viewport::apply() const
{
    const PixelBox box = pixels();
    glViewport(box.x, box.y, box.width, box.height);

    // A perspective, so that windows can be turned about any axis; at z = 0 it shows the area exactly.
    const float width = std::max(m_area.getWidth(), 1.f);
    const float height = std::max(m_area.getHeight(), 1.f);
    const float distance = height / 2 / kTanOfHalfTheView;
    plat::MatrixStack& projection = plat::matrices().projection;
    projection.identity();
    projection.perspective(kFieldOfView, width / height, distance / 2, distance * 2);
    projection.look_at({width / 2, height / 2, -distance}, {width / 2, height / 2, 1}, {0, -1, 0});
}

PixelBox Viewport::LogicToScreen(const Rectf& logical) const
{
    const PixelBox view = pixels();
    const float scale = displayScale(m_renderer.adapter());
    const int left = rounded(logical.left() * scale);
    const int top = rounded(logical.top() * scale);
    const int right = std::min(left + rounded(logical.getWidth() * scale), view.width);
    const int bottom = std::min(top + rounded(logical.getHeight() * scale), view.height);
    return {view.x + std::max(left, 0), view.y + view.height - bottom, std::max(right - std::max(left, 0), 0),
            std::max(bottom - std::max(top, 0), 0)};
}

PixelBox Qerro2DViewportTarget::pixels() const
{
    const IAdapter& adapter = m_renderer.adapter();
    return {adapter.GetDisplayOffsetX(), adapter.GetDisplayOffsetY(), adapter.GetDisplayWidth(),
            adapter.GetDisplayHeight()};
}

void Qerro2DViewportTarget::activate()
{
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
    fitSurface();
    if (m_surface)
        m_surface->begin(false);
    if (m_surface && std::exchange(m_needsClearing, false)) {
        plat::gl_state().clear(0, 0, 0, 0);
        m_texture->clearSources();
    }
    m_renderer.setActiveViewport(this);
}

void Qerro2DTextureTarget::deactivate()
{
    m_renderer.setActiveViewport(nullptr);
    plat::gl_state().forget(); // drawing into a cache blends in a way that it doesn't know
    if (m_surface)
        m_surface->end();
}

} // namespace gui
