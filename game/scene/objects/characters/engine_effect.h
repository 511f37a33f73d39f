#pragma once

#include "engine/effect/effect_handle.h"

#include <string>
#include <utility>

/// An effect in screen coordinates that its holder draws. It is released with the holder.
class EngineEffect {
public:
    EngineEffect() = default;
    /// Empty for an effect that doesn't exist.
    explicit EngineEffect(int effectId);
    EngineEffect(EngineEffect&& other) noexcept : m_effect(std::exchange(other.m_effect, {})) {}
    EngineEffect& operator=(EngineEffect other) noexcept
    {
        std::swap(m_effect, other.m_effect);
        return *this;
    }
    ~EngineEffect();

    explicit operator bool() const { return static_cast<bool>(m_effect); }
    /// It would loop otherwise.
    void stopAfterOnePass();
    void place(Lorivane::CPOINT onScreen);
    void draw() const;

private:
    Lorivane::EffectHandle m_effect;
};
