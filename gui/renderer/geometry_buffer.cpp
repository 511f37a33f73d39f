/*
 * Collects a window's triangles and hands them to the renderer in the form that the viewport
 * takes. Appending sorts vertices into batches by texture, texel scaling and clipping. `draw` has
 * `place` transform them all on the CPU, but only if the viewport's revision differs from
 * `m_placedIn`, which anything that moves or adds vertices sets to 0. Each batch is then copied
 * into the renderer's shared geometry, and an effect, if there is one, runs last. The vertices as
 * they were appended stay untouched by placing, so they can be placed again.
 */
#include "gui/renderer/geometry_buffer.h"

#include "gui/renderer/geometry_runs.h"
#include "gui/renderer/render_effect.h"
#include "gui/renderer/render_targets.h"
#include "gui/renderer/renderer.h"
#include "gui/renderer/texture.h"
#include "gui/system/errors.h"
#include "platform/gl/matrices.h"

#include <algorithm>
#include <ranges>

namespace gui {
namespace {

uint32_t toByte(float channel)
{
    return static_cast<uint32_t>(std::max(0.f, std::min(channel, 1.f)) * 255); // in this order NaN becomes 0
}

// Red lies in the lowest byte and alpha in the highest: opaque red is 0xFF0000FF.
uint32_t toNumber(const CEGUI::Colour& colour)
{
    return toByte(colour.getRed()) | toByte(colour.getGreen()) << 8 | toByte(colour.getBlue()) << 16 |
           toByte(colour.getAlpha()) << 24;
}

// Written column by column, so each row of the text is a column of the matrix. It is a pure
// rotation only for a quaternion of length 1.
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

plat::Matrix toMatrix(const CEGUI::Vector3f& shift)
{
    return {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, shift.d_x, shift.d_y, shift.d_z, 1};
}

} // namespace

void Qerro2DGeometryBuffer::setActiveTexture(CEGUI::Texture* texture)
{
    // The buffer shares ownership, so a texture lives at least as long as a batch that uses it.
    // The cast demands that it came from this renderer.
    if (texture != m_activeTexture.get())
        m_activeTexture = texture ? static_cast<Qerro2DTexture*>(texture)->shared_from_this() : nullptr;
}

CEGUI::Texture* Qerro2DGeometryBuffer::getActiveTexture() const
{
    return m_activeTexture.get();
}

// Needs an active texture. Only the last batch is ever extended, which keeps the triangles in the
// order in which they were appended. It must run before the vertices grow, as a new batch begins
// at their present count.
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
    const size_t first = m_vertices.size();
    m_vertices.resize(first + count); // before they are counted: memory may not suffice
    m_batches.back().count += count;
    // The placed copy no longer matches, so the next `draw` must make it anew.
    m_placedIn = 0;

    std::ranges::transform(std::span(vertices, count), m_vertices.begin() + first, [](const CEGUI::Vertex& vertex) {
        const auto& [position, coordinates, colour] = vertex;
        return plat::Vertex{position.d_x,     position.d_y,    position.d_z,
                            toNumber(colour), coordinates.d_x, coordinates.d_y};
    });
}

// Keeps the transformations, the clipping region and the effect. The active texture goes too, so
// geometry appended before a new one is set is dropped.
void Qerro2DGeometryBuffer::reset()
{
    m_batches.clear();
    m_vertices.clear();
    m_activeTexture.reset();
}

// An effect of the GUI's own kind may answer with an object for this buffer, which is then used in
// its place and kept alive here. Any other is held as a bare pointer, so it must outlive its use.
void Qerro2DGeometryBuffer::setRenderEffect(CEGUI::RenderEffect* effect)
{
    if (effect == m_effect)
        return;
    auto* ours = dynamic_cast<RenderEffect*>(effect);
    std::shared_ptr<RenderEffect> owned = ours ? ours->forBuffer() : nullptr;
    m_effect = owned ? owned.get() : effect;
    m_ownedEffect.swap(owned); // the old one ends last
    m_renderer.noteIncompleteCache();
}

void Qerro2DGeometryBuffer::draw() const
{
    const Viewport* viewport = m_renderer.activeViewport();
    if (!viewport || (m_batches.empty() && !m_effect))
        return;

    const auto drawBatches = [&] {
        // The revision is noted only after `place` has finished; if it fails, the next `draw`
        // tries again.
        if (m_placedIn != viewport->revision()) {
            place(*viewport);
            m_placedIn = viewport->revision();
        }
        for (int pass = m_effect ? m_effect->getPassCount() : 1; pass > 0; --pass)
            for (Batch& batch : m_batches)
                drawBatch(batch, *viewport);
    };
    if (!survive(drawBatches)) // memory may not suffice for one large window
        m_renderer.noteIncompleteCache();
    if (m_effect)
        runEffect();
}

