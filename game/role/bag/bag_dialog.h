#pragma once

#include "game/role/bag/bag_label.h"
#include "game/role/bag/equip_dialog.h"
#include "game/role/items/item_cells.h"
#include "game/ui/cells/game_item_table.h"
#include "gui/window/gestures.h"
#include "ui/kit/tab_page.h"

#include <CEGUI/widgets/TabControl.h>

/// The main bag in pages, the quest bag and the worn equipment. The items draw themselves into its cells; it turns
/// touches into the item manager's actions. It is made when the world opens, and closing only hides it.
class CMainPackDlg : public TabPage<CMainPackDlg, CMainPackLabelDlg> {
public:
    enum DialogState : int {
        eNormal = 0,
        eNormalToo = 1,
        eAllForSale = 2,
        eChoosingRepair = 3,
        eCarrying = 4,
        eNoneForSale = 5,
        eUsingTaskItem = 7,
        eCarryingToo = 8,
        eNoUsing = 9,
        eNoTidying = 10,
        eChoosingFlyFlag = 11,
        eTidyingAllowed = 12,
    };

    // The dialog as a whole: bag_dialog.cpp.
    CMainPackDlg();
    void OnCreate() override;
    void OnClose() override;
    void SetVisible(bool visible) override;
    void DestroyDialog() override;

    void SetMoneyBackFlash(bool on);
    void OnBattleBegin() { m_tidy->disable(); }
    void OnBattleEnd() { m_tidy->enable(); }

    /// The server's word on the one-time hints; a hand shows how to swipe until the player has done it.
    void TipInfoFlag(const std::map<int, int>& finishedTips);
    void TipFinish();

    void UpdateEquipTotalScore() { m_equipment.UpdateEquipTotalScore(); }
    void UpdataModel() { m_equipment.UpdataModel(); }
    void OnAwakeStateUpdate(int mask) { m_equipment.OnAwakeStateUpdate(mask); }
    static bool IsEquip(int itemType) { return CEquipDialog::IsEquip(itemType); }
    static void HandleEquipShiftClickItem(const CRoleItem& item) { CEquipDialog::HandleShiftClickItem(item); }
    void HandleUnequip(CRoleItem& item) { m_equipment.Unequip(item); }

    // Its pages: bag_pages.cpp. Null for a place that it has no cell for.
    gui::ItemCell* GetItemCellByPos(int position, int bag) const;
    const CGameItemTable* GetItemTableByPos(int position, int bag) const;
    gui::ItemCell* GetEquipItemCellByPos(int slot) const { return m_equipment.GetCell(slot); }
    /// All 0 for a window that is none of its cells.
    stObjLocation GetCellLoc(const gui::Window& cell) const;
    /// -1 when the bag is full.
    int GetFirstEmptyCell() const;
    /// Pages count from 1 here.
    bool IsPageFull(int page) const;
    void ExpendPackCapacity();
    void SetQuestTabSelected();
    /// Turns to the page that holds that kind of item.
    void SetItemPageSelected(int baseId);
    void SwitchTab(bool forward);

    // Marks on equipment that would fill an empty slot: bag_marks.cpp.
    void AddEquipEffect();
    void RemoveEquipEffect(int key);
    void RemoveAllEquipEffect();
    bool IsEquipEffectLeft() const;

    // What touches mean: bag_touches.cpp.
    DialogState GetDialogType() const { return m_state; }
    void SetDialogType(DialogState state);
    /// An item is in use, or waits for the one that it shall be used on. Hiding the bag ends such a choice.
    void BeginUseItem(CRoleItem& item, DialogState state);
    void EndUseTaskItem();
    bool IsUsing(const CRoleItem& item) const { return m_itemInUse.lock().get() == &item; }
    void HandleUseItem(CRoleItem& item);
    void HandleRightClickItem(CRoleItem& item);
    void HandleSpliteItem(CRoleItem& item);
    /// Moves the dragged item to that tab's page, or shows the page if it is full.
    void MoveItemOnClickTabBtn(gui::Window& tabButton);

private:
    static constexpr int kMostPages = 5;
    static constexpr int kSwipeTip = 1;

    void showMoney();
    void showYuanbao();
    void HandleTidyBtnClick();
    void openRepairShop();
    void openSale();
    void HandleShow();
    void HandleHide();

    void fitPages();
    void addTable(CGameItemTable& wrapper, stObjLocation first, gui::ItemTable* table = nullptr);
    /// Those of the main bag up to a position. Scripts may have destroyed some.
    std::vector<gui::ItemCell*> cellsBefore(int end) const;
    std::vector<gui::ItemCell*> usableCells() const { return cellsBefore(m_capacity); }
    int selectedTab() const { return static_cast<int>(m_tabs->getSelectedTabIndex()); }
    void glowExpansionsIfFull();

    void allowDragging(gui::ItemCell& cell);
    void HandleTableClick(const gui::MouseEventArgs& press);
    void useOnTarget(CRoleItem* target);
    void HandleTableDoubleClick(const gui::MouseEventArgs& tap);
    void HandleLongPressBegan(gui::ItemCell& cell);
    void HandleLongPressEnded(const gui::ItemCell& pressed);
    void HandleSwipe(const gui::GestureEventArgs& swipe);

    Child<CEGUI::TabControl> m_tabs{this, "MainPackDlg/tabpanle"};
    Child<gui::ItemTable> m_firstTable{this, "MainPackDlg/tabpanle/Table1"};
    Child<> m_money{this, "MainPackDlg/money"};
    Child<> m_moneyCaption{this, "MainPackDlg/money1"};
    Child<> m_moneyBack{this, "MainPackDlg/Back3"};
    Child<> m_yuanbao{this, "MainPackDlg/yuanbao"};
    Child<> m_handPlace{this, "MainPackDlg/effcetshouzhi"};
    Button m_tidy{this, "MainPackDlg/tidy", &CMainPackDlg::HandleTidyBtnClick};
    Button m_shop{this, "MainPackDlg/tidy2", &CMainPackDlg::openRepairShop};
    Button m_sell{this, "MainPackDlg/tidy1", &CMainPackDlg::openSale};
    CEquipDialog m_equipment;

    std::vector<CGameItemTable> m_pages;
    CGameItemTable m_questPage;
    int m_capacity = 0;
    ui::WindowRef m_selectedQuestCell;

    DialogState m_state = eNormal;
    ItemRef m_itemInUse;
    /// The finger that is down has picked an item up, and so doesn't swipe.
    bool m_fingerCarried = false;
    std::optional<int> m_tidiedAt;

    bool m_wantsSwipeHint = false;
    bool m_swipeTipFinished = false;
    bool m_swiped = false;
    ui::EffectRef m_hand;
};
