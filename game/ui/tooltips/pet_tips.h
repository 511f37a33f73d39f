#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "gui/widgets/cells/skill_box.h"
#include "protocol/pet_records.h"
#include "ui/framework/dialog.h"

#include <list>

/// Explains a pet's skill beside a point of the screen; a coordinate of 0 centres it on that axis.
class CPetSkillTipsDlg : public CSingletonDialog<CPetSkillTipsDlg> {
public:
    CPetSkillTipsDlg();
    void OnCreate() override;

    /// An unknown skill hides it.
    void ShowPetSkillTips(int skillId, float x, float y);
    /// For a skill that ends at that server time.
    void ShowPetTimeSkillTips(int skillId, int64_t expiry, float x, float y);
    /// The one of the two that fits the box's skill, beside the box.
    static void ShowFor(const gui::SkillBox& box);
    static std::wstring LeftTimeToString(int64_t milliseconds);

private:
    void show(int skillId, std::optional<int64_t> expiry, gui::Vector2f point);

    Child<> m_name{this, "PetSkillTips/name"};
    Child<gui::ItemCell> m_icon{this, "PetSkillTips/icon"};
    Child<gui::RichEditbox> m_box{this, "PetSkillTips"};
};

/// The part of the pet eggs' dialog that shows a pet. That dialog owns it, and calls `OnCreate` in its own.
class CPetTipsDlg : public ui::WindowOwner {
public:
    using Tips = kestal::gsp::pet::PetEgg::PetTipsOctets;

    void OnCreate();
    void initPetProperty();
    /// An unknown pet changes nothing. `skills` stand in for those of the tips.
    void ShowPetTips(const Tips& tips, const std::list<int>* skills = nullptr);
    void RefreshSkill(const std::list<int>& skills);

private:
    void HandleSkillBtnClicked(int index) { CPetSkillTipsDlg::ShowFor(*m_skills[index]); }

    ui::Child<> m_name{this, "PetBoxDlg/petinfo/name"};
    ui::Child<> m_growth{this, "PetBoxDlg/petinfo/num121"};
    ui::Children<gui::Window, 12> m_numbers{this, "PetBoxDlg/petinfo/num", 1};
    ui::Children<gui::SkillBox, 4> m_skills{
        this,
        {"PetBoxDlg/petinfo/skill", "PetBoxDlg/petinfo/skill1", "PetBoxDlg/petinfo/skill2", "PetBoxDlg/petinfo/skill3"},
        gui::Window::EventMouseClick,
        &CPetTipsDlg::HandleSkillBtnClicked};
    int m_usableBoxes = 0;
};
