/*
 * Ties an engine effect to the lifetime of its holder, who places and draws it. Where no effect
 * could be created, the calls do nothing.
 */
#include "game/scene/objects/characters/engine_effect.h"

#include "config/texts.h"
#include "engine/core/iengine.h"

using namespace Lorivane;

namespace {

// It keeps no state, so one listener serves all effects.
struct StopAtEnd : IEffectNotify {
    void OnEnd(IEffect* effect) override { effect->Stop(); }
} stopAtEnd;

} // namespace

EngineEffect::EngineEffect(int effectId)
{
    if (const std::wstring& path = VARQ_UTILS::GetEffectPath(effectId); !path.empty() && GetEnginePtr())
        m_effect = GetEnginePtr()->CreateEffect(path, true);
}

EngineEffect::~EngineEffect()
{
    if (IEffect* effect = m_effect.get(); effect && GetEnginePtr()) {
        // The listener is shared and outlives the effect, so it is taken off before the release.
        effect->RemoveNotify(&stopAtEnd);
        GetEnginePtr()->ReleaseEffect(effect);
    }
}

void EngineEffect::stopAfterOnePass()
{
    if (m_effect)
        m_effect->AddNotify(&stopAtEnd);
}

void EngineEffect::place(CPOINT onScreen)
{
    if (m_effect)
        m_effect->SetLocation(onScreen);
}

void EngineEffect::draw() const
{
    if (m_effect)
        GetEnginePtr()->DrawEffect(m_effect.get());
}
