/*
 * Appends one row to a multi-column list and fills it with escaped white texts, cell n going into
 * column n.
 */
#include "ui/kit/list_rows.h"

#include "gui/text/strings.h"

void ui::addRow(gui::MultiColumnList& list, TextParameters cells, gui::ListboxTextItem::HorizontalFormat format)
{
    if (list.getColumnCount() == 0)
        return gui::logError("The list " + list.describe() + " has no columns.");
    const unsigned row = list.addRow();
    // The shorter side decides: 5 cells in 3 columns lose their last two, and 2 cells leave the
    // third column without an item.
    const auto columns = std::min<unsigned>(list.getColumnCount(), cells.size());
    for (unsigned column = 0; column < columns; ++column) {
        auto* item = new gui::ListboxTextItem(gui::escapeMarkup(gui::fromWide(cells.begin()[column].value)));
        item->setTextColours(gui::Colour(1, 1, 1));
        item->SetTextHorFormat(format);
        list.setItem(item, CEGUI::MCLGridRef(row, column));
    }
}
