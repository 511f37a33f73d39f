#pragma once

#include "game/role/notify.h"
#include "game/ui/cells/game_item_table.h"
#include "ui/framework/dialog.h"

#include <CEGUI/widgets/TabControl.h>

/// The first page of the bag, and the quest bag, with those items enabled that the character or the pet may use in
/// this battle. A press on one hides the bag and asks for a target. Scripts open it; the battle's end closes it.
class CBattleBagDialog : public CSingletonDialog<CBattleBagDialog>, public CItemNumChangeNotify {
public:
    CBattleBagDialog() : CSingletonDialog("BattleBag.layout") {}
    void OnCreate() override;

    void OpenDialogByPet() { UpdateItemCellState(false); }
    /// Chooses the user, and sets all cells anew.
    void UpdateItemCellState(bool forCharacter);
    void OnItemNumChangeNotify(const ItemIDParameter& item) override;

private:
    void InitTableItem(const CGameItemTable& table, int bag) const;
    void SetCellItem(gui::ItemCell& cell, CRoleItem& item) const;
    bool mayUse(const CRoleItem& item) const;
    bool HandleTableClick(const gui::WindowEventArgs& press);
    void HandleCancelClicked() { SetVisible(false); }

    Child<> m_defaultText{this, "BattleBag/DefaultText"};
    Child<CEGUI::TabControl> m_tabs{this, "BattleBag/TC"};
    Child<gui::ItemTable> m_itemTable{this, "BattleBag/ItemTable", gui::ItemTable::EventTableClick,
                                      &CBattleBagDialog::HandleTableClick};
    Child<gui::ItemTable> m_questTable{this, "BattleBag/QuestItem", gui::ItemTable::EventTableClick,
                                       &CBattleBagDialog::HandleTableClick};
    Button m_close{this, "BattleBag/MainWindow/Close", &CBattleBagDialog::HandleCancelClicked};
    CGameItemTable m_items;
    CGameItemTable m_questItems;
    bool m_forCharacter = true;
};
