#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// Slides in with a new item or skill. The GUI's manager feeds it from its queue, and closes it after the last.
class CNewItemAndSkillEffectDlg : public CSingletonDialog<CNewItemAndSkillEffectDlg> {
public:
    CNewItemAndSkillEffectDlg() : CSingletonDialog("ItemEffect.layout") {}
    void OnCreate() override;

    /// An item, or with an item id of 0 a skill.
    void StartPlayNewItemAndSkillEffect(int itemId, int icon, int count, const std::wstring& name, int skillId);
    bool IsIdle() const { return m_idle; }

private:
    void HandleWindowUpdata(const CEGUI::UpdateEventArgs& update);
    void RefreshPos();
    void show(int icon, const std::wstring& name, int caption);

    Child<gui::ItemCell> m_icon{this, "ItemBack/Item"};
    Child<> m_name{this, "ItemBack/Name"};
    Child<> m_caption{this, "ItemBack/Text"};
    int m_itemId = 0;
    int m_skillId = 0;
    float m_seconds = 0;
    bool m_idle = true;
};
