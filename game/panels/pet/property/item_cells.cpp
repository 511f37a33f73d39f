/*
 * Shows the bag's items for pets page by page and hands a double tap to the panel as a click on
 * the item. Only item keys are kept between redraws, and they are gathered again when the bag
 * changes.
 */
#include "game/panels/pet/property/item_cells.h"

#include "game/panels/pet/property/property_dialog.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"

PetItemCells::PetItemCells(CPetPropertyDlg& panel)
    : m_cells(this, "PetPropertyDlg/Items/cell", 0, gui::ItemCell::EventCellDoubleClick,
              [&panel](const gui::MouseEventArgs& taps) {
                  gui::MouseEventArgs click = taps;
                  // HandleTableClick uses an item only on a right click, so the copied event is
                  // given that button.
                  click.button = CEGUI::RightButton; // which a finger lacks
                  panel.HandleTableClick(click);
              })
{
    bindWindows(panel.GetLayoutFileName());
    InitPetItems();
}

void PetItemCells::InitPetItems()
{
    GetRoleItemManager()->GetPetUseItemList(m_keys);
    m_pager.resize(static_cast<int>(m_keys.size()));
}

void PetItemCells::showPage()
{
    for (int index = 0; index < kCellCount; ++index) {
        gui::ItemCell& cell = *m_cells[index];
        const auto entry = m_pager.entryAt(index);
        // An item that has left the bag since the keys were gathered gives an empty cell.
        if (CRoleItem* item = entry ? bagItem(m_keys[*entry]) : nullptr)
            ItemView::show(cell, *item);
        else
            cell.Clear();
    }
}

void PetItemCells::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    if (item.bag == BagTypes::BAG)
        InitPetItems();
}
