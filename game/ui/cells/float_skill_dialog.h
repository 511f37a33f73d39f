#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// The cell under the finger while a skill is dragged.
class CFloatSkillDlg : public CSingletonDialog<CFloatSkillDlg> {
public:
    CFloatSkillDlg() : CSingletonDialog("FloatSkillDlg.layout", 0) {}
    void OnCreate() override;

    /// A skill with a source other than 0 is dropped only after a question.
    void InputSkill(int skillId, bool showText, int source);
    void ClearSkill();
    void LeftClickFloatCell();
    void RightClickFloatCell() { ClearSkill(); }

private:
    int m_source = 0;
    int m_skillId = 0;
    Child<gui::ItemCell> m_cell{this, "FloatSkillCell"};
    Child<> m_text{this, "FloatSkillCell/Text"};
};
