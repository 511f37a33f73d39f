/*
 * Feeds pictures, boxes, fans and particles into `m_batch`, which draws them at a flush rather
 * than at the call. A frame starts with `Begin`, gathers, and is drawn by `End`; changes of blend
 * factors and the alpha clear flush earlier, to keep the order of effects. Particles can also be
 * collected in `m_particleGroups` first, and reach the batch through `BatchDrawParticles`, which
 * must therefore run before `End` if they are to appear in that frame.
 */
#include "engine/base/matrix.h"
#include "engine/render/qerro2d_renderer.h"

namespace Lorivane {

using enum PictureBatch::Style;

namespace {

// Converts by field name, so one `draw` template serves both vertex types.
constexpr auto kToGl = [](const auto& vertex) {
    return plat::Vertex{vertex.x, vertex.y, vertex.z, vertex.color, vertex.u, vertex.v};
};

} // namespace

// Whatever was added since the last flush is thrown away. The colour is ignored, so nothing is
// cleared here.
bool Qerro2dRenderer::Begin(QZCOLOR)
{
    m_batch.discard(); // no frame showed it
    return true;
}

void Qerro2dRenderer::setFactors(QZALPHABLEND_TYPE source, QZALPHABLEND_TYPE destination)
{
    // Setting the same factors again costs no flush and leaves the batch whole.
    if (source == GetAlphaBlendSrcType() && destination == GetAlphaBlendDstType())
        return;
    // Emptying the batch also makes the next picture without a blend take it from `gl_state`; with
    // runs waiting it would inherit the previous picture's.
    m_batch.flush();
    m_states.setFactors(source, destination);
}

bool Qerro2dRenderer::End()
{
    m_batch.flush();
    return true;
}

void Qerro2dRenderer::makeOpaque()
{
    // Pictures still waiting would otherwise be drawn after the clear and could change the alpha
    // again.
    m_batch.flush();
    // Lets the clear reach alpha alone, so the colours on screen survive. The mask must be opened
    // again afterwards, or later drawing would leave no colour.
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_TRUE);
    plat::gl_state().clear(0, 0, 0, 1);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

// False means an unknown handle or no rectangle. A picture whose texture is missing or lost counts
// as drawn, though nothing is added.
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
    return addToBatch(param, Immediate);
}

// All rectangles share the colours and the source. The answer is true even if the handle is
// unknown or there are no rectangles.
bool Qerro2dRenderer::DrawBatchPicture(const DrawBatchPictureParam& param)
{
    for (int i = 0; i < param.rectCount; ++i)
        addToBatch({.handle = param.handle,
                    .pRect = param.pRect + i,
                    .pColor = param.pColor,
                    .colorCount = param.colorCount,
                    .pSrcrect = param.pSrcrect},
                   Immediate);
    return true;
}

// Pictures are gathered whether this is on or off; switching off just draws what has waited so
// far.
void Qerro2dRenderer::EnableBatchDrawPicture(bool on)
{
    if (!on)
        m_batch.flush();
}

bool Qerro2dRenderer::DrawBox(const FRECT& rect, QZCOLOR color, QZFILLMODE fill, const QZMATRIX3* matrix)
{
    // Pairs of corners, one pair for each side, since a run without a texture is drawn as separate
    // lines.
    constexpr int kOutline[] = {0, 1, 1, 2, 2, 3, 3, 0};

    const auto corner = [&](float x, float y) {
        const FPOINT at = matrix ? matrix->transform({x, y}) : FPOINT(x, y);
        return plat::Vertex{.x = at.x, .y = at.y, .colour = color};
    };
    const std::array corners = {corner(rect.left, rect.top), corner(rect.right, rect.top),
                                corner(rect.right, rect.bottom), corner(rect.left, rect.bottom)};
    // The outline is added whatever `fill` says; the mode decides just the answer.
    m_batch.add(nullptr, {StateManager::blendOf(BLEND_NORMAL)}, corners, kOutline);
    return fill == QZFILL_SOLID || fill == QZFILL_WIREFRAME;
}

