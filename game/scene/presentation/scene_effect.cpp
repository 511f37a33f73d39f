/*
 * Advances a timed picture and works out its alpha from the share of its time that has passed.
 */
#include "game/scene/presentation/scene_effect.h"

#include "ui/framework/ui_manager.h"

bool CSceneEffect::Update(int delta)
{
    m_elapsed += delta;
    if (m_elapsed < m_duration)
        return false;
    if (m_curve == Curve::movieBlend)
        GetGameUIManager()->SetDrawGUI(true);
    return true;
}

float CSceneEffect::GetAlpha() const
{
    // A duration of 0 counts as done, which avoids dividing by it.
    const float done = m_duration > 0 ? static_cast<float>(m_elapsed) / m_duration : 1, left = 1 - done;
    switch (m_curve) {
    case Curve::fadeOut: return left;
    case Curve::movieBlend: return std::min(1.f, 4 * std::min(done, left));
    // Halfway through this gives 0.5, at two thirds 1.
    case Curve::movieBlack: return std::max(0.f, std::min(3 * done - 1, 3 * left));
    default: return 1;
    }
}
