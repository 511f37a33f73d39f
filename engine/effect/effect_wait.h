#pragma once

#include "engine/effect/effect_handle.h"

#include <functional>
#include <utility>

namespace Lorivane {

/// Waits for an effect that loads in the background. Either may die first; `done` is then never called.
class EffectWait : private IEffectNotify {
public:
    /// `done` is called once and may destroy the wait. The effect is telling its listeners then: to be rid of it,
    /// hand it to `EffectManager::deleteLater`.
    EffectWait(IEffect& effect, std::function<void(bool ok)> done) : m_effect(&effect), m_done(std::move(done))
    {
        effect.AddNotify(this);
    }

    EffectWait(const EffectWait&) = delete;
    EffectWait& operator=(const EffectWait&) = delete;

    ~EffectWait() override
    {
        if (m_effect)
            m_effect->RemoveNotify(this);
    }

private:
    void OnAsyncLoaded(IEffect* effect, bool ok) override
    {
        effect->RemoveNotify(this);
        std::exchange(m_done, {})(ok);
    }

    EffectHandle m_effect;
    std::function<void(bool ok)> m_done;
};

} // namespace Lorivane
