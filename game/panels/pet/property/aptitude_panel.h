#pragma once

#include "game/panels/pet/kit/pet_fields.h"

/// The part of the property panel that shows a pet's aptitudes, score and skills.
class CPetAptitudeDlg : public ui::WindowOwner {
public:
    /// Once the property panel's layout is there.
    void OnCreate(const gui::String& layout);

    void SetCurrentPet(int key);
    /// Only for the current pet.
    void UpdataSkill(int key);
    /// The same, when the server has changed them.
    void followSkills(int key);
    /// Marks a new skill of the fighting pet, if that is the current one, until the skill is tapped or redrawn.
    void AddSkillBoxEffect(int skillId);

private:
    void UpdataData();
    void unmark();
    void HandleShowSkillTips(int index);
    void HandlePetIdolBtnClick();
    void HandleIllustrationBtnClick();

    PetAptitudeRows m_aptitudes{this, "PetAppitudeDlg/#"};
    ui::Child<> m_rootBone{this, "PetAppitudeDlg/xuemaidir"};
    ui::Child<> m_carryLevel{this, "PetAppitudeDlg/takelevel"};
    ui::Child<> m_battleLevel{this, "PetAppitudeDlg/level"};
    ui::Child<> m_life{this, "PetAppitudeDlg/life"};
    ui::Child<> m_score{this, "PetAppitudeDlg/grade1"};
    ui::Child<> m_grade{this, "PetAppitudeDlg/grade2"};
    ui::Child<> m_idol{this, "PetAppitudeDlg/Back2/Book1", gui::Window::EventMouseClick,
                       &CPetAptitudeDlg::HandlePetIdolBtnClick};
    ui::Button m_catalogue{this, "PetAppitudeDlg/Back2/Field", &CPetAptitudeDlg::HandleIllustrationBtnClick};
    PetSkillBoxes m_skills{this, "PetAppitudeDlg/Skill", 1, gui::Window::EventMouseClick,
                           &CPetAptitudeDlg::HandleShowSkillTips};

    int m_key = -1;
    std::optional<int> m_markedBox;
};
