/*
 * Implements what particle systems have in common: placing the system, keeping its time and giving
 * particles their random values. The constructor and Reset draw the forces once for the whole
 * system, while the functions that set up a particle draw anew at each call. beginStep moves the
 * system's age on and answers by how much particles may age and move. The ranges come from the
 * description, and the parameters add the place, the tint and, if given, another life.
 */
#include "engine/particle/particle_system.h"

#include "engine/base/milliseconds.h"

#include <utility>

namespace Lorivane {
namespace {

/// A longer step is a stall, after which particles must not leap.
constexpr float kLongestStep = 0.2f;
constexpr float kForceUnit = 10;
constexpr float kLargestSize = 100;
constexpr float kFullTurn = 360;

float around(float middle, float spread)
{
    return RandomNumber(middle - spread, middle + spread);
}

// With `anyAngle` the described values are ignored: a drawn 350 with a spread of 30 turns from 320
// to 360, as the limit cuts off 380. Otherwise start and end are drawn separately, each within the
// spread.
OverLife<float> randomTurning(OverLife<float> described, float spread, bool anyAngle)
{
    const auto lowest = [spread](float degrees) { return std::max(degrees - spread, -kFullTurn); };
    const auto highest = [spread](float degrees) { return std::min(degrees + spread, kFullTurn); };
    if (anyAngle) {
        const float degrees = RandomNumber(0.0f, kFullTurn);
        return {lowest(degrees), highest(degrees), 0.5f};
    }
    return {RandomNumber(lowest(described.start), highest(described.start)),
            RandomNumber(lowest(described.end), highest(described.end)), described.curve};
}

FPOINT variedSize(FPOINT size, float change, int how)
{
    constexpr float kFlatRatio = 10;
    switch (how) {
    case PARTICLESIZERAND_XY: size += {change, change}; break;
    case PARTICLESIZERAND_X: size.x += change; break;
    case PARTICLESIZERAND_Y: size.y += change; break;
    case PARTICLESIZERAND_ZOOM:
        // Keeps the proportions: 20 by 10 with a change of 5 becomes 30 by 15. A height near 0
        // cannot be divided by, so the ratio is then 10.
        size += {change * (size.y > kFloatTolerance ? size.x / size.y : kFlatRatio), change};
        break;
    default: size = {};
    }
    return {NormalizeParam(0.0f, size.x, kLargestSize), NormalizeParam(0.0f, size.y, kLargestSize)};
}

// Keeps the low 8 bits, so 256 becomes 0 and not 255.
ParticleColor lowBytes(int r, int g, int b, int a = 255)
{
    return {static_cast<uint8_t>(r), static_cast<uint8_t>(g), static_cast<uint8_t>(b), static_cast<uint8_t>(a)};
}

ParticleColor anyColor()
{
    const auto channel = [] { return static_cast<uint8_t>(RandomNumber(0, 255)); };
    return {channel(), channel(), channel()};
}

ParticleColor tinted(ParticleColor color, QZCOLOR tint)
{
    if (tint == PSModifyParam::kAlsoNoTint)
        return color;
    // A tint of 255 leaves a channel as it is; 200 under a tint of 128 becomes 100.
    return lowBytes(color.r * tint.r() / 255, color.g * tint.g() / 255, color.b * tint.b() / 255);
}

} // namespace

// The initialisers read `m_description` because the argument has been moved from, so that member
// must be initialised before the ones that use it.
CParticleSystem::CParticleSystem(XHardRef<PSL> description, const PSParameter& parameters, const CRECT& viewport,
                                 IBaseRenderer* renderer, std::wstring name)
    : m_description(std::move(description)), m_renderer(renderer), m_parameters(parameters),
      m_particles(m_description->nSysMaxParticles), m_life(m_description->fSysLife), m_name(std::move(name))
{
    if (m_description->nMoveType == PSLMOVETYPE_FULLSCREEN) {
        m_parameters.m_bScreenCoord = false;
        m_parameters.m_bVertexRHWflag = true;
    }
    PSModifyParam& place = placement();
    place.m_pointCent = AdjustPSParameter(place.m_pointCent, viewport) + interfaceOffset();
    place.m_pointObject = AdjustPSParameter(place.m_pointObject, viewport);
    if (parameters.m_bModifyLineEmitter) {
        place.m_fpoint0 = parameters.m_ptLineEmitterStrt;
        place.m_fpoint1 = parameters.m_ptLineEmitterEnd;
        // The centre found above gives way to the middle of the line: (0, 0) and (100, 50) give
        // (50, 25).
        place.m_pointCent = (place.m_fpoint0 + place.m_fpoint1) * 0.5f;
    }
    SetEmitterProperty();
}

void CParticleSystem::Reset()
{
    m_particles.DeleteAll();
    m_age = 0;
    SetEmitterProperty();
}

void CParticleSystem::SetEmitterProperty()
{
    const PSL& psl = *m_description;
    // A described 5 with a spread of 1 becomes a gravity from 40 to 60.
    m_gravity = around(psl.fGravity, psl.fGravityRand) * kForceUnit;
    m_pull.x = around(psl.fRadialAcc, psl.fRadialAccRand) * kForceUnit;
    m_pull.y = around(psl.fTangAcc, psl.fTangAccRand) * kForceUnit;
}

void CParticleSystem::RemoveParticleNotify(IParticleNotify* listener)
{
    m_listeners.removeIf([listener](IParticleNotify* other) { return other == listener; });
}

void CParticleSystem::chooseLife()
{
    // Chosen again at each step, so a changed `time` counts from the next step on.
    m_life = IsEqualFloat(m_parameters.time, PSParameter::kDescribedLife) ? m_description->fSysLife : m_parameters.time;
}

CParticleSystem::Step CParticleSystem::beginStep(float seconds)
{
    m_age += seconds;
    chooseLife();
    if (emissionIsOver() && m_parameters.cycle) {
        // Set back before the listeners hear of the restart, so they find the new cycle begun.
        m_age = 0;
        m_listeners.forEach([](IParticleNotify* listener) { listener->OnCycleRestart(); });
    }
    // After a step of 0.5 the particles of a cycling system neither age nor move, while those of
    // any other age by 0.5 but stay in place. The system's own age has already taken the whole
    // step.
    if (seconds > kLongestStep)
        return {.aging = m_parameters.cycle ? 0 : seconds, .moving = 0};
    return {seconds, seconds};
}

float CParticleSystem::secondsSinceLastDrawing()
{
    const int now = GetMilliSeconds();
    // The first call finds no earlier time, takes `now` for it and so measures no time at all.
    return elapsedBetween(std::exchange(m_lastDrawing, now).value_or(now), now) * 0.001f;
}

bool CParticleSystem::recyclesParticles() const
{
    return m_parameters.cycle && m_description->bEmitterType == 1 && IsEqualFloat(placement().m_fEmitterSpinAngle, 0);
}

void CParticleSystem::notifyEmissionEnd()
{
    m_listeners.forEach([](IParticleNotify* listener) { listener->OnEmissionEnd(); });
}

void CParticleSystem::initLifeAndSize(CParticle& particle) const
{
    const PSL& psl = *m_description;
    // One change serves both sizes, so a particle that starts larger than described also ends
    // larger.
    const float change = around(0, psl.fSizeRandom);
    particle.sizes = {variedSize({psl.fParSizeStrtX, psl.fParSizeStrtY}, change, psl.nParticleSizeRandType),
                      variedSize({psl.fParSizeEndX, psl.fParSizeEndY}, change, psl.nParticleSizeRandType),
                      psl.fParSizeVar};
    particle.age = 0;
    particle.lifeExtension = 0;
    particle.life = RandomNumber(psl.fParticleLifeMin, psl.fParticleLifeMax);
}

void CParticleSystem::InitParticleAlphaColor(CParticle& particle) const
{
    const PSL& psl = *m_description;
    ParticleColor start = lowBytes(psl.nParColorStrtR, psl.nParColorStrtG, psl.nParColorStrtB);
    ParticleColor end = lowBytes(psl.nParColorEndR, psl.nParColorEndG, psl.nParColorEndB);
    // One colour for the whole life, and the only case in which the tint counts. Alpha is set
    // separately below.
    if (!psl.bParticleColorChange)
        start = end = tinted(psl.bParticleColorRand ? anyColor() : mixed(start, end, RandomNumber(0.0f, 1.0f)),
                             placement().m_dwColor);

    particle.startColor = lowBytes(start.r, start.g, start.b, psl.nParAlphaStrt);
    particle.endColor = lowBytes(end.r, end.g, end.b, psl.nParAlphaEnd);
    particle.colorCurve = psl.fParColorVar;
    particle.alphaCurve = psl.fParAlphaVar;
    particle.middleAlpha = psl.nParAlphaMid;
    particle.middleTime = psl.fParAlphaMidTime;
}

float CParticleSystem::randomDirection() const
{
    const PSL& psl = *m_description;
    // The minus turns the described angle against the clock: 90 with a spread of 60 and no spin
    // gives, in radians, -120 to -60 degrees, which is around straight up.
    return around(-psl.fEmissionDirection * kRadiansPerDegree + placement().m_fEmitterSpinAngle,
                  psl.fEmissionSpread * kRadiansPerDegree * 0.5f);
}

OverLife<float> CParticleSystem::randomSpins() const
{
    const PSL& psl = *m_description;
    return randomTurning({psl.fParSpinStrt, psl.fParSpinEnd, psl.fParSpinVar}, psl.fSpinRandom, psl.nParticleRandAngle);
}

OverLife<float> CParticleSystem::randomAngles(bool anyAngle) const
{
    const PSL& psl = *m_description;
    return randomTurning({psl.fParAngleStrt, psl.fParAngleEnd, psl.fParAngleVar}, psl.fAngleRandom, anyAngle);
}

void CParticleSystem::launch(CParticle& particle, float direction)
{
    particle.direction = direction;
    // `speed` must be set beforehand. The velocity follows whole degrees, so 1 radian flies at 57
    // degrees, while `direction` keeps the exact angle.
    particle.velocity = particle.initialVelocity = Turn::ofTruncatedRadians(direction).heading() * particle.speed;
}

} // namespace Lorivane
