#pragma once

#include "base/events.h"
#include "engine/effect/ieffect.h"
#include "ui/effects/overlay.h"

/// Lets a script function draw with the engine after a window, or after several: give it to their geometry buffers.
class LuaQZRenderEffect : public gui::RenderEffect {
public:
    LuaQZRenderEffect(int value, int handler) : m_value(value), m_handler(handler) {}

    /// A copy, which ends with the window; the script may drop or reuse its object.
    std::shared_ptr<RenderEffect> forBuffer() override { return std::make_shared<LuaQZRenderEffect>(*this); }

    void performPostRenderFunctions() override
    {
        const ui::EngineDrawing drawing;
        m_handler(m_value);
    }

private:
    int m_value;
    base::ScriptHandler m_handler;
};

/// Calls a script function after each pass of an effect.
class LuaEffectNotify : public Lorivane::IEffectNotify {
public:
    explicit LuaEffectNotify(int handler) : m_handler(handler) {}

    /// The effect gets a listener of its own, which ends with it; the script may drop or reuse its object.
    static void AddNotify(Lorivane::IEffect* effect, const LuaEffectNotify& notify)
    {
        effect->AddNotify(new LuaEffectNotify(notify));
    }

private:
    void OnEnd(Lorivane::IEffect*) override { m_handler(); }
    void OnDelete(Lorivane::IEffect*) override { delete this; }

    base::ScriptHandler m_handler;
};
