/*
 * Shows a picture whole until the silent time has passed, then flies it apart, one fragment for
 * each shape. Update runs the silent clock first; after that it ages and moves the fragments, and
 * CreateNewParticles starts a new burst once none is left. Render draws the whole picture or the
 * fragments, depending on the same clock. Shapes are in fractions of the picture and particle
 * positions in its pixels; m_screenScale is applied only while drawing.
 */
#include "engine/particle/special_system.h"

#include "engine/render/ibase_renderer.h"

#include <utility>

namespace Lorivane {
namespace {

// How far outside the screen a fragment's anchor may be while some of it still shows.
constexpr float kCullMargin = 64;
constexpr float kCullMarginAbove = 256;

constexpr FPOINT kHalfPixel = {0.5f, 0.5f};

TCT1VERTEX vertexOf(FPOINT place, QZCOLOR color, FPOINT texel)
{
    return {.x = place.x, .y = place.y, .color = color, .u = texel.x, .v = texel.y};
}

} // namespace

void CSpecialParticleSystem::Reset()
{
    m_sinceReset = 0;
    CParticleSystem::Reset();
}

bool CSpecialParticleSystem::SetShapePsTexture(PictureHandle picture, float u, float v)
{
    // The same picture again doesn't restart the system, and a changed `u` or `v` isn't taken then
    // either.
    if (!picture || picture == m_picture)
        return false;
    m_picture = picture;
    m_textureScale = {u, v};
    PictureInfo info;
    if (!m_renderer->GetPictureInfo(picture, info))
        return false;
    m_pictureSize = {info.m_nPicWidth, info.m_nPicHeight};
    Reset();
    return true;
}

void CSpecialParticleSystem::SetShapePsVertexs(std::vector<SHAPE> shapes)
{
    m_shapes = std::move(shapes);
    m_description->nSysMaxParticles = static_cast<int>(m_shapes.size());
    // As many slots as shapes, so that a burst fills them all in order and slot n belongs to shape
    // n.
    m_particles.Resize(m_description->nSysMaxParticles);
    Reset();
}

bool CSpecialParticleSystem::Update(float seconds)
{
    if (!m_picture || m_shapes.empty())
        return false;
    if (m_stopped)
        seconds = 0;
    m_sinceReset += seconds;
    // Returns before beginStep, so the silent time takes nothing from the emission's life.
    if (isSilent())
        return true;

    const Step step = beginStep(seconds);
    m_particles.forEachUsed([&](CParticle& fragment, int slot) {
        if (fragment.Update(step.aging)) {
            move(fragment, step.moving);
        } else if (recyclesParticles()) {
            // The fragment goes back to the anchor of its own shape, but keeps the speed,
            // direction and spins it was launched with.
            fragment.age = fragment.lifeExtension = 0;
            fragment.position = inPixels(m_shapes[slot].anchor);
            fragment.Update(0);
        } else {
            m_particles.Delete(slot);
        }
    });
    // Cleared before new fragments are made: they start at their anchors, without the drift that
    // piled up while there were none.
    m_drift = {};
    return CreateNewParticles();
}

bool CSpecialParticleSystem::CreateNewParticles()
{
    if (activeCount() > 0)
        return true;
    if (emissionIsOver()) {
        notifyEmissionEnd();
        return false;
    }
    for (const SHAPE& shape : m_shapes) {
        // New can't return null here: no slot is in use, and there is one for each shape.
        CParticle& fragment = *m_particles.New();
        initLifeAndSize(fragment);
        fragment.position = inPixels(shape.anchor);
        fragment.speed = randomSpeed();
        launch(fragment, directionOf(shape));
        fragment.spins = randomSpins();
        fragment.angles = randomAngles(false);
        InitParticleAlphaColor(fragment);
        fragment.Update(0);
    }
    return true;
}

float CSpecialParticleSystem::directionOf(const SHAPE& shape)
{
    const PSL& psl = *m_description;
    if (psl.nDirMotion) {
        const CPOINT outward = truncated(inPixels(shape.anchor)) - CPOINT(m_pictureSize.x / 2, m_pictureSize.y / 2);
        // This angle has no sign, so the upper half needs the correction below: an outward (0,
        // -192) gives pi/2 here and 3 pi/2 as the result.
        const float fromRight = Computer2VectorAngle(outward, {1, 0});
        return outward.y < 0 ? 2 * kPi - fromRight : fromRight;
    }
    if (m_shapes.size() != 2)
        return randomDirection();

    // Two halves part in opposite directions.
    const float opposite = psl.fEmissionDirection > 180 ? psl.fEmissionDirection - 180 : psl.fEmissionDirection + 180;
    // The flag flips at each call and a burst makes two, so every burst begins alike: 30 degrees
    // for the first half, 210 for the second.
    return (std::exchange(m_secondOfPair, !m_secondOfPair) ? opposite : psl.fEmissionDirection) * kRadiansPerDegree;
}

void CSpecialParticleSystem::move(CParticle& fragment, float seconds) const
{
    const int moveType = m_description->nMoveType;
    fragment.velocity = velocityOf(fragment, fragment.direction);
    fragment.position += fragment.velocity * (seconds * zoom());
    if (moveType == PSLMOVETYPE_FOLLOWSPRITE) {
        fragment.position += m_drift;
        return;
    }
    fragment.position -= m_viewportShift;
    if (moveType != PSLMOVETYPE_DEFAULT)
        wrapAroundScreen(fragment);
}

void CSpecialParticleSystem::wrapAroundScreen(CParticle& fragment) const
{
    FPOINT& p = fragment.position;
    if (p.x < 0)
        p.x += m_previousViewport.Width();
    if (p.x > m_viewport.Width())
        p.x -= m_previousViewport.Width();
    if (p.y < 0) {
        p.y += m_previousViewport.Height();
        // Leaving by the top costs a tenth of the life: 0.5 of 5 seconds.
        fragment.age += fragment.life * 0.1f;
    }
    if (p.y > m_viewport.Height()) {
        // It looks new again at the top, but dies on time.
        p.y -= m_previousViewport.Height();
        fragment.lifeExtension += std::exchange(fragment.age, 0);
    }
}

bool CSpecialParticleSystem::Render(bool updated, bool)
{
    if (!updated && !Update(secondsSinceLastDrawing()))
        return false;
    if (isSilent())
        return drawWhole();
    bool drawn = true;
    m_particles.forEachUsed(
        [&](const CParticle& fragment, int slot) { drawn = drawn && drawFragment(fragment, m_shapes[slot]); });
    return drawn;
}

bool CSpecialParticleSystem::drawWhole()
{
    // The whole is stretched to the viewport, but fragments by m_screenScale. The change is
    // seamless only if that is viewport over picture size, such as 512 / 1024 = 0.5.
    const FPOINT screen = CPOINT(m_viewport.Width(), m_viewport.Height());
    m_fan.clear();
    for (const FPOINT corner : {FPOINT(0, 0), FPOINT(1, 0), FPOINT(1, 1), FPOINT(0, 1)})
        m_fan.push_back(vertexOf(corner * screen - kHalfPixel, QZCOLOR(), corner * m_textureScale));
    return m_renderer->DrawTriangleFan(m_picture, m_fan, m_description->drawingState());
}

bool CSpecialParticleSystem::drawFragment(const CParticle& fragment, const SHAPE& shape)
{
    const FPOINT anchor = fragment.position * m_screenScale - kHalfPixel;
    const bool shows = anchor.x >= -kCullMargin && anchor.x <= m_viewport.Width() + kCullMargin &&
                       anchor.y >= -kCullMarginAbove && anchor.y <= m_viewport.Height() + kCullMargin;
    if (!shows)
        return true;

    const Turn spin = Turn::ofRounded(fragment.spin);
    const FPOINT scale = fragment.size * m_screenScale;
    m_fan.clear();
    // Walked backwards, so the fan winds against the outline. Texels come from the corner as
    // described, so a fragment keeps its piece of the picture however it moves and spins.
    for (auto corner = shape.outline.rbegin(); corner != shape.outline.rend(); ++corner)
        m_fan.push_back(vertexOf(anchor + spin(inPixels(*corner - shape.anchor) * scale), fragment.color.forVertex(),
                                 *corner * m_textureScale));
    return m_renderer->DrawTriangleFan(m_picture, m_fan, m_description->drawingState());
}

} // namespace Lorivane
