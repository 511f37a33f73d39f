/*
 * Runs the guides that only circle a window with a spark, and the sparks that mark a window
 * without a guide. Both go through addParticle, which records the effect in m_particles; its age
 * there, advanced by Run, decides how far along the window's border it has come. A click returns
 * through awaitClick and ends either the guide with its spark or the spark alone.
 */
#include "app/script/calls.h"
#include "engine/effect/iparticle_effect.h"
#include "game/npc/guide/guide_manager.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"

#include <algorithm>

namespace {

constexpr int kParticleEffect = 10068;
constexpr float kPixelsPerSecond = 80;

/// The point that far along a box's border, clockwise from its top left corner.
Lorivane::CPOINT alongBorder(int way, int width, int height)
{
    // For a box of 100 by 50, way 120 is on the right side at (100, 20), 180 on the bottom at (70,
    // 50), and 270 on the left at (0, 30). The caller keeps way below the perimeter, here 300.
    if (way < width)
        return {way, 0};
    if (way < width + height)
        return {width, way - width};
    if (way < 2 * width + height)
        return {2 * width + height - way, height};
    return {0, 2 * (width + height) - way};
}

} // namespace

void CNewRoleGuideManager::startParticleGuide(const GuideTarget& target)
{
    gui::Window* click = findTarget(rowOf(target.id), target.clickName);
    // Returning before reportShown leaves the guide in the queue, so a later Run tries it again.
    if (!click || !click->isEffectiveVisible()) {
        if (target.id == kAutoBattleGuide)
            CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
        return;
    }
    const std::wstring name = gui::toWide(click->getName());
    // One window is both highlight and click target. The dialog stays empty, which is how
    // FinishGuide tells such a guide from a modal one.
    m_shown.push_back({target.id, {}, click, click, name, name, click->getUnclippedOuterRect().get()});
    AddParticalEffect(click);
    reportShown(target.id);
}

void CNewRoleGuideManager::FinishGuide(gui::Window* window)
{
    if (!window)
        return;
    gui::of(window).setTopMost(false);
    // Found by window name, not by pointer. Guides with a dialog are passed over, since
    // takeDownModalGuide has to end those.
    const auto guide = std::ranges::find_if(m_shown, [name = gui::toWide(window->getName())](const GuideInf& guide) {
        return guide.highlightName == name && !guide.dialog.get();
    });
    if (guide != m_shown.end()) {
        queueSuccessorOf(guide->id);
        m_shown.erase(guide);
    }
    // Done even when no guide matched, so a spark left on the window goes too.
    ui::removeEffect(GetGuidePaticleEffectByWnd(window));
}

void CNewRoleGuideManager::AddParticalEffect(gui::Window* window)
{
    if (!window)
        return;
    ui::removeEffects(*window);
    if (addParticle(*window))
        awaitClick(*window, Ending::particleGuide);
}

Lorivane::IEffect* CNewRoleGuideManager::AddParticalToWnd(gui::Window* window, bool keepsOnClick)
{
    // A window that already has a spark keeps it and gets no second one; its pending click is left
    // as it was.
    Lorivane::IEffect* effect = GetGuidePaticleEffectByWnd(window);
    if (window && !effect && (effect = addParticle(*window)) && !keepsOnClick)
        awaitClick(*window, Ending::particle);
    return effect;
}

Lorivane::IEffect* CNewRoleGuideManager::addParticle(gui::Window& window)
{
    const auto wander = base::whileAlive(
        *this, [this](Lorivane::IEffect& effect, gui::Window& over) { UpdateGuidePaticleEffect(&effect, &over); });
    Lorivane::IEffect* effect = ui::playEffect(window, kParticleEffect, {.loops = true, .beforeDraw = wander}).get();
    if (!effect)
        return nullptr;
    // Must come before the first update, which looks the effect up in m_particles and does nothing
    // for one it cannot find.
    m_particles.push_back({effect});
    UpdateGuidePaticleEffect(effect, &window);
    if (Lorivane::IParticleEffect* particles = effect->TryConvertToParticle())
        particles->SetCycleMode(Lorivane::QZPCM_ENDLESS);
    gui::of(window).SetGuideState(true);
    return effect;
}

Lorivane::IEffect* CNewRoleGuideManager::GetGuidePaticleEffectByWnd(const gui::Window* window) const
{
    for (const Particle& particle : m_particles)
        if (window && ui::UIEffects::GetWndByEffect(particle.effect.get()) == window)
            return particle.effect.get();
    return nullptr;
}

void CNewRoleGuideManager::UpdateGuidePaticleEffect(Lorivane::IEffect* effect, const gui::Window* window) const
{
    const auto particle = std::ranges::find(m_particles, effect, [](const Particle& one) { return one.effect.get(); });
    if (!effect || !window || particle == m_particles.end())
        return;
    // The cap keeps the perimeter within an int: two sides of 1e8 give 4e8.
    const auto side = [](float pixels) { return static_cast<int>(std::min(pixels, 1e8f)); };
    const int width = side(window->getPixelSize().d_width), height = side(window->getPixelSize().d_height);
    // An empty window would make the modulo below divide by zero.
    if (width + height <= 0)
        return;
    // After 5 seconds the spark has gone 400 pixels; round a box of 100 by 50 that is 400 % 300 =
    // 100, the top right corner.
    const int way = static_cast<int>(particle->seconds * kPixelsPerSecond) % (2 * (width + height));
    const gui::Vector2f corner = window->getPixelPosition();
    effect->SetLocation(Lorivane::CPOINT(static_cast<int>(corner.d_x), static_cast<int>(corner.d_y)) +
                        alongBorder(way, width, height));
}
