#include "engine/base/matrix.h"
#include "engine/render/qerro2d_renderer.h"

namespace Lorivane {

using enum PictureBatch::Style;

bool Qerro2dRenderer::End()
{
    m_batch.flush();
    return true;
}

void Qerro2dRenderer::makeOpaque()
{
    m_batch.flush();
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_TRUE);
    plat::gl_state().clear(0, 0, 0, 1);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

bool Qerro2dRenderer::addToBatch(const DrawPictureParam& param, PictureBatch::Style style)
{
    const CPicInfo* picture = find(param.handle);
    if (!picture || !param.pRect)
        return false;
    if (const plat::Texture* texture = picture->texture())
        m_batch.add(*texture, param, style);
    return true;
}

bool Qerro2dRenderer::LazyDrawPicture(const DrawPictureParam& param)
{
    return addToBatch(param, Lazy);
}

bool Qerro2dRenderer::DrawPicture(const DrawPictureParam& param)
{
    if (!addToBatch(param, Immediate))
        return false;
    m_batch.flush();
    return true;
}

bool Qerro2dRenderer::DrawBatchPicture(const DrawBatchPictureParam& param)
{
    for (int i = 0; i < param.rectCount; ++i)
        addToBatch({.handle = param.handle,
                    .pRect = param.pRect + i,
                    .pColor = param.pColor,
                    .colorCount = param.colorCount,
                    .pSrcrect = param.pSrcrect},
                   Immediate);
    m_batch.flush();
    return true;
}

void Qerro2dRenderer::EnableBatchDrawPicture(bool on)
{
    if (!on)
        m_batch.flush();
}

bool Qerro2dRenderer::DrawBox(const FRECT& rect, QZCOLOR color, QZFILLMODE fill, const QZMATRIX3* matrix)
{
    const auto corner = [&](float x, float y) {
        const FPOINT at = matrix ? matrix->transform({x, y}) : FPOINT(x, y);
        return TCVERTEX{.x = at.x, .y = at.y, .color = color};
    };
    const TCVERTEX outline[] = {corner(rect.left, rect.top), corner(rect.right, rect.top),
                                corner(rect.right, rect.bottom), corner(rect.left, rect.bottom),
                                corner(rect.left, rect.top)};
    m_batch.flush();
    StateManager::prepareOutline();
    plat::gl_state().vertices({sizeof(TCVERTEX), offsetof(TCVERTEX, color)}, outline);
    plat::gl_state().draw_arrays(GL_LINE_STRIP, std::size(outline));
    return fill == QZFILL_SOLID || fill == QZFILL_WIREFRAME;
}

bool Qerro2dRenderer::prepareVertices(PictureHandle handle, ParticleState state)
{
    const CPicInfo* picture = find(handle);
    if (!picture || !picture->texture())
        return false;
    m_batch.flush();
    m_states.prepareVertices(*picture->texture(), state);
    return true;
}

bool Qerro2dRenderer::DrawIndexVerticeBuffer(PictureHandle handle, std::span<const TCT1VERTEX> vertices,
                                             std::span<const uint16_t> indices)
{
    if (indices.empty() || std::ranges::max(indices) >= vertices.size() || !prepareVertices(handle, {}))
        return false;
    plat::gl_state().vertices(kLayoutOf<TCT1VERTEX>, vertices.data());
    plat::gl_state().draw_triangles(indices.data(), indices.size(), vertices.size());
    return true;
}

bool Qerro2dRenderer::DrawTriangleFan(PictureHandle handle, std::span<const TCT1VERTEX> fan, ParticleState state)
{
    if (fan.empty() || !prepareVertices(handle, state))
        return false;
    plat::gl_state().vertices(kLayoutOf<TCT1VERTEX>, fan.data());
    plat::gl_state().draw_arrays(GL_TRIANGLE_FAN, fan.size());
    return true;
}

template <class Vertex>
bool Qerro2dRenderer::drawQuads(PictureHandle handle, std::span<const Vertex> quads, ParticleState state)
{
    if (quads.empty() || !prepareVertices(handle, state))
        return false;
    m_quads.draw(quads);
    return true;
}

bool Qerro2dRenderer::DrawParticles(PictureHandle handle, std::span<const TCT1VERTEX> quads, ParticleState state)
{
    return drawQuads(handle, quads, state);
}

bool Qerro2dRenderer::DrawParticles(PictureHandle handle, std::span<const UTCT1VERTEX> quads, ParticleState state)
{
    return drawQuads(handle, quads, state);
}

bool Qerro2dRenderer::CollectParticles(PictureHandle handle, QZTEXCOLORBLEND_TYPE operation, PSL_RENDSTATE blend,
                                       std::span<const TCT1VERTEX> quads)
{
    if (!find(handle))
        return false;
    auto& [key, group] = *m_particleGroups.try_emplace({handle, operation, blend}).first;
    if (group.size() + quads.size() >= 4 * QuadDrawer::kMostQuads)
        DrawCurParticles(key, group);
    group.insert(group.end(), quads.begin(), quads.end());
    return true;
}

void Qerro2dRenderer::BatchDrawParticles()
{
    // A group keeps its memory for the next frame, and goes when that brings it nothing.
    std::erase_if(m_particleGroups, [](const auto& entry) { return entry.second.empty(); });
    for (auto& [key, group] : m_particleGroups)
        DrawCurParticles(key, group);
}

void Qerro2dRenderer::DrawCurParticles(const ParticleGroup& key, std::vector<TCT1VERTEX>& quads)
{
    const auto [handle, operation, blend] = key;
    DrawParticles(handle, quads, {operation, blend});
    quads.clear();
}

} // namespace Lorivane
