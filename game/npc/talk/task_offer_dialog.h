#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// Tells of the task that using an item would begin, and uses it if the player accepts.
class CFenghuolingDlg : public CSingletonDialog<CFenghuolingDlg> {
public:
    CFenghuolingDlg() : CSingletonDialog("npcspecialdialog.layout") {}
    void OnCreate() override;

    /// A task has the base id of its item.
    void SetItem(int taskId, int itemKey);

private:
    void HandleAcceptBtnClicked();

    Button m_accept{this, "npcspecialdialog/back/taskinfo/ok", &CFenghuolingDlg::HandleAcceptBtnClicked};
    Child<> m_head{this, "npcspecialdialog/icon"};
    Child<> m_name{this, "npcspecialdialog/name"};
    Child<gui::RichEditbox> m_text{this, "npcspecialdialog/RichEditBox"};
    Child<gui::ItemCell> m_rewardCell{this, "npcspecialdialog/back/taskinfo/item1"};
    Child<> m_reward{this, "npcspecialdialog/back/taskinfo/name1"};

    int m_itemKey = 0;
};
