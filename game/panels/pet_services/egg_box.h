#pragma once

#include "app/session/awaited.h"
#include "game/panels/pet_services/egg.h"
#include "game/ui/tooltips/pet_tips.h"
#include "ui/framework/dialog.h"

#include <map>

/// A visit to a pet island: the player breaks a few of twelve eggs, and draws a pet from them. It can't be closed
/// while one may still be broken.
class CZaDanDlg : public CSingletonDialog<CZaDanDlg> {
public:
    using EggSkills = std::list<kestal::gsp::pet::RefreshEggPetSkill>;

    CZaDanDlg();
    void OnCreate() override;

    // What the server says. Eggs count from 1.
    void OpenDlg(int eggsLeft, const std::map<int, kestal::gsp::pet::PetEgg::EggPet>& opened, int island);
    void SetOpenPetInfo(int number, const ZaDanUnit::Tips& pet);
    void RefreshSkills(EggSkills skills);

    bool IsAllDrew() const { return std::ranges::all_of(m_eggs, &ZaDanUnit::isDrawn); }

private:
    static constexpr int kEggCount = 12;

    /// Also when new eggs are paid for and on their way.
    bool mayBreakEggs() const { return m_eggsLeft > 0 || m_newEggs.isWaiting(); }
    void HandleCloseBtnClick() override;
    void CloseZadan();

    void HandleMouseClickUnit(ZaDanUnit& egg);
    void OnClickPetUnit(ZaDanUnit& egg);
    /// Also shows its pet, if it has one. Null selects none.
    void select(ZaDanUnit* egg);
    void UpdataLeftOpenTimes();

    void RequestSelectPet();
    void notePets();
    void HandleDeductAllSkillBtnClicked();
    void HandleAgainBtnClicked();

    std::deque<ZaDanUnit> m_eggs;
    Child<> m_number{this, "PetBoxDlg/Back/Number"};
    Button m_draw{this, "PetBoxDlg/Back/OK", &CZaDanDlg::RequestSelectPet};
    Button m_newSkills{this, "PetBoxDlg/get", &CZaDanDlg::HandleDeductAllSkillBtnClicked};
    Button m_again{this, "PetBoxDlg/again", &CZaDanDlg::HandleAgainBtnClicked};
    CPetTipsDlg m_tips;

    ZaDanUnit* m_selected = nullptr;
    int m_petCount = 0; ///< of those the role carries
    int m_eggsLeft = 0;
    int m_island = 0;
    app::Awaited m_newEggs;
    /// They stand in for the skills that the pets came with.
    EggSkills m_skills;
};
