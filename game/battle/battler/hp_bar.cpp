/*
 * Keeps two small windows over a battler, a bar for health and wounds and a text for the level, as
 * children of the GUI's root window. Adding either one destroys its predecessor and leaves the new
 * one hidden until `show`. Showing, moving and stepping skip a window that isn't there, so bar and
 * level work without each other. `moveTo` remembers its last point to skip repeats, and `approach`
 * moves the shown health in small steps when called once a frame.
 */
#include "game/battle/battler/hp_bar.h"

#include "gui/widgets/progress_bars.h"
#include "gui/window/window_extras.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kBarWidth = 60, kBarHeight = 10;
constexpr float kLevelWidth = 25, kLevelHeight = 15;
constexpr float kBarStep = 0.03f;

CEGUI::UVector2 barPixels(float x, float y)
{
    return {CEGUI::UDim(0, x), CEGUI::UDim(0, y)};
}

gui::Window* makeUnderDialogs(const char* type, float width, float height)
{
    // Without a root window there is nothing to hang the new one on, so the caller's reference
    // ends up empty.
    gui::Window* root = GetGameUIManager()->GetRootWindow();
    if (!root)
        return nullptr;
    gui::Window& window = ui::createWindow({type});
    window.setSize({CEGUI::UDim(0, width), CEGUI::UDim(0, height)});
    window.setMousePassThroughEnabled(true);
    window.setVisible(false);
    root->addChild(&window);
    gui::of(window).setAlwaysOnBottom(true);
    return &window;
}

gui::ProgressBarTwoValue* asBar(const ui::WindowRef& window)
{
    return dynamic_cast<gui::ProgressBarTwoValue*>(window.get());
}

} // namespace

void HpBar::add(float health, float wounds)
{
    ui::destroyWindow(m_bar.get());
    m_bar = makeUnderDialogs("TaharezLook/BattleProgressBar", kBarWidth, kBarHeight);
    // Forgets the last point, or `moveTo` would take an unchanged one for a repeat and leave the
    // new window unplaced.
    m_place.reset();
    if (auto* bar = asBar(m_bar)) {
        bar->setProgress(health);
        bar->setReverseProgress(wounds);
        bar->SetFrameEnable(true);
    }
}

void HpBar::addLevel(int level)
{
    constexpr std::pair<const char*, const char*> kLook[] = {
        {"FrameEnabled", "false"},       {"BackgroundEnabled", "false"}, {"HorzFormatting", "RightAligned"},
        {"DefaultBorderEnable", "true"}, {"BorderColour", "FF351051"},   {"TextColours", "FFEAFF00"},
    };

    ui::destroyWindow(m_level.get());
    m_level = makeUnderDialogs("TaharezLook/StaticText", kLevelWidth, kLevelHeight);
    m_place.reset();
    gui::Window* label = m_level.get();
    if (!label)
        return;
    // A look without one of these properties simply goes without it.
    for (const auto& [property, value] : kLook)
        if (label->isPropertyPresent(property))
            label->setProperty(property, value);
    label->setText(std::to_string(level));
}

void HpBar::remove()
{
    ui::destroyWindow(m_bar.get());
    ui::destroyWindow(m_level.get());
}

void HpBar::show(bool shown)
{
    for (gui::Window* window : {m_bar.get(), m_level.get()})
        if (window)
            window->setVisible(shown);
}

void HpBar::moveTo(Lorivane::CPOINT top)
{
    if (std::exchange(m_place, top) == top)
        return;
    const float left = static_cast<float>(top.x) - kBarWidth / 2;
    if (gui::Window* bar = m_bar.get())
        bar->setPosition(barPixels(left, static_cast<float>(top.y)));
    if (gui::Window* level = m_level.get())
        level->setPosition(barPixels(left - kLevelWidth, static_cast<float>(top.y)));
}

void HpBar::approach(float health, float wounds)
{
    auto* bar = asBar(m_bar);
    if (!bar)
        return;
    const float shown = bar->getProgress();
    // A fall from 1 to 0.5 takes 17 calls at 0.03 each; the clamp makes the last one land exactly
    // on the target.
    if (shown != health)
        bar->setProgress(std::clamp(health, shown - kBarStep, shown + kBarStep));
    // The bar gives wounds only the room that the health leaves.
    if (wounds = std::min(wounds, 1 - bar->getProgress()); bar->getReverseProgress() != wounds)
        bar->setReverseProgress(wounds);
}
