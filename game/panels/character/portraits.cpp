/*
 * Keeps two portraits and their bars in step with the role and its fighting pet. Data events
 * refresh texts, pictures and reminders, while HandleUpdateWindow() reads the current values on
 * each window update and moves the bars a step towards them. The health and mana bars of the role
 * and the health bar of the pet report each change of progress, and the low-value warnings hang on
 * that, so they follow what is drawn and not the value behind it. Effects are held in member
 * references, which tell whether one is already playing.
 */
#include "game/panels/character/portraits.h"

#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "config/pet.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/panels/character/character_label.h"
#include "game/panels/character/property_page.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/social/chat/chat.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/window/window_extras.h"
#include "ui/kit/bars.h"

namespace {

// A share of the whole bar for each window update: from empty to full takes about 33 updates.
constexpr float kBarStep = 0.03f;
constexpr float kLowShare = 0.3f;
/// Its skills are paid for with health.
constexpr int kSchoolWarnedEarly = 12;
constexpr float kEarlyLowShare = 0.5f;
constexpr int kFirstRemindedLevel = 10, kLastRemindedLevel = 30;

constexpr int kLowHpEffect = 10223, kLowMpEffect = 10225, kLowPetHpEffect = 10228;
constexpr int kHpRefillEffect = 10224, kMpRefillEffect = 10226;
constexpr int kNewPetSkillEffect = 10142, kPortraitEffect = 10188;
constexpr int kNotDuringBattleTip = 144879;

/// `of` is the role or a pet.
float shareOf(const auto& of, int attribute, int maximum)
{
    return ui::ratio(of.GetValue(attribute), of.GetValue(maximum));
}

// The share of full health that is out of reach until wounds heal: a maximum of 1000 limited to
// 800 gives 0.2.
float woundsOf(const stMainCharacterData& role)
{
    const int64_t most = role.GetValue(AttrType::MAX_HP);
    return ui::ratio(most - role.GetValue(AttrType::UP_LIMITED_HP), most);
}

// The tolerance is as wide as a step, so a moving bar lands on its target instead of swinging
// around it.
bool isWithinAStep(float value, float target)
{
    return std::abs(value - target) <= kBarStep;
}

// May be called on every update or change: while the reference holds an effect, no second one is
// stacked on top.
void keepPlaying(ui::EffectRef& effect, gui::Window& window, int effectId)
{
    if (!effect)
        effect = ui::playEffect(window, effectId, {.loops = true});
}

/// One step up or down, with an effect at the moving end.
void glide(auto& bar, float target, ui::EffectRef& effect, int effectId)
{
    // Arrival ends the effect. From 0.50 to 0.60 the bar shows 0.53, 0.56 and then 0.60, because
    // 0.59 is within a step; the fourth call comes in here.
    if (isWithinAStep(bar.getProgress(), target)) {
        ui::removeEffect(effect.get());
        return bar.setProgress(target);
    }
    // The sign of the distance gives the direction, so the same line serves healing and damage.
    const float next = bar.getProgress() + std::copysign(kBarStep, target - bar.getProgress());
    bar.setProgress(isWithinAStep(next, target) ? target : next);

    keepPlaying(effect, bar, effectId);
    // The effect is placed in screen pixels, so its position is worked out again after each step:
    // a bar 200 wide with its left edge at 100 and filled to 0.6 puts it at 220, halfway down the
    // bar.
    const gui::Rectf area = bar.getUnclippedOuterRect().get();
    if (effect)
        effect->SetLocation({static_cast<int>(area.left() + bar.getProgress() * area.getWidth()),
                             static_cast<int>(area.top() + area.getHeight() / 2)});
}

/// One step up; a bar above its target starts again from empty.
void fillUp(CEGUI::ProgressBar& bar, float target)
{
    float next = bar.getProgress();
    // A drop larger than a step goes to 0 first: from 0.9 to 0.2 the bar shows 0, then 0.03 and so
    // on up to 0.2. A smaller drop, such as 0.52 to 0.50, is set at once by the last line.
    if (!isWithinAStep(next, target))
        next = target < next ? 0 : next + kBarStep;
    bar.setProgress(isWithinAStep(next, target) ? target : next);
}

// Both comparisons are strict, so at exactly the limit a running warning keeps running and a
// missing one stays missing.
void warnBelow(float limit, auto& bar, ui::EffectRef& warning, int effectId)
{
    if (bar.getProgress() < limit)
        keepPlaying(warning, bar, effectId);
    else if (bar.getProgress() > limit)
        ui::removeEffect(warning.get());
}

} // namespace

