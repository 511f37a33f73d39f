/*
 * Shows an item with its count and name, or clears the cell for item 0. Visibility is set both
 * ways on each call, so a cell can be reused for another item.
 */
#include "game/activities/reward_cell.h"

#include "config/item.h"
#include "game/ui/cells/item_view.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/windows.h"

void showRewardCell(gui::ItemCell& cell, gui::Window& backing, gui::Window& name, int itemId, int count)
{
    backing.setVisible(itemId != 0);
    name.setVisible(itemId != 0);
    if (itemId == 0)
        return cell.Clear();
    ItemView::show(cell, itemId);
    cell.SetTextUnitText(std::to_string(count), gui::ItemCell::BottomRight); // a single one too
    ui::setPlainText(name, kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(itemId).name);
}
