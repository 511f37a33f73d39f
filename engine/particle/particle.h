#pragma once

#include "engine/base/color.h"
#include "engine/particle/particle_math.h"

namespace Lorivane {

/// Lies in memory as the GPU reads a vertex colour.
struct ParticleColor {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    bool hasHueOf(ParticleColor other) const { return r == other.r && g == other.g && b == other.b; }
    QZCOLOR forVertex() const { return std::bit_cast<uint32_t>(*this); }
};

/// Opaque. `shareOfA` is from 0 to 1.
inline ParticleColor mixed(ParticleColor a, ParticleColor b, float shareOfA)
{
    const auto channel = [shareOfA](int from, int to) { return static_cast<uint8_t>(to + shareOfA * (from - to)); };
    return {channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b)};
}

/// A value that goes from one end of a particle's life to the other along a curve (see GetPowfLerpValue).
template <class Value>
struct OverLife {
    Value start = {};
    Value end = {};
    float curve = 0;

    /// `remaining` is 1 at birth and 0 at death.
    Value at(float remaining) const
    {
        return start == end ? end : (start - end) * GetPowfLerpValue(remaining, curve) + end;
    }
    static OverLife constant(Value value) { return {value, value, 0}; }
};

/// Times are in seconds, spins and angles in degrees, directions in radians.
struct CParticle {
    /// Ages the particle and sets its looks. False, with the looks left as they were, when it has died.
    bool Update(float seconds);

    float life = 0;
    float age = 0;
    float lifeExtension = 0; ///< Counts towards death, but not along the curves.

    FPOINT position;
    FPOINT velocity;
    FPOINT initialVelocity; ///< Forces add to this.
    float direction = 0;
    float speed = 0;

    // The looks of the moment.
    FPOINT size;     ///< In cells of the picture.
    float spin = 0;  ///< Of the quad.
    float angle = 0; ///< Of the picture inside the quad.
    ParticleColor color;
    int frame = 0;

    OverLife<FPOINT> sizes;
    OverLife<float> spins;
    OverLife<float> angles;
    ParticleColor startColor;
    ParticleColor endColor;
    float colorCurve = 0;
    float alphaCurve = 0;
    float middleAlpha = 0;
    float middleTime = 0.5f; ///< As a fraction of the life.

    int startFrame = 0;
    float framesPerSecond = 10;
    int pathStart = 0;
    int pathIndex = 0;
};

} // namespace Lorivane
