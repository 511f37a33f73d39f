#pragma once

#include "base/weak.h"
#include "engine/effect/ieffect.h"

#include <functional>
#include <string>

namespace ui {

/// Owns one of the engine's effects in screen coordinates. The effect loops until it is released.
class ScreenEffect : private Lorivane::IEffectNotify {
public:
    ScreenEffect() = default;
    ScreenEffect(const ScreenEffect&) = delete;
    ~ScreenEffect() override { release(); }

    /// In place of the one before; false when the engine has no such effect. `onEnd` is told once: after the first
    /// pass, or when the effect's files could not be loaded. It may release or delete this object.
    bool start(const std::wstring& path, std::function<void()> onEnd = {});
    /// Weak pointers to the effect turn null at once.
    void release();
    void draw() const;

    /// Null while there is none.
    Lorivane::IEffect* get() const { return m_effect.get(); }
    Lorivane::IEffect* operator->() const { return get(); }
    explicit operator bool() const { return get(); }

private:
    void OnEnd(Lorivane::IEffect*) override;
    void OnAsyncLoaded(Lorivane::IEffect* effect, bool ok) override;

    base::Weak<Lorivane::IEffect> m_effect;
    std::function<void()> m_onEnd;
};

} // namespace ui
