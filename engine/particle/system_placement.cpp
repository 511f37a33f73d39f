// How a particle system follows its caller and the viewport.

#include "engine/particle/particle_system.h"

#include <utility>

namespace Lorivane {
namespace {

FPOINT cornerOf(const CRECT& viewport)
{
    return CPOINT(viewport.left, viewport.top);
}

} // namespace

void CParticleSystem::SetViewPort(const CRECT& viewport)
{
    // The shift lasts until the next call, so each update needs a call of its own, even when the
    // viewport stands still. When the left side goes from 100 to 110 the shift is 10, and
    // particles that stay on the map move 10 to the left on the screen.
    m_previousViewport = std::exchange(m_viewport, viewport);
    m_viewportShift = m_parameters.m_bScreenCoord ? FPOINT() : cornerOf(viewport) - cornerOf(m_previousViewport);
}

// Takes first what the placement is worked out from: the coordinate flags that AdjustPSParameter
// reads, and the original line that stretchLine compares with. A full-screen system keeps its own
// flags.
void CParticleSystem::modify(const PSParameter& parameters, const CRECT& viewport)
{
    m_parameters.time = parameters.time;
    chooseLife();
    m_parameters.layer = parameters.layer;
    m_parameters.cycle = parameters.cycle;
    m_parameters.autorender = parameters.autorender;
    m_parameters.m_bModifyLineEmitter = parameters.m_bModifyLineEmitter;
    m_parameters.m_ptLineEmitterStrt = parameters.m_ptLineEmitterStrt;
    m_parameters.m_ptLineEmitterEnd = parameters.m_ptLineEmitterEnd;
    if (m_description->nMoveType != PSLMOVETYPE_FULLSCREEN) {
        m_parameters.m_bScreenCoord = parameters.m_bScreenCoord;
        if (std::exchange(m_parameters.m_bVertexRHWflag, parameters.m_bVertexRHWflag) != parameters.m_bVertexRHWflag)
            ResetVerticesVector();
    }
    modify(parameters.m_psModifyParam, viewport);
}

void CParticleSystem::modify(const PSModifyParam& wanted, const CRECT& viewport)
{
    PSModifyParam& place = placement();
    place.m_dwColor = wanted.m_dwColor;
    place.m_scaleType = wanted.m_scaleType;
    place.m_fParticleSizeCoef = wanted.m_fParticleSizeCoef;
    place.m_fParticlePosCoef = wanted.m_fParticlePosCoef;
    place.m_fEmissionScale = wanted.m_fEmissionScale;
    place.m_rctBlindAreas = wanted.m_rctBlindAreas;
    place.m_blockLines = wanted.m_blockLines;
    place.m_reflectLines = wanted.m_reflectLines;
    // positionScale reads the scale type and coefficient, so both have to be stored by now.
    place.m_pointObject = AdjustPSParameter(wanted.m_pointObject, viewport) * positionScale();
    moveEmitter(wanted, viewport);
    // Has to follow the copy of m_fEmissionScale above, which it replaces with the line's own
    // ratio.
    if (m_parameters.m_bModifyLineEmitter)
        stretchLine(wanted, viewport);
    resizeEmitter(wanted);
}

FPOINT CParticleSystem::AdjustPSParameter(FPOINT point, const CRECT& viewport) const
{
    // With the viewport's left side at 400, an x of 500 on the map becomes 100. Screen coordinates
    // pass through as they are.
    return !m_parameters.m_bScreenCoord && m_parameters.m_bVertexRHWflag ? point - cornerOf(viewport) : point;
}

FPOINT CParticleSystem::interfaceOffset() const
{
    const PSL& psl = *m_description;
    return psl.nInterfacePsl ? FPOINT(psl.ptInterfacialCenterX, psl.ptInterfacialCenterY) : FPOINT();
}

void CParticleSystem::moveEmitter(const PSModifyParam& wanted, const CRECT& viewport)
{
    PSModifyParam& place = placement();
    const FPOINT asked =
        m_parameters.m_bModifyLineEmitter ? (wanted.m_fpoint0 + wanted.m_fpoint1) * 0.5f : wanted.m_pointCent;
    const FPOINT centre = (AdjustPSParameter(asked, viewport) + interfaceOffset()) * positionScale();

    if (m_description->nMoveType == PSLMOVETYPE_FOLLOWSPRITE) {
        const float turned = wanted.m_fEmitterSpinAngle - place.m_fEmitterSpinAngle;
        // Adds up, as several calls may come between two updates. It needs the old centre and
        // angle, which are overwritten below.
        m_drift += centre - place.m_pointCent;
        // Passing the full circle gives a negative turn: from 6 to 0.1 radians is -5.9, and with 2
        // pi added about 0.38.
        m_driftAngle += turned < 0 ? turned + 2 * kPi : turned;
    }
    if (m_description->nMoveType != PSLMOVETYPE_FULLSCREEN) // which finds its own centre
        place.m_pointCent = centre;
    place.m_fEmitterSpinAngle = wanted.m_fEmitterSpinAngle;
}

void CParticleSystem::stretchLine(const PSModifyParam& wanted, const CRECT& viewport)
{
    PSModifyParam& place = placement();
    const FPOINT first = m_parameters.m_ptLineEmitterEnd - m_parameters.m_ptLineEmitterStrt;
    const FPOINT now = wanted.m_fpoint1 - wanted.m_fpoint0;
    // For an original line (100, 0) and a present one (0, -50), the ratio is 0.5 and the cross
    // product -5000, so the angle of pi/2 is negated.
    const float angle = Computer2VectorAngle(first, now);
    place.m_fEmissionScale = ratioOr(VectorLength(now), VectorLength(first), 1);
    place.m_fLineEmitterRotate = first.x * now.y - first.y * now.x < 0 ? -angle : angle;
    place.m_fpoint0 = wanted.m_fpoint0 - cornerOf(viewport);
    place.m_fpoint1 = wanted.m_fpoint1 - cornerOf(viewport);
}

void CParticleSystem::resizeEmitter(const PSModifyParam& wanted)
{
    const PSL& psl = *m_description;
    PSModifyParam& place = placement();
    const auto take = [](float& size, float newSize) { return !IsEqualFloat(std::exchange(size, newSize), newSize); };
    // All three sizes are stored before any test, so that none is left out because another has
    // changed.
    const bool newLength = take(place.m_fLineLength, wanted.m_fLineLength);
    const bool newWidth = take(place.m_fRctWidth, wanted.m_fRctWidth);
    const bool newHeight = take(place.m_fRctHeight, wanted.m_fRctHeight);

    if (psl.nPosType == PSLTYPE_LINE && newLength && place.m_fLineLength > 0) {
        const FPOINT line = {psl.fPointX1 - psl.fPointX0, psl.fPointY1 - psl.fPointY0};
        if (isNearlyLevel(line))
            onEmitterResized(place.m_fLineLength / std::abs(line.x));
    }
    if (psl.nPosType == PSLTYPE_RECT && (newWidth || newHeight) && place.m_fRctWidth > 0 && place.m_fRctHeight > 0) {
        const float width = psl.nRctRight - psl.nRctLeft;
        const float height = psl.nRctBottom - psl.nRctTop;
        // Along the outline the perimeter counts, otherwise the area: from 100 by 50 to 200 by
        // 100, the ratio is 2 for the one and 4 for the other.
        onEmitterResized(psl.followsOutline()
                             ? ratioOr(place.m_fRctWidth + place.m_fRctHeight, width + height, 1)
                             : ratioOr(place.m_fRctWidth, width, 1) * ratioOr(place.m_fRctHeight, height, 1));
    }
}

} // namespace Lorivane
