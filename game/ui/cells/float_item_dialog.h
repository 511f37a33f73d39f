#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

class CRoleItem;

/// The cell under the finger while an item is dragged. It is there, and empty, for as long as the role is in the world.
/// The static functions are safe without it.
class CFloatItemDlg : public CSingletonDialog<CFloatItemDlg> {
public:
    /// How many of the dragged item are being split off; 0 when the whole stack is dragged.
    static inline int splitItemNum = 0;
    static inline int m_iShortKeyBarIndex = 0;

    CFloatItemDlg() : CSingletonDialog("FloatItemDlg.layout") {}
    ~CFloatItemDlg() override { splitItemNum = m_iShortKeyBarIndex = 0; }
    void OnCreate() override;

    static gui::ItemCell* GetCell();
    /// The dragged item.
    static CRoleItem* GetUserData();
    static void SetUserData(CRoleItem* item, int kind);
    static void SetImageAddText(const CEGUI::Image* icon, int count);
    static void ResetCell();
    static void LeftClickFloatCell() { ResetCell(); }
    static void RightClickFloatCell() { ResetCell(); }

    /// Shows that many of the item under the finger.
    static void Carry(CRoleItem& item, int count);
    /// Ends the drag, and the item is no longer grey.
    static void PutBack();

private:
    Child<gui::ItemCell> m_cell{this, "FloatItemTable"};
};
