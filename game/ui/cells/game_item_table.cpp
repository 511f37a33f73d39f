/*
 * Fronts an item table whose cells carry items as user data. SetItemTable prepares the cells with
 * a type mask and a click handler. The other methods reach a cell by index through GetCell, so the
 * checks for a missing table or cell sit in few places. A tap arrives in one of the static
 * handlers, which read the item or its base id from the tapped window alone and pass it to the
 * shared tooltip dialog.
 */
#include "game/ui/cells/game_item_table.h"

#include "app/script/calls.h"
#include "game/battle/battle.h"
#include "game/role/items/role_item.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/window/window_extras.h"
#include "protocol/item_records.h"
#include "ui/effects/ui_effects.h"

using gui::ItemCell;

namespace {

gui::Window* tappedWindow(const gui::EventArgs& args)
{
    const auto* tap = dynamic_cast<const gui::WindowEventArgs*>(&args);
    return tap ? tap->window : nullptr;
}

// A cell can also sit outside a bag, as those of ItemView do. Then the cast of the parent gives
// null and the lock doesn't count.
bool isLockedBagCell(const ItemCell& cell)
{
    const auto* table = dynamic_cast<const gui::ItemTable*>(cell.getParent());
    return cell.IsLock() && table && table->GetType() == kestal::gsp::item::BagTypes::BAG;
}

} // namespace

void CGameItemTable::SetItemTable(gui::ItemTable* table, int rows, int columns, bool haveSelectedState)
{
    // Must run while m_table still names the table before, since DestroyAllCell works on m_table.
    DestroyAllCell();
    m_table = table;
    if (!table)
        return;
    // With no rows first, the cells are made once, and anew even if the size is the same.
    table->SetRowCount(0);
    table->SetColCount(std::max(columns, 0));
    table->SetRowCount(std::max(rows, 0));
    // The cells are new at this point, so each gets the click handler once. A second subscription
    // would show the tooltip twice for a tap.
    for (ItemCell* cell : table->cells()) {
        cell->SetHaveSelectedState(haveSelectedState);
        cell->SetCellTypeMask(kItemCell);
        cell->subscribeEvent(gui::Window::EventMouseClick, HandleShowTootips);
    }
}

int CGameItemTable::GetCellCount() const
{
    return GetTable() ? static_cast<int>(GetTable()->cells().size()) : -1;
}

void CGameItemTable::SetVisible(bool visible)
{
    if (GetTable())
        GetTable()->setVisible(visible);
}

ItemCell* CGameItemTable::GetCell(int index) const
{
    return GetTable() ? GetTable()->GetCell(index) : nullptr;
}

ItemCell* CGameItemTable::GetCellByItem(const CRoleItem* item) const
{
    // The test for a null item is needed because GetItem gives null for an empty cell too, and the
    // first such cell would match. Without a table the count is -1 and the loop doesn't run.
    for (int index = 0; item && index < GetCellCount(); ++index)
        if (GetItem(index) == item)
            return GetCell(index);
    return nullptr;
}

gui::Window* CGameItemTable::GetCellAtPoint(const gui::Vector2f& point) const
{
    return GetTable() ? GetTable()->GetCellAtPoint(point) : nullptr;
}

ItemCell* CGameItemTable::AddCell(int index)
{
    // The type mask and the click handler that SetItemTable gives its cells aren't set here.
    return GetTable() && index >= 0 ? GetTable()->AddCell(index) : nullptr;
}

void CGameItemTable::DelCell(int index)
{
    if (GetTable())
        GetTable()->DestroyCell(index);
}

void CGameItemTable::DestroyAllCell()
{
    if (GetTable())
        GetTable()->DestroyAllCell();
}

int CGameItemTable::GetCellType(int index) const
{
    const ItemCell* cell = GetCell(index);
    const int kinds = cell ? cell->GetCellTypeMask() & 0b111 : 0;
    // Keeps the lowest set bit: a mask of 6 (110) gives 2, and 5 (101) gives 1. A mask of 8 is cut
    // to 0 by the line above and stays 0.
    return kinds & -kinds;
}

bool CGameItemTable::AddItem(CRoleItem* item, int index)
{
    // The answer tells whether the cell exists, not whether an item went in: a null item takes the
    // user data from the cell and still gives true.
    ItemCell* cell = GetCell(index);
    if (cell && item)
        item->AttachTo(*cell);
    else if (cell)
        cell->setUserData(nullptr);
    return cell != nullptr;
}

CRoleItem* CGameItemTable::GetItem(int index) const
{
    // The user data is read as an item only when the mask says it is one. A type other than 0 also
    // proves that the cell exists, so it can be dereferenced.
    return GetCellType(index) == kItemCell ? itemIn(*GetCell(index)) : nullptr;
}

void CGameItemTable::SetImage(int index, const gui::String& imageset, const gui::String& image)
{
    if (ItemCell* cell = GetCell(index))
        cell->SetImage(imageset, image);
}

void CGameItemTable::SetText(int index, const gui::String& text, ItemCell::ItemCellTextType type)
{
    if (ItemCell* cell = GetCell(index))
        cell->SetTextUnitText(text, type);
}

void CGameItemTable::ShowItemTips(const CRoleItem* item, float x, float y)
{
    CToolTipsDlg::GetSingletonDialog()->SetTipsItem(item, x, y, false);
}

void CGameItemTable::SetTipsButtonVisible(bool visible)
{
    CToolTipsDlg::GetSingletonDialog()->SetButtonsVisible(visible);
}

bool CGameItemTable::HandleShowTootips(const gui::EventArgs& args)
{
    auto* cell = dynamic_cast<ItemCell*>(tappedWindow(args));
    if (isInBattle() || !cell || !(cell->GetCellTypeMask() & kItemCell))
        return true;
    // The script is called for a locked bag cell even when it is empty, which is why this comes
    // before the test for an item.
    if (isLockedBagCell(*cell))
        CallScriptFunction("UseItemHandler.quickUnlockBag");
    const CRoleItem* item = itemIn(*cell);
    if (!item)
        return true;

    const gui::Vector2f at = gui::of(cell).GetScreenPos();
    ShowItemTips(item, at.d_x, at.d_y);
    // The buttons follow the tapped cell's own setting, which ItemView::show takes from the item.
    SetTipsButtonVisible(cell->isBtnVisible());
    // The highlight lasts until the first tap that shows the tooltip. The next tap finds no flood
    // light and leaves the cell's look alone.
    if (cell->HasFloodLight()) {
        cell->SetHaveSelectedState(false);
        ui::removeEffects(*cell);
        cell->SetFloodLight(false);
    }
    return true;
}

bool CGameItemTable::HandleShowTootipsWithItemID(const gui::EventArgs& args)
{
    if (const gui::Window* window = tappedWindow(args); window && !isInBattle()) {
        const gui::Vector2f at = gui::of(*window).GetScreenPos();
        CToolTipsDlg::GetSingletonDialog()->RefreshItemTipsByBaseID(static_cast<int>(window->getID()), at.d_x, at.d_y);
    }
    return true;
}
