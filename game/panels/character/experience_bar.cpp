/*
 * Lets the experience bar climb towards the role's share of the next level, with effects that
 * follow its end. Experience events reach UpdateUserExp, which renews the effects but, unless nexp
 * is 0, leaves the progress alone; HandleUpdateWindow then moves it a step at each window update.
 * All effects are positioned through place, which works in screen pixels.
 */
#include "game/panels/character/experience_bar.h"

#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "ui/kit/bars.h"

namespace {

constexpr float kFillStep = 0.003f;
constexpr int kFillLight = 10026, kFullEffect = 10069;
constexpr int kClimbingEffects[] = {10070, 10071};

// In pixels. Effects are placed on the screen, whose bottom edge the bar is taken to lie on.
constexpr int kFillStart = 19, kEffectHeight = 5;
constexpr int kClimbingLead = 31, kFirstClimbingLead = 28;
constexpr float kFirstSeparator = 26, kSeparatorWidth = 3;

} // namespace

void CMainRoleExpDlg::OnCreate()
{
    listen(GetMainRoleDataManager()->EventMainCharacterExpChange, &CMainRoleExpDlg::UpdateUserExp);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CMainRoleExpDlg::HandleUpdateWindow);

    const stMainCharacterData& role = mainRole();
    // Set outright, so the bar doesn't climb from empty on opening.
    m_bar->setProgress(ui::ratio(role.exp, role.nexp));
    if (role.nexp == 0) {
        m_bar->setTooltipText({});
    } else {
        if (role.exp > role.nexp)
            CreateFullExpEffect();
        m_light = ui::playEffect(*m_bar, kFillLight, {.loops = true});
    }
    UpdateSeparatorPos();
}

void CMainRoleExpDlg::UpdateSeparatorPos()
{
    UpdataEffectLoction();
    // The maximum keeps a narrow window from dividing by 0 and the share from passing 1. At 1040
    // pixels the first separator stands at 0.025, and the rest follow at even steps.
    const float first = kFirstSeparator / std::max(GetWindow()->getPixelSize().d_width, kFirstSeparator);
    const float step = (1 - first) / m_separators.size();
    for (float index = 0; const Child<>& separator : m_separators) {
        separator->setMousePassThroughEnabled(true);
        separator->setAlwaysOnTop(true);
        separator->setXPosition({first + step * index++, 0});
        separator->setWidth({0, kSeparatorWidth});
    }
}

void CMainRoleExpDlg::UpdateUserExp()
{
    const stMainCharacterData& role = mainRole();
    // Clears the climbing effects too; the next window update starts them again if the bar still
    // has to rise and isn't full.
    ReleaseEffect();
    if (role.nexp == 0) {
        m_bar->setTooltipText({});
        m_bar->setProgress(0);
        return place(m_light, 0, -kFillStart, 1);
    }
    if (role.exp >= role.nexp)
        CreateFullExpEffect();
    if (!m_light)
        m_light = ui::playEffect(*GetWindow(), kFillLight, {.loops = true});
    UpdataEffectLoction();
}

void CMainRoleExpDlg::HandleUpdateWindow()
{
    const stMainCharacterData& role = mainRole();
    if (role.nexp == 0)
        return;
    const float target = ui::ratio(role.exp, role.nexp);
    float fill = m_bar->getProgress();
    if (std::abs(fill - target) > kFillStep) {
        // The bar only moves forwards. After a new level, from 0.9 to a target of 0.1, it runs on
        // to the end, starts again at 0 and climbs to 0.1.
        fill = fill + kFillStep > 1 ? 0 : fill + kFillStep;
        // Less than a step away, it lands exactly on the target instead of overshooting.
        if (std::abs(target - fill) < kFillStep)
            fill = target;
        m_bar->setProgress(fill);
        // Climbing effects start once and are then only moved along with the fill. The full effect
        // keeps them from starting.
        if (target > fill && !m_full && !m_climbing[0] && !m_climbing[1])
            CreateAddExpEffect();
        else if (target > fill)
            for (const ui::EffectRef& effect : m_climbing)
                place(effect, fill, kClimbingLead);
    } else {
        for (const ui::EffectRef& effect : m_climbing)
            ui::removeEffect(effect.get());
    }
    place(m_light, fill, 0, 1);
}

void CMainRoleExpDlg::CreateAddExpEffect()
{
    ReleaseEffect();
    for (size_t index = 0; index < m_climbing.size(); ++index)
        m_climbing[index] = ui::playEffect(*m_bar, kClimbingEffects[index], {.loops = true});
    UpdataEffectLoction();
}

void CMainRoleExpDlg::CreateFullExpEffect()
{
    ReleaseEffect();
    m_full = ui::playEffect(*m_bar, kFullEffect, {.loops = true});
    UpdataEffectLoction();
}

void CMainRoleExpDlg::ReleaseEffect()
{
    // m_light isn't among them and keeps running.
    for (const ui::EffectRef& effect : {m_full, m_climbing[0], m_climbing[1]})
        ui::removeEffect(effect.get());
}

void CMainRoleExpDlg::UpdataEffectLoction()
{
    place(m_light, m_bar->getProgress(), 0, 1);
    place(m_full, 0.5f, 1);
    for (const ui::EffectRef& effect : m_climbing)
        place(effect, m_bar->getProgress(), kFirstClimbingLead);
}

void CMainRoleExpDlg::place(const ui::EffectRef& effect, float share, int right, int higher) const
{
    // With a bar 1000 pixels wide, share 0.5 and right 28 give x = 500 + 19 + 28 = 547.
    if (effect)
        effect->SetLocation({static_cast<int>(share * m_bar->getPixelSize().d_width) + kFillStart + right,
                             static_cast<int>(GetWindow()->getParentPixelSize().d_height) - kEffectHeight - higher});
}
