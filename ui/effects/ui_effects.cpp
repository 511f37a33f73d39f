/*
 * Plays engine effects over windows. playEffect adds a WindowEffect to the window's overlay and
 * starts it; from then on each drawing of the window moves the effect along and draws it, until
 * stop takes it away. A static list finds an item by its effect when the window isn't known.
 * UIEffects offers the same by pointers and accepts null windows.
 */
#include "ui/effects/ui_effects.h"

#include "config/texts.h"
#include "gui/system/errors.h"
#include "gui/window/window_extras.h"
#include "ui/effects/overlay.h"
#include "ui/effects/screen_effect.h"

#include <optional>

namespace ui {
namespace {

using Lorivane::CPOINT;
using Lorivane::IEffect;

constexpr float kLeastAlpha = 0.05f;

class WindowEffect : public Overlay::Item {
public:
    /// Over any window, oldest first.
    static inline std::vector<WindowEffect*> all;

    explicit WindowEffect(EffectOptions options) : m_options(std::move(options))
    {
        clips = m_options.clips;
        // The overlay skips the effect at a window alpha of 0.04 and draws it at 0.05.
        leastAlpha = kLeastAlpha;
        all.push_back(this);
    }

    // An item can leave its overlay without stop, as when the window is destroyed. After stop this
    // finds nothing to erase.
    ~WindowEffect() override { std::erase(all, this); }

    static WindowEffect* of(const IEffect* effect)
    {
        const auto found = std::ranges::find(all, effect, &WindowEffect::effect);
        // An item whose effect is gone would match a null argument, hence the check.
        return effect && found != all.end() ? *found : nullptr;
    }

    IEffect* effect() const { return m_effect.get(); }

    IEffect* start(const std::wstring& path)
    {
        // Capturing this is sound because m_effect is a member, and its destructor drops the
        // callback. The effect is placed at once, before its first drawing.
        if (m_effect.start(path, [this] { end(); }))
            follow(window());
        return effect();
    }

    /// The overlay keeps an item that is being drawn, so the effect cannot wait for the destructor.
    void stop()
    {
        // The item leaves the list first, so that lookups no longer find it. The call of remove
        // comes last because it may delete the item.
        std::erase(all, this);
        m_effect.release();
        remove();
    }

    void draw(gui::Window& window) override
    {
        // The effect is held weakly and may have ended elsewhere.
        if (!m_effect)
            return stop();
        follow(window);
        if (m_options.beforeDraw)
            m_options.beforeDraw(*effect(), window);
        m_effect.draw();
    }

private:
    void follow(const gui::Window& window)
    {
        const CPOINT offset = m_options.offset;
        // A default offset means the window's centre. Any other counts from its screen position: a
        // window at (100, 50) with the offset (10, 5) gives (110, 55).
        const gui::Vector2f place = offset == CPOINT()
                                        ? gui::of(window).GetScreenPosOfCenter()
                                        : gui::of(window).GetScreenPos() + gui::Vector2f(offset.x, offset.y);
        // The place is empty at first, so the first call always sets the location; later ones do
        // so only when the window has moved.
        if (std::exchange(m_place, place) != place)
            m_effect->SetLocation({static_cast<int>(place.d_x), static_cast<int>(place.d_y)});
    }

    void end()
    {
        // The handler is moved out first because stop may delete this item along with its options.
        // It runs last, when an effect that doesn't loop is already gone.
        const auto onEnd = std::move(m_options.onEnd);
        if (!m_options.loops)
            stop();
        if (onEnd)
            base::survive(onEnd);
    }

    EffectOptions m_options;
    ScreenEffect m_effect;
    std::optional<gui::Vector2f> m_place;
};

} // namespace

EffectRef playEffect(gui::Window& window, const std::wstring& path, EffectOptions options)
{
    WindowEffect& item = Overlay::of(window).add<WindowEffect>(std::move(options));
    IEffect* effect = item.start(path);
    // The item is on the overlay before it starts, so a failed start has to take it off again.
    if (!effect)
        item.stop();
    return effect;
}

EffectRef playEffect(gui::Window& window, int effectId, EffectOptions options)
{
    return playEffect(window, VARQ_UTILS::GetEffectPath(effectId), std::move(options));
}

void removeEffect(const IEffect* effect)
{
    if (WindowEffect* item = WindowEffect::of(effect))
        item->stop();
}

void removeEffects(gui::Window& window)
{
    // The list is a copy, so stop may change the overlay during the walk.
    for (WindowEffect* item : Overlay::itemsOver<WindowEffect>(window))
        item->stop();
}

IEffect* UIEffects::AddUIEffect(gui::Window* window, const std::wstring& path, bool keep, int dx, int dy, bool clip)
{
    return window ? playEffect(*window, path, {.loops = keep, .offset = {dx, dy}, .clips = clip}).get() : nullptr;
}

void UIEffects::RemoveUIEffect(gui::Window* window)
{
    if (window)
        removeEffects(*window);
}

void UIEffects::RemoveAllUIEffect()
{
    // Each stop erases its item from the list, which ends the loop; iterators into the list would
    // not survive that.
    while (!WindowEffect::all.empty())
        WindowEffect::all.back()->stop();
}

bool UIEffects::IsWindowHaveEffect(gui::Window* window)
{
    return window && !Overlay::itemsOver<WindowEffect>(*window).empty();
}

gui::Window* UIEffects::GetWndByEffect(const IEffect* effect)
{
    const WindowEffect* item = WindowEffect::of(effect);
    return item ? &item->window() : nullptr;
}

bool UIEffects::isEffectWndVis(const IEffect* effect)
{
    const gui::Window* window = GetWndByEffect(effect);
    return window && window->isEffectiveVisible();
}

IEffect* UIEffects::GetEffectBySurface(const CEGUI::RenderingSurface* surface)
{
    for (const WindowEffect* item : WindowEffect::all)
        if (&item->window().getTargetRenderingSurface() == surface)
            return item->effect();
    return nullptr;
}

} // namespace ui