// Leaves three things for `drawBatch`: the transformed vertices, and each batch's box and scissor.
void Qerro2DGeometryBuffer::place(const Viewport& viewport) const
{
    m_scissor = viewport.LogicToScreen(m_zoom(m_clip));
    for (Batch& batch : m_batches)
        batch.scissor = batch.isClipped ? m_scissor : viewport.pixels();
    // `m_placed` may stay out of date here, because `drawBatch` skips a batch with an empty
    // scissor before reading it.
    if (std::ranges::all_of(m_batches, &PixelBox::isEmpty, &Batch::scissor))
        return; // scrolled out of sight

    const Vector2f origin = m_zoom(Vector2f(m_translation.d_x, m_translation.d_y));
    plat::Matrix own = {m_zoom.scale.d_x,  0, 0, 0, 0, m_zoom.scale.d_y, 0, 0, 0, 0, 1, 0, origin.d_x, origin.d_y,
                        m_translation.d_z, 1};
    const bool isTurned = m_rotation != CEGUI::Quaternion::IDENTITY;
    // The last factor acts on a vertex first: it is moved so that the pivot is the origin, turned,
    // moved back, and only then zoomed and shifted.
    if (isTurned)
        for (const plat::Matrix& step : {toMatrix(m_pivot), toMatrix(m_rotation), toMatrix(m_pivot * -1)})
            own = plat::product(own, step);
    const plat::Matrix shown = plat::product(viewport.projection(), own);

    m_placed = m_vertices;
    for (plat::Vertex& vertex : m_placed) {
        const auto [x, y, z] = std::tuple(vertex.x, vertex.y, vertex.z);
        const auto row = [&](const plat::Matrix& m, int i) {
            return m[i] * x + m[4 + i] * y + m[8 + i] * z + m[12 + i];
        };
        // Nearly every window is only moved.
        vertex.x = isTurned ? row(shown, 0) : shown[0] * x + shown[12];
        vertex.y = isTurned ? row(shown, 1) : shown[5] * y + shown[13];
        // Depth takes the window's own shift but not the projection, turned or not.
        vertex.z = isTurned ? row(own, 2) : z + own[14];
    }

    // A batch that its clipping wouldn't cut gets the whole viewport as its scissor. Windows with
    // different regions then have the same `GeometryKind` and can be drawn together.
    const plat::DrawBox uncut = viewport.uncutBy(m_scissor);
    for (Batch& batch : m_batches) {
        batch.box = plat::DrawBox::around(std::span(m_placed).subspan(batch.first, batch.count));
        if (uncut.contains(batch.box))
            batch.scissor = viewport.pixels();
    }
}

void Qerro2DGeometryBuffer::drawBatch(Batch& batch, const Viewport& viewport) const
{
    // Rounded down to whole triangles, so that no cut falls inside one: a limit of 1000 would give
    // 999.
    constexpr size_t kMostAtOnce = plat::DrawRuns<int>::most_vertices / 3 * 3;

    const plat::TexturePtr& picture = batch.texture->use(m_vertices[batch.first].x);
    // Done before a missing picture ends the call, so that a cache drawn without it is still noted
    // as incomplete.
    if (Qerro2DTexture* cache = viewport.cache()) {
        cache->addSource(*batch.texture);
        if (batch.texture->isLoading())
            m_renderer.noteIncompleteCache();
    }
    if (!picture || batch.scissor.isEmpty())
        return;

    // Must come before the copying below, which reads the coordinates from `m_placed`.
    matchTexelScaling(batch);
    const plat::Blend blend = d_blendMode == CEGUI::BM_RTT_PREMULTIPLIED ? plat::Blend{GL_ONE} : plat::Blend{};
    std::span<const plat::Vertex> triangles = std::span(m_placed).subspan(batch.first, batch.count);
    while (!triangles.empty()) {
        const auto next = triangles.first(std::min(triangles.size(), kMostAtOnce));
        const GeometryKind kind = {picture, blend, batch.scissor};
        // The vertices aren't shared between triangles, so the indices just count up.
        const auto indices = std::views::iota(size_t{0}, next.size());
        std::ranges::copy(next, m_renderer.geometry().add(kind, batch.box, next.size(), indices).begin());
        triangles = triangles.subspan(next.size());
    }
}

void Qerro2DGeometryBuffer::matchTexelScaling(Batch& batch) const
{
    const Vector2f& scaling = batch.texture->getTexelScaling();
    if (batch.texelScaling == scaling)
        return;
    // The factor is new over old: coordinates made for 1/64 and now needing 1/128 are halved. The
    // exchange stores the new scaling, so the next call changes nothing.
    const Vector2f correction = scaling / std::exchange(batch.texelScaling, scaling);
    // Both copies are put right, as `m_placed` isn't made from `m_vertices` again until something
    // moves.
    for (auto* vertices : {&m_vertices, &m_placed}) {
        for (plat::Vertex& vertex : std::span(*vertices).subspan(batch.first, batch.count)) {
            vertex.u *= correction.d_x;
            vertex.v *= correction.d_y;
        }
    }
}

void Qerro2DGeometryBuffer::runEffect() const
{
    const std::shared_ptr<RenderEffect> owned = m_ownedEffect; // it may have itself replaced
    // `place` has worked this scissor out during the same `draw`, so the effect gets the window's
    // present clipping region.
    if (owned)
        owned->setScissor(m_scissor);
    survive([&] { m_effect->performPostRenderFunctions(); });
    m_renderer.beginRendering(); // in case it failed before it could
}

} // namespace gui
