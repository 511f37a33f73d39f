#pragma once

#include "engine/base/timer.h"
#include "game/role/cards/item_card.h"
#include "game/role/items/role_item.h"
#include "game/role/notify.h"
#include "gui/widgets/cells/item_cell.h"

/// Offers to put on an equipment of the main bag that is better than the worn one.
class CEquipReplaceDialog : public ItemCard, public CItemDelNotify, private Lorivane::ITimer {
public:
    /// How many cards have been made.
    static inline int s_iCount = 0;

    static CEquipReplaceDialog* newInstance();
    /// On a new card, unless one offers the item already.
    static void Offer(CRoleItem& item);

    void AddOneReplaceEquip(CRoleItem& item);
    /// While it offers an item, it asks first.
    void OnClose() override;
    void OnItemDelNotify(const ItemIDParameter& gone) override;

private:
    CEquipReplaceDialog() : ItemCard("equipchangecard.layout") {}
    void OnCreate() override;
    void OnTimer() override { OnClose(); }
    void HandleEquipItem();
    void HandleShowTooltips();
    void HandleConfirmCloseDialog();

    Child<> m_card{this, "equipchangecard", gui::Window::EventMouseClick, &CEquipReplaceDialog::HandleEquipItem};
    Child<gui::ItemCell> m_cell{this, "equipchangecard/item", gui::Window::EventMouseClick,
                                &CEquipReplaceDialog::HandleShowTooltips};
    Child<> m_name{this, "equipchangecard/name"};
    Child<> m_info{this, "equipchangecard/info"};
    Button m_equip{this, "equipchangecard/ok", &CEquipReplaceDialog::HandleEquipItem};
    int m_key = 0; ///< 0 once the item has left the bag
};
