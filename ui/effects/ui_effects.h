#pragma once

#include "base/weak.h"
#include "engine/effect/ieffect.h"
#include "gui/library.h"

#include <functional>
#include <string>

// Engine effects over windows. Each follows its window, and goes with it:
//
//     ui::playEffect(*m_cell, kSparkle);
//     m_glow = ui::playEffect(*m_button, kGlow, {.loops = true});
//     ui::removeEffect(m_glow.get());

namespace ui {

/// Null from the moment the effect is removed.
using EffectRef = base::Weak<Lorivane::IEffect>;

struct EffectOptions {
    /// Otherwise it is removed after one pass.
    bool loops = false;
    /// From the window's top left corner; but (0, 0) is its centre.
    Lorivane::CPOINT offset;
    /// Whether it is cut off where the window is.
    bool clips = false;
    /// Once: the first pass is over, or the effect could not be loaded. Not for one that is removed before, or that
    /// the engine doesn't know. A dialog passes a `callback`.
    std::function<void()> onEnd;
    /// Before each drawing, for an effect that wanders over its window.
    std::function<void(Lorivane::IEffect&, gui::Window&)> beforeDraw;
};

/// Null when the engine has no such effect. A location that the caller sets holds until the window moves.
EffectRef playEffect(gui::Window& window, const std::wstring& path, EffectOptions options = {});
/// By its row in the table of effect paths.
EffectRef playEffect(gui::Window& window, int effectId, EffectOptions options = {});

/// Ignores null, and effects that are over no window.
void removeEffect(const Lorivane::IEffect* effect);
void removeEffects(gui::Window& window);

/// The same as the GUI's manager offers it, to scripts above all. Any pointer may be null.
class UIEffects {
public:
    static Lorivane::IEffect* AddUIEffect(gui::Window* window, const std::wstring& path, bool keep = true, int dx = 0,
                                          int dy = 0, bool clip = false);
    static void RemoveUIEffect(Lorivane::IEffect* effect) { removeEffect(effect); }
    static void RemoveUIEffect(gui::Window* window);
    static void RemoveAllUIEffect();

    static bool IsWindowHaveEffect(gui::Window* window);
    static gui::Window* GetWndByEffect(const Lorivane::IEffect* effect);
    static bool isEffectWndVis(const Lorivane::IEffect* effect);
    static Lorivane::IEffect* GetEffectBySurface(const CEGUI::RenderingSurface* surface);
};

} // namespace ui