// Cuts the vertices into shapes of `corners` each and adds them one by one, so `indices` count
// from the start of a shape. Ten vertices with four corners make two quads, and the last two are
// left out.
template <class Vertex>
bool Qerro2dRenderer::draw(PictureHandle handle, std::span<const Vertex> vertices, const auto& indices,
                           ParticleState state, size_t corners)
{
    const CPicInfo* picture = find(handle);
    // Zero corners must be refused: the loop below would never get shorter.
    if (corners == 0 || vertices.size() < corners || !picture || !picture->texture())
        return false;
    const Shading shading = m_states.shadingOf(state);
    for (; vertices.size() >= corners; vertices = vertices.subspan(corners))
        m_batch.add(picture->texture(), shading, vertices.first(corners) | std::views::transform(kToGl), indices);
    return true;
}

bool Qerro2dRenderer::DrawIndexVerticeBuffer(PictureHandle handle, std::span<const TCT1VERTEX> vertices,
                                             std::span<const uint16_t> indices)
{
    // Just the vertices up to the highest index are needed: {0, 1, 2, 2, 3, 0} uses 4. No indices
    // give 0, which `draw` refuses.
    const size_t used = indices.empty() ? 0 : std::ranges::max(indices) + 1;
    return used <= vertices.size() && draw(handle, vertices.first(used), indices, {}, used);
}

bool Qerro2dRenderer::DrawTriangleFan(PictureHandle handle, std::span<const TCT1VERTEX> fan, ParticleState state)
{
    // Five points make three triangles. The maximum keeps the subtraction from wrapping for fans
    // of fewer than two.
    const size_t triangles = std::max<size_t>(fan.size(), 2) - 2;
    // Each triangle starts at point 0 and takes two neighbours: 0, 1, 2, then 0, 2, 3.
    const auto cornerAt = [](size_t index) { return index % 3 == 0 ? 0 : index / 3 + index % 3; };
    // A fan is added as a single shape and can't be split, so it has to fit into one run.
    return fan.size() <= plat::DrawRuns<int>::most_vertices &&
           draw(handle, fan, std::views::iota(size_t{0}, 3 * triangles) | std::views::transform(cornerAt), state,
                fan.size());
}

bool Qerro2dRenderer::DrawParticles(PictureHandle handle, std::span<const TCT1VERTEX> quads, ParticleState state)
{
    return draw(handle, quads, PictureBatch::kQuad, state, 4);
}

bool Qerro2dRenderer::DrawParticles(PictureHandle handle, std::span<const UTCT1VERTEX> quads, ParticleState state)
{
    return draw(handle, quads, PictureBatch::kQuad, state, 4);
}

bool Qerro2dRenderer::CollectParticles(PictureHandle handle, QZTEXCOLORBLEND_TYPE operation, PSL_RENDSTATE blend,
                                       std::span<const TCT1VERTEX> quads)
{
    if (!find(handle))
        return false;
    // Particles with the same picture, operation and blend end up in one group. The vertices are
    // copied, so the caller may reuse its own at once.
    std::vector<TCT1VERTEX>& group = m_particleGroups[{handle, operation, blend}];
    group.insert(group.end(), quads.begin(), quads.end());
    return true;
}

void Qerro2dRenderer::BatchDrawParticles()
{
    // A group keeps its memory for the next frame, and goes when that brings it nothing.
    std::erase_if(m_particleGroups, [](const auto& entry) { return entry.second.empty(); });
    for (auto& [key, group] : m_particleGroups) {
        const auto [handle, operation, blend] = key;
        // Groups come in the order of the container, not of collecting. If the picture was freed
        // meanwhile, `draw` refuses and the group is emptied all the same.
        DrawParticles(handle, group, {operation, blend});
        group.clear();
    }
}

} // namespace Lorivane
