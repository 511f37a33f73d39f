#include "gui/renderer/geometry_buffer.h"

#include "gui/renderer/render_effect.h"
#include "gui/renderer/render_targets.h"
#include "gui/renderer/renderer.h"
#include "gui/renderer/texture.h"
#include "gui/system/errors.h"
#include "platform/gl/matrices.h"
#include "platform/gl/shaders.h"

#include <algorithm>
#include <span>

namespace gui {
namespace {

uint8_t toByte(float channel)
{
    return static_cast<uint8_t>(std::max(0.f, std::min(channel, 1.f)) * 255); // in this order NaN becomes 0
}

plat::Matrix toMatrix(const CEGUI::Quaternion& rotation)
{
    const float w = rotation.d_w, x = rotation.d_x, y = rotation.d_y, z = rotation.d_z;
    // clang-format off
    return {1 - 2 * (y * y + z * z), 2 * (x * y + w * z),     2 * (x * z - w * y),     0,
            2 * (x * y - w * z),     1 - 2 * (x * x + z * z), 2 * (y * z + w * x),     0,
            2 * (x * z + w * y),     2 * (y * z - w * x),     1 - 2 * (x * x + y * y), 0,
            0,                       0,                       0,                       1};
    // clang-format on
}

void setBlending(CEGUI::BlendMode mode, bool intoCache)
{
    const GLenum source = mode == CEGUI::BM_RTT_PREMULTIPLIED ? GL_ONE : GL_SRC_ALPHA;
    plat::gl_state().blend(source, GL_ONE_MINUS_SRC_ALPHA);
    if (intoCache) // whose alpha has to add up to what covers the screen later
        glBlendFuncSeparate(source, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

} // namespace

void Qerro2DGeometryBuffer::setActiveTexture(CEGUI::Texture* texture)
{
    if (texture != m_activeTexture.get())
        m_activeTexture = texture ? static_cast<Qerro2DTexture*>(texture)->shared_from_this() : nullptr;
}

CEGUI::Texture* Qerro2DGeometryBuffer::getActiveTexture() const
{
    return m_activeTexture.get();
}

void Qerro2DGeometryBuffer::performBatchManagement()
{
    const Vector2f& scaling = m_activeTexture->getTexelScaling();
    if (m_batches.empty() || m_batches.back().texture != m_activeTexture ||
        m_batches.back().isClipped != m_clippingActive || m_batches.back().texelScaling != scaling)
        m_batches.push_back({m_activeTexture, scaling, m_clippingActive, m_vertices.size()});
}

void Qerro2DGeometryBuffer::appendGeometry(const CEGUI::Vertex* vertices, CEGUI::uint count)
{
    if (!m_activeTexture || count == 0)
        return;
    performBatchManagement();
    m_batches.back().count += count;

    for (const auto& [position, coordinates, colour] : std::span(vertices, count))
        m_vertices.push_back(
            {position.d_x,
             position.d_y,
             position.d_z,
             {toByte(colour.getRed()), toByte(colour.getGreen()), toByte(colour.getBlue()), toByte(colour.getAlpha())},
             coordinates.d_x,
             coordinates.d_y});
}

void Qerro2DGeometryBuffer::reset()
{
    m_batches.clear();
    m_vertices.clear();
    m_activeTexture.reset();
}

void Qerro2DGeometryBuffer::setRenderEffect(CEGUI::RenderEffect* effect)
{
    if (effect == m_effect)
        return;
    auto* ours = dynamic_cast<RenderEffect*>(effect);
    std::shared_ptr<RenderEffect> owned = ours ? ours->forBuffer() : nullptr;
    m_effect = owned ? owned.get() : effect;
    m_ownedEffect.swap(owned); // the old one ends last
}

void Qerro2DGeometryBuffer::draw() const
{
    const Viewport* viewport = m_renderer.activeViewport();
    if (!viewport || (m_batches.empty() && !m_effect))
        return;

    const PixelBox scissor = viewport->LogicToScreen(m_zoom(m_clip));
    loadMatrix();
    setBlending(d_blendMode, viewport->cache() != nullptr);
    for (int pass = m_effect ? m_effect->getPassCount() : 1; pass > 0; --pass)
        for (Batch& batch : m_batches)
            drawBatch(batch, *viewport, batch.isClipped ? scissor : viewport->pixels());
    if (m_effect) {
        runEffect(scissor);
        viewport->apply();
    }
}

void Qerro2DGeometryBuffer::loadMatrix() const
{
    // Nearly every buffer is only moved, which needs no multiplication.
    const Vector2f origin = m_zoom(Vector2f(m_translation.d_x, m_translation.d_y));
    plat::MatrixStack& matrix = plat::matrices().model_view;
    matrix.load({m_zoom.scale.d_x, 0, 0, 0, 0, m_zoom.scale.d_y, 0, 0, 0, 0, 1, 0, origin.d_x, origin.d_y,
                 m_translation.d_z, 1});
    if (m_rotation != CEGUI::Quaternion::IDENTITY) {
        matrix.translate(m_pivot.d_x, m_pivot.d_y, m_pivot.d_z);
        matrix.multiply(toMatrix(m_rotation));
        matrix.translate(-m_pivot.d_x, -m_pivot.d_y, -m_pivot.d_z);
    }
}

void Qerro2DGeometryBuffer::drawBatch(Batch& batch, const Viewport& viewport, const PixelBox& scissor) const
{
    const Vertex& first = m_vertices[batch.first];
    const plat::Texture* picture = batch.texture->use(first.x);
    if (Qerro2DTexture* cache = viewport.cache()) {
        cache->addSource(*batch.texture);
        if (batch.texture->isLoading())
            m_renderer.noteIncompleteCache();
    }
    if (!picture || scissor.isEmpty())
        return;

    matchTexelScaling(batch);
    m_renderer.setScissor(scissor);
    plat::shaders().use(picture->alpha_name() ? plat::Program::textured_split_alpha : plat::Program::textured);
    picture->bind();
    plat::gl_state().vertices({sizeof(Vertex), offsetof(Vertex, colour), offsetof(Vertex, u)}, &first);
    plat::gl_state().draw_arrays(GL_TRIANGLES, batch.count);
}

void Qerro2DGeometryBuffer::matchTexelScaling(Batch& batch) const
{
    const Vector2f& scaling = batch.texture->getTexelScaling();
    if (batch.texelScaling == scaling)
        return;
    const Vector2f correction = scaling / std::exchange(batch.texelScaling, scaling);
    for (Vertex& vertex : std::span(m_vertices).subspan(batch.first, batch.count)) {
        vertex.u *= correction.d_x;
        vertex.v *= correction.d_y;
    }
}

void Qerro2DGeometryBuffer::runEffect(const PixelBox& scissor) const
{
    const std::shared_ptr<RenderEffect> owned = m_ownedEffect; // it may have itself replaced
    if (owned)
        owned->setScissor(scissor);
    guarded([&] { m_effect->performPostRenderFunctions(); });
    m_renderer.beginRendering(); // in case it failed before it could
}

} // namespace gui
