/*
 * Holds one engine effect weakly, listens to it, and reports its first end or its failed loading
 * through onEnd.
 */
#include "ui/effects/screen_effect.h"

#include "engine/core/engine.h"

namespace ui {

using Lorivane::GetEngine;
using Lorivane::IEffect;

bool ScreenEffect::start(const std::wstring& path, std::function<void()> onEnd)
{
    release();
    IEffect* effect = GetEngine()->CreateEffect(path, true);
    if (!effect)
        return false;
    m_effect = effect;
    m_onEnd = std::move(onEnd);
    effect->AddNotify(this);
    return true;
}

void ScreenEffect::release()
{
    m_onEnd = nullptr;
    if (IEffect* effect = get()) {
        // The listener goes before the effect, so the engine can't call an object that may be
        // ending.
        effect->RemoveNotify(this);
        effect->endLife();
        GetEngine()->ReleaseEffect(effect);
    }
}

void ScreenEffect::draw() const
{
    if (get())
        GetEngine()->DrawEffect(get());
}

void ScreenEffect::OnEnd(IEffect*)
{
    // Moving the handler to a local makes it run once and lets it delete this object; no member is
    // touched afterwards.
    if (const auto onEnd = std::exchange(m_onEnd, nullptr))
        onEnd();
}

void ScreenEffect::OnAsyncLoaded(IEffect* effect, bool ok)
{
    if (!ok)
        OnEnd(effect);
}

} // namespace ui
