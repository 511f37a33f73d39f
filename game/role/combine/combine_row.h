#pragma once

#include "game/role/items/role_item.h"
#include "game/role/notify.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// A stack of the main bag as a row of a list; it follows the stack's count.
class CItemcommoncellDlg : public CDialog, public CItemNumChangeNotify {
public:
    CItemcommoncellDlg(gui::Window& list, CRoleItem& item, const std::function<void()>& onTap);

    int GetKey() const { return m_key; }
    void SetSelected(bool selected);
    /// Rows count from 0.
    void MoveToRow(int row);
    void OnItemNumChangeNotify(const ItemIDParameter& changed) override;

private:
    void SetItem(const CRoleItem& item);

    Child<> m_back{this, "itemcommoncell/back"};
    Child<> m_name{this, "itemcommoncell/back/name"};
    Child<> m_info{this, "itemcommoncell/back/info"};
    Child<gui::ItemCell> m_cell{this, "itemcommoncell/back/item"};
    int m_key;
};
