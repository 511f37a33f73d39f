/*
 * Links bag locations to the cells on screen and copies bag contents into the tables of other
 * dialogs. Dialogs first attach their cells or tables, which fills the location map that the
 * lookups read. Walks over a bag then have each item draw itself at a location, or record or drop
 * a mirror there. A mirror keeps the item's position and differs from the original in its table
 * type.
 */
#include "game/role/items/bag_walks.h"
#include "game/role/items/item_cells.h"
#include "gui/widgets/cells/item_table.h"

void CRoleItemManager::AttachCell(stObjLocation location, gui::ItemCell& cell)
{
    m_cells[location] = &cell;
}

void CRoleItemManager::AttachTable(stObjLocation first, gui::ItemTable& table)
{
    // Adds the cell's index to the first position: with a first position of 25, the cell with
    // index 3 is registered as 28.
    for (gui::ItemCell* cell : table.cells())
        AttachCell({first.position + cell->GetIndex(), first.tableType}, *cell);
}

gui::ItemCell* CRoleItemManager::GetItemCellByLoc(stObjLocation location) const
{
    const auto found = m_cells.find(location);
    return found == m_cells.end() ? nullptr : static_cast<gui::ItemCell*>(found->second.get());
}

gui::ItemTable* CRoleItemManager::GetItemTableByLoc(stObjLocation location) const
{
    const gui::ItemCell* cell = GetItemCellByLoc(location);
    return cell ? dynamic_cast<gui::ItemTable*>(cell->getParent()) : nullptr;
}

gui::ItemCell* CRoleItemManager::GetItemCellAtBag(int baseId) const
{
    const CRoleItem* item = GetItemByBaseID(baseId);
    return item ? GetItemCellByItem(*item) : nullptr;
}

gui::ItemCell* CRoleItemManager::GetItemCellAtQuestBag(int baseId) const
{
    const CRoleItem* item = GetItemByBaseID(baseId, false, BagTypes::QUEST);
    return item ? GetItemCellByItem(*item) : nullptr;
}

void CRoleItemManager::InitBagItem(int bag)
{
    for (const auto& [key, item] : itemsOf(bag))
        item->OnUpdate(item->GetLocation());
}

void CRoleItemManager::InitBattleBagItem()
{
    for (const auto& [key, item] : itemsOf(BagTypes::BAG))
        if (item->GetPosition() < kCellsPerPage)
            item->OnUpdate(item->GetLocation());
}

// Items without a mirror of this table type are untouched by a removal, so it can be repeated.
void CRoleItemManager::mirrorBag(int bag, int tableType, bool add)
{
    for (const auto& [key, item] : itemsOf(bag)) {
        const stObjLocation mirror{item->GetPosition(), tableType};
        add ? item->CopyTo(mirror) : item->RemoveMirrorItemLoc(mirror);
    }
}

void CRoleItemManager::AddOrRemovePackageItemMirrorLoc(int tableType, bool add)
{
    const bool ofQuestBag = tableType == TableType::kBattleQuestBag || tableType == TableType::kQuestMirror;
    mirrorBag(ofQuestBag ? BagTypes::QUEST : BagTypes::BAG, tableType, add);
}

void CRoleItemManager::AddOrRemoveEquipItemMirrorLoc(int tableType, bool add)
{
    mirrorBag(BagTypes::EQUIP, tableType, add);
}

void CRoleItemManager::AddOrRemovePackageItemMirrorLocForBattleBag(int tableType, bool add)
{
    for (const auto& [key, item] : itemsOf(BagTypes::BAG)) {
        const stObjLocation mirror{item->GetPosition(), tableType};
        // Adding also takes the mirror away from an item at position 25 or beyond, so an item that
        // has left the first page loses its old copy.
        add&& mirror.position < kCellsPerPage ? item->CopyTo(mirror) : item->RemoveMirrorItemLoc(mirror);
    }
}

void CRoleItemManager::CopyPackageItemToGivenBag(int tableType)
{
    mirrorBag(BagTypes::BAG, tableType, true);
}

void CRoleItemManager::InitTabCellLockState(gui::ItemTable& table, int locked)
{
    if (locked < 1 || locked > kCellsPerPage)
        return;
    // Locks the last cells of the page: 5 locks indexes 20 to 24. Cells locked earlier stay
    // locked, as nothing here unlocks them.
    for (int index = kCellsPerPage - locked; index < kCellsPerPage; ++index)
        if (gui::ItemCell* cell = table.GetCell(index))
            cell->SetLockState(true);
}

void CRoleItemManager::ClearBagItemSelectState()
{
    if (CRoleItem* selected = first(BagTypes::BAG, &CRoleItem::IsSelected))
        selected->SetSelected(false);
}
