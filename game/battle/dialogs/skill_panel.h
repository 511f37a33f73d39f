#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/skill_box.h"
#include "ui/framework/dialog.h"

/// The skills of the one who is being commanded, in place of that one's command bar. A press on a skill shows its tip,
/// and a finger that is lifted there chooses it.
class CBattleSkillPanel : public CSingletonDialog<CBattleSkillPanel> {
public:
    CBattleSkillPanel() : CSingletonDialog("skilllist.layout") {}
    void OnCreate() override;
    void DestroyDialog() override;

private:
    static constexpr int kBoxCount = 6;

    void RefershSkills();
    /// The first empty box; -1 when there is none.
    int GetFreePos() const;
    void ShowSkill(bool visible);
    static void HandlePress(const gui::MouseEventArgs& press);
    void HandleTap(const gui::MouseEventArgs& tap);
    void HandleCancelClicked();

    Button m_cancel{this, "SkillList/back/cancel", &CBattleSkillPanel::HandleCancelClicked};
    Children<gui::SkillBox, kBoxCount> m_boxes{this, "SkillList/back/skill", 1, gui::SkillBox::EventOnClick,
                                               &CBattleSkillPanel::HandlePress};
    bool m_targeting = false;
};

/// Name and description of the skill under the finger.
class CBattleSkillTip : public CSingletonDialog<CBattleSkillTip> {
public:
    CBattleSkillTip() : CSingletonDialog("skilltipsdialog.layout") {}
    void OnCreate() override { m_name->setText({}); }

    /// One of the character's or of the pet's, whoever is being commanded.
    void SetSkill(int skillId);

private:
    void show(int skillId, const std::wstring& name, const std::wstring& description, bool endsLine);

    Child<> m_name{this, "skilltipsdialog/name"};
    Child<gui::RichEditbox> m_description{this, "skilltipsdialog/richeditbox"};
    Child<gui::SkillBox> m_icon{this, "skilltipsdialog/skill"};
};
