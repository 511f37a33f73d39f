#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/skill_box.h"
#include "ui/framework/dialog.h"

/// Raises the role's acupoints and, on a second tab, its awake skills. A row's box has the id of what it shows, and
/// "id" below is either. The server decides every training.
class CAcupointLevelupDlg : public CSingletonDialog<CAcupointLevelupDlg> {
public:
    CAcupointLevelupDlg();
    void OnCreate() override;
    void OnClose() override;
    /// For the scripts' tab bar, which `OnClose` would close too.
    void CloseDialogForLable();

    /// Rows count from 1; one that is empty is ignored.
    void SelectAcupoint(int row);
    void OnAwakeStateUpdate(int state);
    /// Turns to the awake skills, whatever the awake state.
    void OnUseHuFu();

    // For the skill manager. A box is null when no row shows that acupoint or skill.
    /// Writes all rows anew. Chooses the first if there was none to choose before.
    void LoadSkills();
    void UpdateAcupointLevel(int id, int level);
    gui::SkillBox* RefreshImageButtonWhenLearnAcupoint(int acupoint);
    gui::SkillBox* GetSkillBoxByAcupointID(int acupoint) const;
    gui::SkillBox* GetSkillWindowBySkillID(int skill) const;

private:
    struct Row {
        Child<gui::SkillBox> box;
        Child<> name;
        Child<> level;

        Row(CAcupointLevelupDlg* owner, const std::string& box, const std::string& name, const std::string& level);
        int id() const { return static_cast<int>(box->getID()); }
        void showSkill(int id, int skill) const;
        void showLevel(int value, bool isFull) const;
        void setEnabled(bool enabled) const;
    };

    struct Tab {
        Child<> panel;
        std::deque<Row> rows;
        /// Kept while the other tab shows.
        const Row* chosen = nullptr;

        Tab(CAcupointLevelupDlg* owner, const char* panel);
        const Row* find(int id) const;
    };

    void RefreshGrays();
    void turnTo(Tab& tab);
    void select(int id);
    void UpdateCurrentSkill();
    void showCosts();
    void showAcupointCosts();
    void showAwakeCosts();
    void RefreshAcupointSkillTips(int skill);

    void handleBoxTap(const gui::WindowEventArgs& tap);
    void handlePanelTap(const gui::MouseEventArgs& tap);
    void train(bool asFarAsPossible);

    Tab m_acupoints{this, "SkillStudyDlg/left"};
    Tab m_awakeSkills{this, "SkillStudyDlg/left/SkillBack/juexingback"};
    Button m_toAcupoints{this, "SkillStudyDlg/left/SkillBack/imgbtn", [this] { turnTo(m_acupoints); }};
    Button m_toAwakeSkills{this, "SkillStudyDlg/left/SkillBack/imgbtn1", [this] { turnTo(m_awakeSkills); }};
    Button m_train{this, "SkillStudyDlg/yes", [this] { train(false); }};
    Button m_trainFully{this, "SkillStudyDlg/yesall", [this] { train(true); }};
    Child<> m_tipsTitle{this, "SkillStudyDlg/AcupointTips/name"};
    Child<gui::RichEditbox> m_tips{this, "SkillStudyDlg/AcupointTips"};
    Child<> m_expCost{this, "SkillStudyDlg/rightdown/num2"};
    Child<> m_exp{this, "SkillStudyDlg/rightdown/num3"};
    Child<> m_moneyCost{this, "SkillStudyDlg/rightdown/num4"};
    Child<> m_money{this, "SkillStudyDlg/rightdown/num5"};
    Child<> m_reserveMoney{this, "SkillStudyDlg/rightdown/num6"};

    Tab* m_tab = &m_acupoints;
    int m_selection = 0;
};
