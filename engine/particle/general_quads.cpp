// How the particles of a general system become vertices.

#include "engine/particle/general_system.h"

#include "engine/render/ibase_renderer.h"

namespace Lorivane {
namespace {

/// A longer pause between two self-timed drawings counts as none.
constexpr float kLongestOwnStep = 0.1f;

/// What the quads of one system have in common in one frame. Corners go clockwise from the top left.
class QuadMaker {
public:
    QuadMaker(const PSL& psl, const PSTEXTUREINFOSTRUCT& atlas, float scale)
        : m_columns(atlas.columns), m_halfCell(0.5f / atlas.columns, 0.5f / atlas.rows)
    {
        // The extents place the pivot within the quad. With a half width of 16, a rotation centre
        // of 0 gives -16 to 16, and one of 0.5 gives -32 to 0, which puts the pivot on the right
        // edge.
        const float halfWidth = scale * (atlas.cellWidth / 2);
        const float halfHeight = scale * (atlas.cellHeight / 2);
        m_extent = {-halfWidth * (1 + 2 * psl.fRotateCentX), -halfHeight * (1 + 2 * psl.fRotateCentY),
                    halfWidth * (1 - 2 * psl.fRotateCentX), halfHeight * (1 - 2 * psl.fRotateCentY)};
        // A negative half swaps the opposite edges of the cell, which mirrors the picture while
        // the quad keeps its corner order.
        m_toCellEdges = {psl.bUVmirrorh ? -m_halfCell.x : m_halfCell.x, psl.bUVmirrorv ? -m_halfCell.y : m_halfCell.y};
    }

    // Fills four vertices from the given one on. Spin turns the quad about its pivot, while angle
    // turns the picture within the quad about the middle of its cell. Both are in degrees.
    template <class Vertex>
    void write(Vertex* quad, const CParticle& particle, FPOINT pivot, float spin, float angle) const
    {
        const Turn quadTurn = Turn::ofRounded(spin);
        const FPOINT left = quadTurn.heading() * (m_extent.left * particle.size.x);
        const FPOINT right = quadTurn.heading() * (m_extent.right * particle.size.x);
        const FPOINT top = pivot + quadTurn.sideways() * (m_extent.top * particle.size.y);
        const FPOINT bottom = pivot + quadTurn.sideways() * (m_extent.bottom * particle.size.y);

        const Turn cellTurn = angle == 0 ? Turn() : Turn::of(angle);
        const FPOINT across = cellTurn.heading() * m_toCellEdges.x;
        const FPOINT down = cellTurn.sideways() * m_toCellEdges.y;
        // The middle of the cell, counted in half cells. Frame 5 in an atlas of 4 columns and 2
        // rows is in column 1 of row 1, so its middle is (0.375, 0.75).
        const FPOINT cell = {(2 * (particle.frame % m_columns) + 1) * m_halfCell.x,
                             (2 * (particle.frame / m_columns) + 1) * m_halfCell.y};

        const QZCOLOR color = particle.color.forVertex();
        set(quad[0], top + left, color, cell - across - down);
        set(quad[1], top + right, color, cell + across - down);
        set(quad[2], bottom + right, color, cell + across + down);
        set(quad[3], bottom + left, color, cell - across + down);
    }

private:
    template <class Vertex>
    static void set(Vertex& vertex, FPOINT place, QZCOLOR color, FPOINT texel)
    {
        vertex.x = place.x;
        vertex.y = place.y;
        vertex.color = color;
        vertex.u = texel.x;
        vertex.v = texel.y;
    }

