#pragma once

#include "game/role/cards/item_card.h"
#include "game/role/notify.h"
#include "gui/widgets/cells/item_cell.h"

/// Offers to use a kind of item that has come into the bag, and follows its count. One card for each kind.
class CRemindUseItemDlg : public ItemCard, public CItemNumChangeNotify {
public:
    static bool IsRemindItem(int baseId);
    /// The kind's card, made if there is none.
    static CRemindUseItemDlg* NewInstance(int baseId);
    /// Null when there is none.
    static CRemindUseItemDlg* GetInstance(int baseId);
    /// Closes the kind's card if the last item is gone.
    static void CheckCloseDialog(int baseId);
    static void ClearAllDialog();

    void AddRemindItem(int baseId);
    void OnItemNumChangeNotify(const ItemIDParameter& changed) override;

private:
    CRemindUseItemDlg() : ItemCard("usetoremindcard.layout") {}
    void OnCreate() override;
    void OnBattleBegin() override;
    void HandleUseItem();
    void HandleShowTooltip();
    /// 0 when it is empty.
    int shownId() const { return static_cast<int>(m_cell->getID()); }

    Child<> m_card{this, "UseToRemindcard", gui::Window::EventMouseClick, &CRemindUseItemDlg::HandleUseItem};
    Child<gui::ItemCell> m_cell{this, "UseToRemindcard/item", gui::Window::EventMouseEntersSurface,
                                &CRemindUseItemDlg::HandleShowTooltip};
    Child<> m_name{this, "UseToRemindcard/name"};
    Button m_use{this, "UseToRemindcard/ok", &CRemindUseItemDlg::HandleUseItem};
    Button m_close{this, "UseToRemindcard/closed", &CRemindUseItemDlg::HandleCloseBtnClick};
};
