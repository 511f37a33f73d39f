#pragma once

#include "gui/widgets/progress_bars.h"
#include "ui/effects/ui_effects.h"
#include "ui/framework/dialog.h"

/// The portraits of the role and its fighting pet in the corner of the main screen, with bars that move towards their
/// values. Bars at rest cost no redraw.
class CPetAndUserIcon : public CSingletonDialog<CPetAndUserIcon> {
public:
    CPetAndUserIcon() : CSingletonDialog("PetAndUserIcon.layout", 0) {}
    void OnCreate() override;

    void OnBattleEnd() { updateReminders(); }

    void SetVipLevel(int level);
    void SetVipBtnVisable(bool visible) { m_vip->setVisible(visible); }
    /// The mark that other players are hidden.
    void SetHideIcon(bool visible) { m_hideMark->setVisible(visible); }

    /// The pet's portrait glows until it has been tapped.
    void AddPetIconEffect(int skill);
    void CheckPetHaveNewSkill() { ui::removeEffect(m_petGlow.get()); }
    /// The role's portrait glows until it has been tapped.
    void AddCharIconEffect();
    void EndOpenPetDlgGuide();
    void EndOpenCharacterGuide();
    /// The bar fills again from empty.
    void UpdateUserExpWhenLevelUp() { m_exp->setProgress(0); }

private:
    using Bar = CEGUI::ProgressBar;

    void UpdateUserData();
    void UpdateUserExp();
    void UpdateUserIcon();
    void UpdatePetIcon();
    void UpdateBattlePetState();
    void UpdateBattlePetData();
    void updateReminders();
    void OnBattleBegin();

    void HandleUpdateWindow();
    void HandleHpChange();
    void HandleMpChange();
    void HandlePetHpChange();
    void HandleUserIconClick();
    void HandlePetIconClick(const gui::MouseEventArgs& click);
    void HandleVipClicked();

    Child<> m_head{this, "UserPeticon/userHead"};
    Button m_icon{this, "UserPeticon/userIcon", &CPetAndUserIcon::HandleUserIconClick};
    Child<> m_level{this, "UserPeticon/UserBack/Level"};
    Child<gui::ProgressBarTwoValue> m_hp{this, "UserPeticon/redBar", gui::ProgressBarTwoValue::EventProgressChanged,
                                         &CPetAndUserIcon::HandleHpChange};
    Child<Bar> m_mp{this, "UserPeticon/blueBar", Bar::EventProgressChanged, &CPetAndUserIcon::HandleMpChange};
    Child<Bar> m_anger{this, "UserPeticon/complaintBar"};
    Child<Bar> m_exp{this, "UserPeticon/RoleExpBar"};
    Child<> m_pointsReminder{this, "UserPeticon/userpoint"};
    Child<> m_levelReminder{this, "UserPeticon/levelup"};
    Button m_vip{this, "UserPeticon/userback/VIP", &CPetAndUserIcon::HandleVipClicked};
    Child<> m_hideMark{this, "UserPeticon/yincang"};

    Child<> m_petHead{this, "UserPeticon/PetHead"};
    Child<> m_petIcon{this, "UserPeticon/PetIcon", gui::Window::EventMouseClick, &CPetAndUserIcon::HandlePetIconClick};
    Child<> m_petLevel{this, "UserPeticon/PetBack/Level"};
    Child<Bar> m_petHp{this, "UserPeticon/PredBar", Bar::EventProgressChanged, &CPetAndUserIcon::HandlePetHpChange};
    Child<Bar> m_petMp{this, "UserPeticon/PBlueBar"};
    Child<Bar> m_petExp{this, "UserPeticon/PExpBar"};

    int m_shownShape = -1;
    bool m_hasLevelReminder = true;
    ui::EffectRef m_hpRefill, m_mpRefill;
    ui::EffectRef m_hpWarning, m_mpWarning, m_petHpWarning;
    ui::EffectRef m_glow, m_petGlow;
};
