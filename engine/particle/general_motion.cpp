// How the particles of a general system move and die.

#include "engine/particle/general_system.h"

namespace Lorivane {
namespace {

// In radians, clockwise on the screen, because y grows downwards.
constexpr float kRight = 0;
constexpr float kDown = 0.5f * kPi;
constexpr float kLeft = kPi;
constexpr float kUp = 1.5f * kPi;

/// Keeps the speed.
void redirect(CParticle& particle, Turn turn)
{
    particle.initialVelocity = turn.heading() * VectorLength(particle.initialVelocity);
}

// Null when no line is met. The pointer leads into the given vector and holds only as long as that
// is unchanged. Where lines cross, the earlier one in the list wins.
const LINE* firstLineThrough(CPOINT point, const std::vector<LINE>& lines)
{
    const auto line = std::ranges::find_if(lines, [point](const LINE& line) { return PtInLine(point, line); });
    return line == lines.end() ? nullptr : &*line;
}

} // namespace

// The living are aged and moved before new ones are born, so slots freed in this step can be
// filled in it. A newborn or reborn particle first moves in the next step.
bool CGeneralParticleSystem::Update(float seconds)
{
    if (seconds < -kFloatTolerance || !m_loaded)
        return false;
    // A stopped system still takes its step, with a time of zero.
    const Step step = beginStep(m_stopped ? 0 : seconds);
    if (!m_atlas) // a listener may have released it
        return false;

    const CPOINT aim = target();
    m_particles.forEachUsed([&](CParticle& particle, int slot) {
        if (!particle.Update(step.aging))
            bury(particle, slot, aim);
        else if (!move(particle, step.moving, aim))
            m_particles.Delete(slot);
    });
    // The followers have taken up the emitter's movement by now. Left standing, it would be added
    // to them again in the next step.
    m_drift = {};
    m_driftAngle = 0;
    return CreateNewParticles(step.moving);
}

// The place on the path where the particle died is kept for a later birth, which fetches it in
// choosePathStart. A recycled particle keeps its slot.
void CGeneralParticleSystem::bury(CParticle& particle, int slot, CPOINT target)
{
    const PSL& psl = *m_description;
    const bool placeIsInherited = psl.followsOutline() && psl.nParticlePathInitPosType == PARTICLEPATHPOS_PREPOS;
    // The reborn take no place from the list, which would grow for ever.
    if (placeIsInherited && std::ssize(m_pathPlacesOfTheDead) < m_particles.capacity())
        m_pathPlacesOfTheDead.push_back(particle.pathIndex);
    if (recyclesParticles())
        giveRebirth(particle, target);
    else
        m_particles.Delete(slot);
}

bool CGeneralParticleSystem::move(CParticle& particle, float seconds, CPOINT target)
{
    const PSL& psl = *m_description;
    if (psl.bSingleParticleAni == 1)
        particle.frame =
            wrapped(toInt(particle.startFrame + particle.age * particle.framesPerSecond + 0.5f), m_atlas->frames);

    // By the velocity of the step before.
    particle.position += particle.velocity * (seconds * zoom());
    // At most one of these applies, and a path comes before the move type: followPath overwrites
    // the position just reached.
    if (psl.followsPath())
        followPath(particle);
    else if (psl.nMoveType == PSLMOVETYPE_FOLLOWSPRITE)
        followEmitter(particle);
    else if (psl.nMoveType != PSLMOVETYPE_DEFAULT)
        wrapAroundScreen(particle);
    else if (m_parameters.m_bVertexRHWflag)
        particle.position -= m_viewportShift * positionScale();

    // The order of the tests matters: followRectangle steers the particle, so it may only be
    // called for those that run along the outline. False makes Update free the slot.
    if (psl.nPosType == PSLTYPE_RECT && psl.followsOutline() && !followRectangle(particle))
        return false;

    float direction = particle.direction;
    if (psl.aimsAtTarget()) {
        const float aim = aimAngle(particle.position, target);
        // Start and end are set alike, so that the spin doesn't drift from the aim as the particle
        // ages.
        particle.spins.start = particle.spins.end = aim * kDegreesPerRadian;
        direction = aim + kAimToDirection;
        redirect(particle, Turn::ofRounded(direction * kDegreesPerRadian));
    }
    const bool hasLines = !placement().m_blockLines.empty() || !placement().m_reflectLines.empty();
    // A blocked particle must keep the zero velocity that meetLines gave it, so none is worked out
    // for it.
    if (!hasLines || meetLines(particle, direction))
        particle.velocity = velocityOf(particle, direction);
    return true;
}

void CGeneralParticleSystem::followPath(CParticle& particle) const
{
    // Speed counts in path points a second here: from point 10, at a speed of 20 and an age of
    // 1.5, the particle is at point 40.
    particle.pathIndex = wrapped(toInt(particle.pathStart + particle.age * particle.speed), m_path.count());
    if (m_path.count() == 0) {
        particle.position = EmitterPath::kNowhere;
        return;
    }
    // Neither stretched nor turned yet: Render_TCT does both for particles on a path.
    particle.position = placement().m_pointCent + m_path.offsetAt(particle.pathIndex);
    if (m_description->nAlignToPath == 1)
        particle.spins =
            OverLife<float>::constant(m_path.angleAt(particle.pathIndex) + m_description->fAlignToMotionAngle);
}

// Moves the particle along with the emitter, then turns its course and its place by the same
// angle, so that the swarm turns as one. The shift comes first, because the turn is about the
// centre of the present placement.
void CGeneralParticleSystem::followEmitter(CParticle& particle) const
{
    particle.position += m_drift;
    if (m_driftAngle <= kFloatTolerance)
        return;
    particle.direction += m_driftAngle;
    redirect(particle, Turn::of(particle.direction * kDegreesPerRadian));
    particle.position = Turn::of(m_driftAngle * kDegreesPerRadian).about(spinCentre(zoom()), particle.position);
}

// The edges include the margin of visibleArea, so the jump happens out of sight. With a width of
// 800, a margin of 50 and a position scale of 1, a lap is 900 and a particle at -60 reappears at
// 840.
void CGeneralParticleSystem::wrapAroundScreen(CParticle& particle) const
{
    FPOINT& p = particle.position;
    const FRECT area = visibleArea(m_viewport);
    const FRECT lap = visibleArea(m_previousViewport);
    p -= m_viewportShift * positionScale();
    if (p.x < area.left)
        p.x += lap.Width();
    if (p.x > area.right)
        p.x -= lap.Width();
    // Not at the top: what is above the screen has yet to fall.
    if (p.y > area.bottom)
        p.y -= lap.Height();
}

bool CGeneralParticleSystem::followRectangle(CParticle& particle) const
{
    // Rounding must not put a particle that runs along the top edge above it.
    constexpr float kRounding = 0.01f;

    const PSL& psl = *m_description;
    // Dividing by the stretch and zoom brings the particle back to the units of the described
    // rectangle: an offset of 60 at a scale of 2 is compared as 30.
    const FPOINT scale = rectangleStretch() * zoom();
    const FPOINT offset = particle.position - placement().m_pointCent;
    const float x = ratioOr(offset.x, scale.x, 0);
    const float y = ratioOr(offset.y, scale.y, 0);
    // The lap runs clockwise from the top left, so rising above the top edge is its end.
    if (y < psl.nRctTop - kRounding)
        return false;

    // The order settles the corners: past the bottom right it goes left, past the bottom left up.
    // The slack of 1 keeps a newborn in the top left corner from being sent up and out at once.
    if (x > psl.nRctRight)
        particle.direction = y <= psl.nRctBottom ? kDown : kLeft;
    else if (x < psl.nRctLeft - 1)
        particle.direction = kUp;
    else if (y >= psl.nRctBottom)
        particle.direction = kLeft;
    else if (y <= psl.nRctTop + 1)
        particle.direction = kRight;
    redirect(particle, Turn::ofRounded(particle.direction * kDegreesPerRadian));
    return true;
}

bool CGeneralParticleSystem::meetLines(CParticle& particle, float& direction) const
{
    // The lines are given relative to the emitter's centre, in whole units.
    const CPOINT point = truncated(particle.position - placement().m_pointCent);
    const bool blocked = firstLineThrough(point, placement().m_blockLines);
    if (blocked) {
        particle.velocity = {};
        particle.frame = particle.startFrame;
        // With start and end alike, ageing no longer turns a stopped particle.
        particle.angle = particle.angles.start = particle.angles.end;
        particle.spin = particle.spins.start = particle.spins.end;
    }
    if (const LINE* mirror = firstLineThrough(point, placement().m_reflectLines)) {
        const FPOINT ray = FPOINT(point) * (point.x > point.y ? -1 : 1);
        // The course turns by twice the angle between mirror and ray, so 30 degrees to the mirror
        // makes a turn of 60. The ray is the line between centre and particle, not its velocity.
        direction += 2 * Computer2VectorAngle(FPOINT(mirror->start) - mirror->end, ray);
        particle.direction = direction;
        particle.initialVelocity = Turn::ofTruncatedRadians(direction).heading() * particle.speed;
    }
    return !blocked;
}

} // namespace Lorivane
