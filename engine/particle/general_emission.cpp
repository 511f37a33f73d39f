// When and where the particles of a general system are born, and on which course.

#include "engine/particle/general_system.h"

namespace Lorivane {
namespace {

constexpr float kFastestAnimation = 50;

} // namespace

// A step in which nothing is due, or no slot is free, answers true before the end of emission is
// looked at. False means that emission is over and the last particle has died.
bool CGeneralParticleSystem::CreateNewParticles(float seconds)
{
    // particlesDue changes the remainder and the credit, so it may be asked only once a step. What
    // finds no slot is lost, not postponed: with 3 due and 1 slot free, 1 is born.
    const int count = std::min(particlesDue(seconds), m_particles.capacity() - activeCount());
    if (count <= 0)
        return true;
    if (emissionIsOver()) {
        if (activeCount() > 0)
            return true;
        notifyEmissionEnd();
        return false;
    }
    const CPOINT aim = target();
    for (int i = 0; i < count; ++i)
        giveBirth(*m_particles.New(), aim);
    return true;
}

// Type 0 emits in bursts: a full pool at once, and nothing more until the last particle is dead.
// Other types emit by rate, less what rebirth has already supplied.
int CGeneralParticleSystem::particlesDue(float seconds)
{
    if (m_description->bEmitterType == 0)
        return activeCount() > 0 ? 0 : m_particles.capacity();

    const float exact = m_emissionRate * seconds;
    int due = toInt(exact);
    // At 10 a second and steps of 0.125 s, exact is 1.25: one is due and 0.25 is kept. The fifth
    // step brings the remainder to 1.25, so two are due and 0.25 stays.
    m_emissionRemainder += exact - due;
    if (m_emissionRemainder > 1) {
        due += toInt(m_emissionRemainder);
        m_emissionRemainder -= toInt(m_emissionRemainder);
    }
    // Credit pays for a step as a whole or not at all. With 3 due, a credit of 5 leaves no births
    // and a credit of 2, while a credit of 2 is dropped and all 3 are born.
    const bool covered = due <= m_rebornCredit;
    m_rebornCredit = covered ? toInt(m_rebornCredit - due) : 0;
    return covered ? 0 : due;
}

// The position must be set before the speed, because a particle that aims measures its angle from
// where it stands.
void CGeneralParticleSystem::giveBirth(CParticle& particle, CPOINT target)
{
    const PSL& psl = *m_description;
    chooseStartFrame(particle);
    // The random range is cut at both ends: a speed of 45 with a spread of 10 gives 35 to 50, and
    // one of 5 gives 0 to 15.
    if (psl.bSingleParticleAni == 1)
        particle.framesPerSecond = RandomNumber(std::max(psl.nAniPlaySpeed - psl.fAniSpeedRand, 0.0f),
                                                std::min(psl.nAniPlaySpeed + psl.fAniSpeedRand, kFastestAnimation));
    if (psl.followsOutline())
        particle.pathIndex = particle.pathStart = choosePathStart();
    initLifeAndSize(particle);
    InitParticlePos(particle);
    InitParticleSpeed(particle, target);
    InitParticleAlphaColor(particle);
    particle.Update(0);
}

void CGeneralParticleSystem::giveRebirth(CParticle& particle, CPOINT target)
{
    ++m_rebornCredit;
    particle.age -= particle.life;
    InitParticlePos(particle);
    // Particles that aim keep their speed, and move turns them to the target again in the next
    // step.
    if (!m_description->aimsAtTarget())
        InitParticleSpeed(particle, target);
    InitParticleAlphaColor(particle);
    particle.Update(0);
    chooseStartFrame(particle);
}

void CGeneralParticleSystem::chooseStartFrame(CParticle& particle) const
{
    particle.frame = particle.startFrame =
        m_description->bParticleAniTextureIndex1 ? 0 : RandomNumber(0, m_atlas->frames - 1);
}

// Unless the start is random, the place that was left longest ago is taken first. bury fills the
// list only for PARTICLEPATHPOS_PREPOS, so other settings get 0 here.
int CGeneralParticleSystem::choosePathStart()
{
    if (m_description->nParticlePathInitPosType == PARTICLEPATHPOS_RANDOM)
        return RandomNumber(0, m_path.count() - 1);
    if (m_pathPlacesOfTheDead.empty())
        return 0;
    const int index = m_pathPlacesOfTheDead.front();
    m_pathPlacesOfTheDead.pop_front();
    return index;
}

void CGeneralParticleSystem::InitParticlePos(CParticle& particle)
{
    const PSL& psl = *m_description;
    // The caller's line is stretched when it is drawn.
    const float scale = m_parameters.m_bModifyLineEmitter ? psl.fPSLzoom : zoom();
    // This must come before any placing, since it changes the centre and the line's ends. Done at
    // each birth, it keeps up with a viewport that changes size.
    if (psl.nMoveType == PSLMOVETYPE_FULLSCREEN)
        centreOnViewport();
    // The offset is scaled first and then turned with the emitter. With the centre at (100, 50),
    // an offset of (10, 0) and a scale of 2, the point is (120, 50) before the turn.
    const auto placeAt = [&](FPOINT offset) {
        particle.position = rotation().about(spinCentre(scale), placement().m_pointCent + offset * scale);
    };
    switch (psl.nPosType) {
    case PSLTYPE_POINT: return placeAt({});
    case PSLTYPE_CIRCLE: return placeAt(offsetOnCircle());
    case PSLTYPE_RECT: return placeAt(offsetOnRectangle());
    case PSLTYPE_LINE: particle.position = pointOnLine(scale); return;
    case PSLTYPE_CUSTOMPATH:
        if (m_path.count() > 0)
            return placeAt(m_path.offsetAt(nextPathIndex()));
        particle.position = EmitterPath::kNowhere;
    }
}

// For a viewport of 800 by 600 and a position scale of 1, a line runs from 0 to 800 along the top,
// centred on (400, 0). Other shapes are centred on (400, 300).
void CGeneralParticleSystem::centreOnViewport()
{
    PSL& psl = *m_description;
    const FPOINT size = FPOINT(m_viewport.Width(), m_viewport.Height()) * positionScale();
    psl.fPointX0 = psl.fPointY0 = psl.fPointY1 = 0;
    psl.fPointX1 = size.x;
    placement().m_pointCent = FPOINT(size.x, psl.nPosType == PSLTYPE_LINE ? 0 : size.y) * 0.5f;
}

FPOINT CGeneralParticleSystem::pointOnLine(float zoom)
{
    const PSL& psl = *m_description;
    const PSModifyParam& place = placement();
    const bool callersLine = m_parameters.m_bModifyLineEmitter;
    const FPOINT line = callersLine ? m_parameters.m_ptLineEmitterEnd - m_parameters.m_ptLineEmitterStrt
                                    : FPOINT(psl.fPointX1 - psl.fPointX0, psl.fPointY1 - psl.fPointY0);
    FPOINT half = line * (0.5f * zoom);
    // A length set by the placement replaces only a line that is nearly level, since the new half
    // has no height.
    if (place.m_fLineLength > 0 && isNearlyLevel(half))
        half = {place.m_fLineLength * 0.5f, 0};

    const Turn turn = rotation();
    const FPOINT from = turn.about(spinCentre(zoom), place.m_pointCent - half);
    const FPOINT to = turn.about(spinCentre(zoom), place.m_pointCent + half);
    if (!callersLine)
        return Lerpf(from, to, RandomNumber(0.0f, 1.0f));
    // The count runs from 0 up to and including the capacity, so both ends of the line are used:
    // with 4 slots the shares are 0, 0.25, 0.5, 0.75, 1 and then 0 again. The capacity can't be
    // zero here, as a birth needs a slot.
    m_linePlace = m_linePlace < m_particles.capacity() ? m_linePlace + 1 : 0;
    return Lerpf(from, to, static_cast<float>(m_linePlace) / m_particles.capacity());
}

FPOINT CGeneralParticleSystem::offsetOnCircle() const
{
    const PSL& psl = *m_description;
    CPOINT radii = {psl.nSysPosRadiusX, psl.nSysPosRadiusY};
    // The two radii are drawn apart, yet the point stays within the ellipse, as neither exceeds
    // its own limit.
    if (psl.bParFillMode)
        radii = {RandomNumber(0, radii.x), RandomNumber(0, radii.y)};
    const Turn turn = Turn::ofRounded(RandomNumber(-kPi, kPi) * kDegreesPerRadian);
    return {radii.x * turn.cosine, radii.y * turn.sine};
}

FPOINT CGeneralParticleSystem::offsetOnRectangle() const
{
    const PSL& psl = *m_description;
    CPOINT point = {RandomNumber(psl.nRctLeft, psl.nRctRight), RandomNumber(psl.nRctTop, psl.nRctBottom)};
    if (!psl.bParFillMode && psl.bPathOrder) {
        point = {psl.nRctLeft, psl.nRctTop};
    } else if (!psl.bParFillMode) {
        // A side is drawn first, whatever its length, so the short sides of a long rectangle are
        // more densely filled.
        const CPOINT onSides[] = {
            {psl.nRctLeft, point.y}, {point.x, psl.nRctBottom}, {psl.nRctRight, point.y}, {point.x, psl.nRctTop}};
        point = onSides[RandomNumber(0, 3)];
    }
    return FPOINT(point) * rectangleStretch();
}

int CGeneralParticleSystem::nextPathIndex()
{
    const PSL& psl = *m_description;
    // The path may have become shorter since the cursor was set.
    const int cursor = m_pathCursor < m_path.count() ? m_pathCursor : 0;
    if (psl.bPathOrder) {
        // The new cursor serves the next birth; this one gets the old. At a speed of 100 and an
        // age of 0.5 it is 50, or 25 when only half of the path is in use.
        m_pathCursor = wrapped(toInt(psl.nEmitterSpeed * m_age * pathShare()), m_path.count());
        return cursor;
    }
    switch (psl.nParticlePathInitPosType) {
    case PARTICLEPATHPOS_START: return 0;
    case PARTICLEPATHPOS_PREPOS: return cursor;
    default: return RandomNumber(0, m_path.count() - 1);
    }
}

void CGeneralParticleSystem::InitParticleSpeed(CParticle& particle, CPOINT target) const
{
    const PSL& psl = *m_description;
    const bool alignsToTravellingEmitter =
        psl.nAlignToPath == 1 && psl.nPosType == PSLTYPE_CUSTOMPATH && psl.bPathOrder && psl.nMotionToPath == 0;
    particle.speed = randomSpeed();
    float direction = randomDirection();

    if (psl.aimsAtTarget()) {
        const float aim = aimAngle(particle.position, target);
        particle.spins = OverLife<float>::constant(aim * kDegreesPerRadian);
        // Aim counts from straight up, direction from the right. Straight up is an aim of 0 and so
        // a direction of 1.5 pi.
        direction = aim + kAimToDirection;
    } else if (psl.nAlignToMotion) {
        particle.spins = OverLife<float>::constant(direction * kDegreesPerRadian + psl.fAlignToMotionAngle);
    } else if (alignsToTravellingEmitter) {
        // InitParticlePos has already moved the cursor on, hence the step back, which stops at the
        // first point.
        particle.spins =
            OverLife<float>::constant(m_path.angleAt(std::max(m_pathCursor - 1, 0)) + psl.fAlignToMotionAngle);
    } else {
        particle.spins = randomSpins();
    }
    particle.angles = randomAngles(psl.nParticleRandAngleSelf);
    launch(particle, direction);
}

} // namespace Lorivane
