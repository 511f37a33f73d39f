#pragma once

#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"

class TipsText;

/// What the training panel says of a skill that the table has: its level, costs and description, and what the role
/// lacks to use it.
void describeSkillInTraining(TipsText& text, int skillId);

/// Explains one of the role's skills: its level and costs, and what the role lacks to use it.
class CAcupointSkillTipsDlg : public CSingletonDialog<CAcupointSkillTipsDlg> {
public:
    CAcupointSkillTipsDlg();
    void OnCreate() override;

    /// Beside the point; when pinned, centred with a close button. A level above 0 is described in place of the
    /// role's own, and pins it too. An unknown skill hides it.
    void RefreshAcupointSkillTips(int skillId, float x, float y, int level, bool pinned);

private:
    Child<> m_name{this, "SkillTips/name"};
    Child<> m_icon{this, "SkillTips/icon"};
    Child<gui::RichEditbox> m_box{this, "SkillTips"};
    Button m_close{this, "SkillTips/closebtn", &CAcupointSkillTipsDlg::OnClose};
};

/// Explains an acupoint at the pointer, and what the role lacks for its next level.
class CAcupointTipsDlg : public CSingletonDialog<CAcupointTipsDlg> {
public:
    CAcupointTipsDlg();
    void OnCreate() override;
    void RefreshAcupointTips(int acupointId);

private:
    Child<> m_name{this, "AcupointTips/name"};
    Child<> m_level{this, "AcupointTips/level"};
    Child<gui::RichEditbox> m_box{this, "AcupointTips"};
};
