#pragma once

namespace gui {
class ItemCell;
}
class CRoleItem;

/// An item in a cell that belongs to no bag: its icon, its count from 2 on, and its base id as the cell's id.
///
///     ItemView::show(*m_reward, row.itemid, row.count);
///     ItemView::show(*m_offer, *item);
namespace ItemView {

enum class Tap { showsTooltip, doesNothing };

/// One of the role's items, or one that the dialog owns; with its lock mark. `itemIn(cell)` answers it while it lives.
/// The cell doesn't follow its changes.
void show(gui::ItemCell& cell, CRoleItem& item, Tap tap = Tap::showsTooltip);
/// A kind of item. An unknown id empties the cell.
void show(gui::ItemCell& cell, int baseId, int count = 1, Tap tap = Tap::showsTooltip);
/// Blank below 2.
void setCount(gui::ItemCell& cell, int count);

} // namespace ItemView