void CPetAndUserIcon::OnCreate()
{
    // The pictures let the mouse through, since the clicks are handled by m_icon and m_petIcon.
    m_head->setMousePassThroughEnabled(true);
    m_petHead->setMousePassThroughEnabled(true);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CPetAndUserIcon::HandleUpdateWindow);
    CMainRoleDataManager& data = *GetMainRoleDataManager();
    listen(data.EventMainCharacterDataChange, &CPetAndUserIcon::UpdateUserData);
    listen(data.EventMainCharacterHpMpChange, &CPetAndUserIcon::UpdateUserData);
    listen(data.EventMainBattlerAttributeChange, &CPetAndUserIcon::UpdateUserData);
    listen(data.EventMainCharacterExpChange, &CPetAndUserIcon::UpdateUserExp);
    listen(data.EventBattlePetStateChange, &CPetAndUserIcon::UpdateBattlePetState);
    listen(data.EventPetNumChange, &CPetAndUserIcon::UpdateBattlePetState); // the fighter may come or go
    listen(data.EventBattlePetDataChange, &CPetAndUserIcon::UpdateBattlePetData);
    if (const auto battle = GetBattleManager())
        listen(battle->EventBeginBattle, &CPetAndUserIcon::OnBattleBegin);

    const stMainCharacterData& role = mainRole();
    // The bars start at their values, so the first updates do not make them climb from empty.
    m_hp->setProgress(shareOf(role, AttrType::HP, AttrType::MAX_HP));
    m_mp->setProgress(shareOf(role, AttrType::MP, AttrType::MAX_MP));
    m_anger->setProgress(shareOf(role, AttrType::SP, AttrType::MAX_SP));
    // A bar that stays empty tells of no change.
    HandleHpChange();
    HandleMpChange();
    UpdateUserData();
    UpdateBattlePetState();
    SetHideIcon(GetGameConfigManager()->GetConfigValue(L"wanjia") != 0);
}

void CPetAndUserIcon::UpdateUserData()
{
    // The wounded part jumps to its value. The health, mana and anger bars are left alone here, as
    // HandleUpdateWindow() moves them.
    m_hp->setReverseProgress(woundsOf(mainRole()));
    ui::setText(*m_level, std::to_string(mainRoleLevel()));
    UpdateUserExp();
    UpdateUserIcon();
}

void CPetAndUserIcon::UpdateUserExp()
{
    updateReminders();
    const float target = ui::ratio(mainRole().exp, mainRole().nexp);
    // A smaller share is taken as a new level: the bar is emptied here and HandleUpdateWindow()
    // fills it again. From 0.9 to 0.1 it shows 0, 0.03, 0.06 and 0.1.
    if (target < m_exp->getProgress())
        UpdateUserExpWhenLevelUp();
    else
        m_exp->setProgress(target);
    if (mainRole().nexp == 0)
        m_exp->setTooltipText({});
}

void CPetAndUserIcon::updateReminders()
{
    m_pointsReminder->setVisible(mainRoleAttribute(AttrType::POINT) >= 1);
    // Past level 30 the reminder is destroyed for good. The exchange clears the flag in the same
    // step, so this happens once and the test below no longer reaches the window.
    if (mainRoleLevel() > kLastRemindedLevel && std::exchange(m_hasLevelReminder, false))
        ui::destroyWindow(&*m_levelReminder);
    if (m_hasLevelReminder)
        m_levelReminder->setVisible(mainRoleLevel() >= kFirstRemindedLevel && mainRole().exp >= mainRole().nexp);
}

void CPetAndUserIcon::OnBattleBegin()
{
    m_levelReminder->hide();
    m_pointsReminder->hide();
}

void CPetAndUserIcon::UpdateUserIcon()
{
    // The exchange stores the new shape and returns the old one, so the picture is set again only
    // when they differ. The initial -1 makes the first call set it for a real shape.
    if (std::exchange(m_shownShape, mainRole().shape) != mainRole().shape)
        m_head->setProperty("Image", GetIconManager()->GetLittleHeadPathByShape(m_shownShape));
}

void CPetAndUserIcon::UpdatePetIcon()
{
    const stMainPetData* pet = fightingPet();
    if (!pet)
        return m_petHead->setProperty("Image", "set:MainControl image:Head");
    // A kind missing from the table leaves the previous picture in place.
    if (const auto* kind = petKindOf(pet->baseid))
        m_petHead->setProperty("Image", GetIconManager()->GetLittleHeadPathByShape(kind->modelid));
}

void CPetAndUserIcon::UpdateBattlePetState()
{
    const stMainPetData* pet = fightingPet();
    // These are set outright, because another pet's values are no movement of the old one's.
    // Without a pet they go to 0 and stay there, since HandleUpdateWindow() then skips them.
    m_petHp->setProgress(pet ? shareOf(*pet, AttrType::HP, AttrType::MAX_HP) : 0);
    m_petMp->setProgress(pet ? shareOf(*pet, AttrType::MP, AttrType::MAX_MP) : 0);
    m_petExp->setProgress(pet ? ui::ratio(pet->curexp, pet->nextexp) : 0);
    HandlePetHpChange(); // an empty bar tells of no change when its pet goes
    UpdateBattlePetData();
    UpdatePetIcon();
}