    int m_columns;
    FPOINT m_halfCell;
    FPOINT m_toCellEdges; ///< Negative where the picture is mirrored.
    FRECT m_extent;       ///< Of a particle of size 1, around its pivot.
};

// Applies to the size of particles on top of the zoom. Render_TCT and visibleArea must use the
// same factor, or large particles would vanish while still partly in view.
float sizeScaleOf(const PSModifyParam& place)
{
    switch (place.m_scaleType) {
    case QZEST_ALLSCALE: return place.m_fParticlePosCoef;
    case QZEST_ONLY_SCALE_POS: return place.m_fParticleSizeCoef;
    default: return 1;
    }
}

} // namespace

// With updated false, the system takes its own step, timed from the last drawing.
bool CGeneralParticleSystem::Render(bool updated, bool immediate)
{
    if (!m_loaded)
        return false;
    if (!updated) {
        const float seconds = secondsSinceLastDrawing();
        if (!Update(seconds > kLongestOwnStep ? 0 : seconds))
            return false;
    }
    // The flag doesn't prove that there is an atlas: SetLoadedResFlag can set it alone, and a
    // listener may release the atlas during Update.
    if (!m_atlas)
        return false;
    return m_parameters.m_bVertexRHWflag ? Render_TCT(immediate) : Render_UTCT();
}

// Draws in screen coordinates and leaves out what can't be seen. False also when no particle is in
// view.
bool CGeneralParticleSystem::Render_TCT(bool immediate)
{
    const PSL& psl = *m_description;
    const PSModifyParam& place = placement();
    const float emitterDegrees = place.m_fEmitterSpinAngle * kDegreesPerRadian;
    const float addedSpin = psl.nAlignToEmitter ? emitterDegrees : 0;
    // Turning the texture coordinates one way turns the picture the other way, so the minus makes
    // it turn with the emitter.
    const float addedAngle = psl.nMoveType == PSLMOVETYPE_FOLLOWSPRITE ? -(emitterDegrees + psl.fEmitterSpin) : 0;
    // A picture that turned in its cell would show its neighbours.
    const bool pictureTurns = m_atlas->frames == 1;
    // Paths and the caller's line are stretched and turned as a whole, with the particles on them.
    const bool isCarried = psl.followsPath() || m_parameters.m_bModifyLineEmitter;
    const Turn carriedTurn =
        Turn::of(psl.followsPath() ? emitterDegrees : place.m_fLineEmitterRotate * kDegreesPerRadian);

    const QuadMaker maker(psl, *m_atlas, zoom() * sizeScaleOf(place));
    const FRECT area = visibleArea(m_viewport);
    size_t count = 0;
    m_particles.forEachUsed([&](const CParticle& particle, int) {
        // isHiddenAt adds this half again before it compares.
        FPOINT pivot = particle.position - FPOINT(0.5f, 0.5f);
        if (isCarried)
            pivot = place.m_pointCent + carriedTurn((pivot - place.m_pointCent) * place.m_fEmissionScale);
        if (!area.PtInRect(pivot) || isHiddenAt(pivot))
            return;
        // Vertices are packed by count and not by slot, so hidden particles leave no gaps. Four a
        // slot is enough, as a particle is written at most once.
        maker.write(&m_screenVertices[count], particle, pivot, particle.spin + addedSpin,
                    pictureTurns ? particle.angle + addedAngle : 0);
        count += 4;
    });
    if (count == 0)
        return false;

    const std::span<const TCT1VERTEX> quads(m_screenVertices.data(), count);
    const ParticleState state = psl.drawingState();
    const PictureHandle picture = m_atlas->picture->handle;
    return immediate ? m_renderer->DrawParticles(picture, quads, state)
                     : m_renderer->CollectParticles(picture, state.operation, state.blend, quads);
}

// Draws in world coordinates, without leaving out any particle. Having nothing to draw counts as
// success here, unlike in Render_TCT.
bool CGeneralParticleSystem::Render_UTCT()
{
    const QuadMaker maker(*m_description, *m_atlas, zoom());
    size_t count = 0;
    m_particles.forEachUsed([&](const CParticle& particle, int) {
        maker.write(&m_worldVertices[count], particle, particle.position, particle.spin, particle.angle);
        count += 4;
    });
    const std::span<UTCT1VERTEX> quads(m_worldVertices.data(), count);
    // Particles live with y growing downwards, but the world's y grows upwards. Only the finished
    // corners are flipped, so the motion needs no second version.
    for (UTCT1VERTEX& vertex : quads)
        vertex.y = -vertex.y;
    return quads.empty() || m_renderer->DrawParticles(m_atlas->picture->handle, quads, m_description->drawingState());
}

// Needs the atlas. The larger of the start and end sizes counts: a cell of 64 by 64 that grows
// from 1 to 2 gives a margin of 64.
void CGeneralParticleSystem::InitTexturePicSize()
{
    const PSL& psl = *m_description;
    m_cullMargin = 0.5f * std::max(m_atlas->cellWidth * std::max(psl.fParSizeStrtX, psl.fParSizeEndX),
                                   m_atlas->cellHeight * std::max(psl.fParSizeStrtY, psl.fParSizeEndY));
}

FRECT CGeneralParticleSystem::visibleArea(const CRECT& viewport) const
{
    // The margin grows with the zoom but never shrinks below its plain size. A margin of 50 at a
    // zoom of 2 reaches 100 beyond each edge.
    const float reach = m_cullMargin * std::max(zoom() * sizeScaleOf(placement()), 1.0f);
    return {-reach, -reach, viewport.Width() * positionScale() + reach, viewport.Height() * positionScale() + reach};
}

// Blind areas are given relative to the emitter's centre. Only the pivot is tested, so a particle
// disappears as a whole.
inline bool CGeneralParticleSystem::isHiddenAt(FPOINT pivot) const
{
    return std::ranges::any_of(placement().m_rctBlindAreas, [&](const CRECT& area) {
        return area.PtInRect(truncated(pivot - placement().m_pointCent + FPOINT(0.5f, 0.5f)));
    });
}

} // namespace Lorivane
