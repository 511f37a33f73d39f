/*
 * Creates, draws, advances and frees effects that are shown outside the world. A pointer from the
 * caller is first looked up by address in `m_unreleased`, so one that is no longer listed is never
 * followed. Release only moves an effect to `m_released`; the next `update` deletes it.
 */
#include "engine/core/screen_effects.h"

#include "base/survive.h"
#include "engine/effect/effect_manager.h"
#include "engine/effect/iparticle_effect.h"

#include <utility>

namespace Lorivane {

ScreenEffects::ScreenEffects(EffectManager& manager) : m_manager(manager) {}
ScreenEffects::~ScreenEffects() = default;

IEffect* ScreenEffects::create(const std::wstring& name, bool async)
{
    std::unique_ptr<Effect> effect = m_manager.CreateEffect(name, true);
    if (!effect)
        return nullptr;
    effect->AssureResource(async);
    effect->Play();
    effect->SetDirection(QZDIR_TOP);
    effect->SetScreenCrood(true);
    if (IParticleEffect* particles = effect->TryConvertToParticle())
        particles->SetCycleMode(QZPCM_RESTART);
    m_unreleased.insert(effect.get());
    return m_playing.emplace_back(std::move(effect)).get();
}

void ScreenEffects::draw(IEffect* effect)
{
    if (m_unreleased.contains(effect))
        static_cast<Effect*>(effect)->Render(nullptr);
}

void ScreenEffects::release(IEffect* effect)
{
    if (!m_unreleased.erase(effect))
        return;
    // Moving the pointer out leaves a null in place, so the indices of an `update` under way still
    // hold, and an effect released during its own `Update` lives on.
    m_released.push_back(std::move(*std::ranges::find(m_playing, effect, &std::unique_ptr<Effect>::get)));
    effect->Stop();
}

void ScreenEffects::update(unsigned delta)
{
    // Listeners create and release effects while they hear of a deletion or an end.
    std::exchange(m_released, {});
    std::erase(m_playing, nullptr);
    // By index, since an effect created during the walk may reallocate the vector; it is then
    // advanced in this same pass.
    for (size_t index = 0; index < m_playing.size(); ++index)
        if (Effect* effect = m_playing[index].get())
            base::survive([=] { effect->Update(delta); }, typeid(*effect));
}

void ScreenEffects::hold(const std::wstring& name)
{
    // Holds aren't counted: one `letGo` ends however many there were.
    if (m_held.contains(name))
        return;
    if (std::unique_ptr<Effect> effect = m_manager.CreateEffect(name, true)) {
        effect->AssureResource(true);
        effect->HoldRes();
        m_held[name] = std::move(effect);
    }
}

void ScreenEffects::letGo(const std::wstring& name)
{
    m_held.erase(name);
}

} // namespace Lorivane
