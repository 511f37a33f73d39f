/*
 * Shows one banner at a time for a new item or skill. Starting it fills in the texts and sets the
 * clock to 0; the window's update event then drives the slide, and after 1.4 seconds reports the
 * end to the GUI manager. Between banners m_idle keeps the updates from doing anything.
 */
#include "game/role/flights/gain_banner.h"

#include "config/skill.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/tips.h"

#include <cmath>
#include <numbers>

namespace {

constexpr int kNewItemText = 490;
constexpr int kNewSkillText = 491;
constexpr float kSlideSeconds = 0.4f, kBannerSeconds = 1.4f;

} // namespace

void CNewItemAndSkillEffectDlg::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    m_icon->SetImageAutoScale(true);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CNewItemAndSkillEffectDlg::HandleWindowUpdata);
}

void CNewItemAndSkillEffectDlg::StartPlayNewItemAndSkillEffect(int itemId, int icon, int count,
                                                               const std::wstring& name, int skillId)
{
    m_itemId = itemId;
    m_skillId = skillId;
    m_seconds = 0;
    m_idle = false;
    // With the clock at 0 this puts the window back at the right edge before the next frame.
    RefreshPos();
    if (itemId > 0)
        show(icon, name + L"*" + std::to_wstring(count), kNewItemText);
    else if (const auto& row = kestal::gsp::skill::GetCSkillitemTableInstance().getRecorder(skillId);
             row.id != XMLCONFIG::kNoId)
        show(row.normalIcon, row.skillname, kNewSkillText);
    else
        show(0, {}, 0);
}

void CNewItemAndSkillEffectDlg::show(int icon, const std::wstring& name, int caption)
{
    // A caption of 0 means neither an item nor a known skill. The banner is then blank but still
    // runs its time, so the manager gets its end call.
    m_icon->SetImage(caption ? GetIconManager()->GetImageByID(icon) : nullptr);
    m_name->setText(gui::fromWide(name));
    m_caption->setText(caption ? gui::fromWide(StringText(caption)) : gui::String());
}

void CNewItemAndSkillEffectDlg::HandleWindowUpdata(const CEGUI::UpdateEventArgs& update)
{
    if (m_idle)
        return;
    // Taken before the clock moves on, so the frame that passes 0.4 seconds still sets the final
    // place.
    const bool wasSliding = m_seconds < kSlideSeconds;
    m_seconds += update.d_timeSinceLastFrame;
    if (wasSliding)
        RefreshPos();
    if (m_seconds > kBannerSeconds) {
        // Set before the call, so that a banner started from within it isn't marked idle
        // afterwards.
        m_idle = true;
        GetGameUIManager()->EndNewItemAndSkillEffect(m_itemId, m_skillId);
    }
}

void CNewItemAndSkillEffectDlg::RefreshPos()
{
    gui::Window& window = *GetWindow();
    // From the right edge to the middle: a window 200 wide on a screen of 800 goes 500 to the
    // left, from 800 to 300.
    const float way = (window.getRootContainerSize().d_width + window.getPixelSize().d_width) / 2;
    // Starts slowly and gains speed: after half the time only about 0.29 of the way is done.
    const float share = 1 - std::cos(std::min(m_seconds / kSlideSeconds, 1.f) * std::numbers::pi_v<float> / 2);
    window.setXPosition({1, -way * share});
}
