/*
 * Shows an item, or just a kind of item, in a cell that may be used again and again. Both forms of
 * show fill the cell and end in setTap, which subscribes one click handler and notes whether it
 * should act. On a tap the handler looks for an item in the cell and otherwise goes by the cell's
 * id.
 */
#include "game/ui/cells/item_view.h"

#include "config/item.h"
#include "game/role/items/role_item.h"
#include "game/ui/cells/game_item_table.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/widgets/cells/item_cell.h"

namespace {

/// A cell that has this user string is subscribed; its value says whether a tap shows anything now.
const gui::String kTapNote = "ItemView";

// Answers false when there is nothing to show, so the click counts as unhandled. An id of 0 means
// that the cell holds no kind of item.
bool showTooltipOfView(const gui::EventArgs& args)
{
    gui::Window& cell = *static_cast<const gui::WindowEventArgs&>(args).window;
    if (cell.getUserString(kTapNote).empty() || cell.getID() == 0)
        return false;
    return itemIn(cell) ? CGameItemTable::HandleShowTootips(args) : CGameItemTable::HandleShowTootipsWithItemID(args);
}

void setTap(gui::ItemCell& cell, ItemView::Tap tap)
{
    if (!cell.isUserStringDefined(kTapNote))
        cell.subscribeEvent(gui::Window::EventMouseClick, showTooltipOfView);
    // Written even when taps do nothing: the string then stays defined, and a later show doesn't
    // subscribe the handler a second time.
    cell.setUserString(kTapNote, tap == ItemView::Tap::showsTooltip ? "tooltip" : "");
}

} // namespace

void ItemView::show(gui::ItemCell& cell, CRoleItem& item, Tap tap)
{
    item.ShowIn(cell);
    // HandleShowTootips ignores a cell without this bit.
    cell.SetCellTypeMask(CGameItemTable::kItemCell);
    cell.SetBtnVisible(item.showsButtons);
    setTap(cell, tap);
}

void ItemView::show(gui::ItemCell& cell, int baseId, int count, Tap tap)
{
    const auto& row = kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(baseId);
    if (row.id == XMLCONFIG::kNoId)
        return cell.Clear();
    // An item left from an earlier show would otherwise win over the id in showTooltipOfView, and
    // its tooltip would appear.
    cell.setUserData(nullptr);
    cell.setID(baseId);
    cell.SetImage(GetIconManager()->GetItemIconByID(row.icon));
    cell.SetTextUnitText({}, gui::ItemCell::TopLeft);
    setCount(cell, count);
    setTap(cell, tap);
}

void ItemView::setCount(gui::ItemCell& cell, int count)
{
    cell.SetTextUnitText(count < 2 ? std::string() : std::to_string(count), gui::ItemCell::BottomRight);
}
