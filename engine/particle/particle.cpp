#include "engine/particle/particle.h"

namespace Lorivane {

bool CParticle::Update(float seconds)
{
    age += seconds;
    if (age + lifeExtension > life)
        return false;
    const float remaining = 1 - ratioOr(age, life, 0);

    // Both phases run over the whole life, so the alpha may jump at the middle time. Stored systems were tuned to it.
    const bool early = 1 - remaining < middleTime;
    const OverLife<float> alphas = {early ? startColor.a : middleAlpha, early ? middleAlpha : endColor.a, alphaCurve};
    color =
        startColor.hasHueOf(endColor) ? endColor : mixed(startColor, endColor, GetPowfLerpValue(remaining, colorCurve));
    color.a = static_cast<uint8_t>(NormalizeParam(0.0f, alphas.at(remaining), 255.0f));

    size = sizes.at(remaining);
    spin = spins.at(remaining);
    angle = angles.at(remaining);
    return true;
}

} // namespace Lorivane