void CPetAndUserIcon::UpdateBattlePetData()
{
    const stMainPetData* pet = fightingPet();
    ui::setText(*m_petLevel, pet ? std::to_string(pet->GetLevel()) : "");
    if (!pet)
        for (const Child<Bar>* bar : {&m_petHp, &m_petMp, &m_petExp})
            (*bar)->setTooltipText({});
}

void CPetAndUserIcon::HandleUpdateWindow()
{
    // The targets are read afresh on each update, so a value that changes while a bar is moving
    // simply turns it towards the new one.
    const stMainCharacterData& role = mainRole();
    glide(*m_hp, shareOf(role, AttrType::HP, AttrType::MAX_HP), m_hpRefill, kHpRefillEffect);
    m_hp->setReverseProgress(woundsOf(role));
    glide(*m_mp, shareOf(role, AttrType::MP, AttrType::MAX_MP), m_mpRefill, kMpRefillEffect);
    fillUp(*m_exp, ui::ratio(role.exp, role.nexp));
    fillUp(*m_anger, shareOf(role, AttrType::SP, AttrType::MAX_SP));
    if (const stMainPetData* pet = fightingPet()) {
        fillUp(*m_petHp, shareOf(*pet, AttrType::HP, AttrType::MAX_HP));
        fillUp(*m_petMp, shareOf(*pet, AttrType::MP, AttrType::MAX_MP));
        fillUp(*m_petExp, ui::ratio(pet->curexp, pet->nextexp));
    }
}

void CPetAndUserIcon::HandleHpChange()
{
    // The school in kSchoolWarnedEarly is warned below half of its health, the others below 0.3.
    warnBelow(mainRole().school == kSchoolWarnedEarly ? kEarlyLowShare : kLowShare, *m_hp, m_hpWarning, kLowHpEffect);
}

void CPetAndUserIcon::HandleMpChange()
{
    warnBelow(kLowShare, *m_mp, m_mpWarning, kLowMpEffect);
}

void CPetAndUserIcon::HandlePetHpChange()
{
    // Without this test the emptied bar, being below 0.3, would raise a warning for a pet that is
    // not there.
    if (fightingPet())
        warnBelow(kLowShare, *m_petHp, m_petHpWarning, kLowPetHpEffect);
    else
        ui::removeEffects(*m_petHp);
}

void CPetAndUserIcon::HandleUserIconClick()
{
    if (isInBattle())
        return ChatTip(kNotDuringBattleTip);
    CCharacterLabelDlg::GetSingletonDialog()->Show(CCharacterLabelDlg::kProperties);
    // The glow goes only if the property page is really visible after Show(), so a click that did
    // not bring it up leaves the hint in place.
    if (const auto* page = CCharacterPropertyDlg::GetSingleton(); page && page->IsVisible())
        ui::removeEffect(m_glow.get());
}

void CPetAndUserIcon::HandlePetIconClick(const gui::MouseEventArgs& click)
{
    if (click.button != CEGUI::LeftButton)
        return;
    CheckPetHaveNewSkill();
    CallScriptFunction("PetLabel.Show");
}

void CPetAndUserIcon::HandleVipClicked()
{
    if (isInBattle())
        ChatTip(kNotDuringBattleTip);
    else
        CallScriptFunction("VipDialog.getInstanceAndShow");
}

void CPetAndUserIcon::SetVipLevel(int level)
{
    // The three states share one picture, so the button looks the same when hovered or pressed;
    // level 3 gives "vip3".
    for (const char* state : {"HoverImage", "NormalImage", "PushedImage"})
        m_vip->setProperty(state, "set:MainControl24 image:vip" + std::to_string(level));
}

void CPetAndUserIcon::AddPetIconEffect(int /*skill*/)
{
    // The skill plays no part: several new skills share one glow, which a left click on the
    // portrait ends.
    keepPlaying(m_petGlow, *m_petIcon, kNewPetSkillEffect);
}

void CPetAndUserIcon::AddCharIconEffect()
{
    keepPlaying(m_glow, *m_icon, kPortraitEffect);
}

void CPetAndUserIcon::EndOpenPetDlgGuide()
{
    gui::of(*m_petIcon).CheckGuideEnd(CEGUI::LeftButton);
}

void CPetAndUserIcon::EndOpenCharacterGuide()
{
    gui::of(*m_icon).CheckGuideEnd(CEGUI::LeftButton);
}
