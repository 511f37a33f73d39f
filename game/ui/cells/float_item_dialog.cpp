/*
 * Runs the cell that follows a dragged item. The static functions reach it through GetCell and do
 * nothing to it while the dialog does not exist. Carry starts a drag by ending any earlier one,
 * and PutBack ends it.
 */
#include "game/ui/cells/float_item_dialog.h"

#include "game/role/items/role_item.h"
#include "game/ui/cells/game_item_table.h"
#include "game/ui/cells/item_view.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"

namespace {

constexpr float kCornerFromFinger = 10;

} // namespace

void CFloatItemDlg::OnCreate()
{
    // The cell lies under the pointer, so it must let the pointer through to the window beneath.
    m_cell->setMousePassThroughEnabled(true);
    m_cell->SetBackGroundEnable(false);
    m_cell->setAlwaysOnTop(true);
    m_cell->disable();
    gui::of(*m_cell).setAllowModalState(true);
}

gui::ItemCell* CFloatItemDlg::GetCell()
{
    return GetSingleton() ? &*GetSingleton()->m_cell : nullptr;
}

CRoleItem* CFloatItemDlg::GetUserData()
{
    return GetCell() ? itemIn(*GetCell()) : nullptr;
}

void CFloatItemDlg::SetUserData(CRoleItem* item, int kind)
{
    gui::ItemCell* cell = GetCell();
    if (!cell)
        return;
    item ? item->AttachTo(*cell) : cell->setUserData(nullptr);
    cell->SetCellTypeMask(kind);
}

void CFloatItemDlg::SetImageAddText(const CEGUI::Image* icon, int count)
{
    if (gui::ItemCell* cell = GetCell()) {
        cell->SetImage(icon);
        ItemView::setCount(*cell, count);
    }
}

void CFloatItemDlg::ResetCell()
{
    if (gui::ItemCell* cell = GetCell())
        cell->Clear();
    // Cleared even without a cell, since both numbers are static and would otherwise leak into the
    // next drag.
    splitItemNum = m_iShortKeyBarIndex = 0;
}

void CFloatItemDlg::Carry(CRoleItem& item, int count)
{
    gui::ItemCell* cell = GetCell();
    if (!cell)
        return;
    // Also sets splitItemNum to 0, so a split count has to be set after Carry, not before.
    PutBack();
    SetUserData(&item, CGameItemTable::kItemCell);
    SetImageAddText(GetIconManager()->GetItemIconByID(item.GetIcon()), count);
    // Puts the corner 10 pixels left of and above the pointer: a pointer at 200, 150 gives 190,
    // 140.
    cell->setPosition(
        gui::pixels(gui::system().pointerPosition() - gui::Vector2f(kCornerFromFinger, kCornerFromFinger)));
    GetSingleton()->SetVisible(true);
}

void CFloatItemDlg::PutBack()
{
    // The item is known only through the cell, so it must be fetched before the cell is reset.
    if (CRoleItem* item = GetUserData())
        item->SetAshy(false);
    ResetCell();
}
