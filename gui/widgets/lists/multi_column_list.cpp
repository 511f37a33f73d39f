#include "gui/widgets/lists/multi_column_list.h"

#include "gui/widgets/lists/brush.h"

#include <algorithm>

namespace gui {

using CEGUI::CoordConverter;
using CEGUI::MCLGridRef;

MultiColumnList::MultiColumnList(const String& type, const String& name) : ActingAtTaps(type, name)
{
    setSelectionMode(RowSingle);
    EnableDrag(true);
}

bool MultiColumnList::onMouseDrag(Recognizer* pan)
{
    Scrollbar& bar = inertial(getVertScrollbar());
    bar.onMouseDrag(pan);
    tellOfPagePull(*this, bar, *pan, EventNamespace);
    return true;
}

template <class Matches>
CEGUI::ListboxItem* MultiColumnList::findItem(Matches&& matches) const
{
    // Goes row by row and from left to right within a row, so the first match is the topmost one.
    for (unsigned row = 0; row < getRowCount(); ++row)
        for (unsigned column = 0; column < getColumnCount(); ++column)
            if (CEGUI::ListboxItem* item = d_grid[row][column]; item && matches(*item, MCLGridRef(row, column)))
                return item;
    return nullptr;
}

CEGUI::ListboxItem* MultiColumnList::findColumnItemWithText(const String& text, unsigned column,
                                                            const CEGUI::ListboxItem* start) const
{
    // With a start in row 2, the search begins at row 3. The start has to be in this list, since
    // its row is looked up.
    const unsigned firstRow = start ? getItemRowIndex(start) + 1 : 0;
    return findItem([&](const auto& item, const MCLGridRef& cell) {
        return cell.column == column && cell.row >= firstRow && item.getText() == text;
    });
}

CEGUI::ListboxItem* MultiColumnList::findRowItemWithText(const String& text, unsigned row,
                                                         const CEGUI::ListboxItem* start) const
{
    const unsigned firstColumn = start ? getItemColumnIndex(start) + 1 : 0;
    return findItem([&](const auto& item, const MCLGridRef& cell) {
        return cell.row == row && cell.column >= firstColumn && item.getText() == text;
    });
}

CEGUI::ListboxItem* MultiColumnList::findListItemWithText(const String& text, const CEGUI::ListboxItem* start) const
{
    // The flag lives in the lambda from one item to the next. The exchange yields its value from
    // before this item, so the start itself never matches, only what comes after it. A start that
    // is not in the list finds nothing.
    return findItem([&, isBehind = !start](const auto& item, const MCLGridRef&) mutable {
        return std::exchange(isBehind, isBehind || &item == start) && item.getText() == text;
    });
}

void MultiColumnList::setItemSelectState(const MCLGridRef& cell, bool on)
{
    // A cell outside the grid doesn't count as empty and is left to the library.
    const bool isEmpty = cell.row < getRowCount() && cell.column < getColumnCount() && !d_grid[cell.row][cell.column];
    if (!isEmpty)
        return Extended::setItemSelectState(cell, on);
    // Where whole rows or columns are selected, any item of the same row or column selects the
    // same as the empty cell would. If there is none, nothing happens.
    const auto* standIn = findItem([&](const auto&, const MCLGridRef& other) {
        return (d_fullRowSelect && other.row == cell.row) || (d_fullColSelect && other.column == cell.column);
    });
    if (standIn)
        Extended::setItemSelectState(getItemGridReference(standIn), on);
}

void MultiColumnList::setMouseOnForItemsInRow(unsigned row, bool on)
{
    if (row >= getRowCount())
        return;
    for (CEGUI::ListboxItem* item : d_grid[row].d_items)
        if (auto* ours = dynamic_cast<ListboxTextItem*>(item))
            ours->SetMouseOn(on);
}

bool MultiColumnList::hover(std::optional<unsigned> row)
{
    if (row == m_hoveredRow)
        return false;
    // The old row is unmarked first, so that no two rows are marked by this at once.
    if (m_hoveredRow)
        setMouseOnForItemsInRow(*m_hoveredRow, false);
    if (row)
        setMouseOnForItemsInRow(*row, true);
    m_hoveredRow = row;
    return true;
}

void MultiColumnList::onMouseMove(MouseEventArgs& e)
{
    // The library's list wants a point relative to the window, while the event has it relative to
    // the screen. Over an empty cell there is no item, and so no hovered row.
    const CEGUI::ListboxItem* item = getItemAtPoint(CoordConverter::screenToWindow(*this, e.position));
    if (hover(item ? std::optional(getItemRowIndex(item)) : std::nullopt))
        fireEvent(EventSelectRowChange, e, EventNamespace);
    Extended::onMouseMove(e);
}

void MultiColumnList::onMouseLeaves(MouseEventArgs& e)
{
    // The result is ignored: leaving the list unmarks the row but doesn't fire
    // EventSelectRowChange.
    hover(std::nullopt);
    Extended::onMouseLeaves(e);
}

void MultiColumnList::onListContentsChanged(WindowEventArgs& e)
{
    // If row 2 was hovered and one has been inserted above it, the marked items are now in row 3.
    // So every row is unmarked, and the next move of the pointer marks one anew.
    if (std::exchange(m_hoveredRow, std::nullopt)) // which may have moved
        for (unsigned row = 0; row < getRowCount(); ++row)
            setMouseOnForItemsInRow(row, false);
    Extended::onListContentsChanged(e);
}

void MultiColumnList::draw(const Painter& painter)
{
    painter.enabledOrDisabled();
    const Rectf list = getListRenderArea();
    // With the list's top at 50, a scroll position of 70 and rows 30 high, row 0 starts at -20,
    // and row 2, from 40 to 70, is the first to be drawn.
    float top = list.top() - getVertScrollbar()->getScrollPosition();
    bool isSelectionMarked = false;
    for (unsigned row = 0; row < getRowCount() && top < list.bottom(); ++row) {
        const Rectf area(list.left(), top, list.right(), top + getHighestRowItemHeight(row));
        // Has to move on before the test below, or a row that is skipped would take no space.
        top = area.bottom();
        if (top <= list.top())
            continue;
        // Only the first selected row in view gets the selection brush; a further one gets neither
        // brush.
        if (std::ranges::none_of(d_grid[row].d_items, [](const auto* item) { return item && item->isSelected(); }))
            kNormalBrush.draw(getGeometryBuffer(), area, getEffectiveAlpha(), list);
        else if (!std::exchange(isSelectionMarked, true))
            kSelectionBrush.draw(getGeometryBuffer(), area, getEffectiveAlpha(), list);
        drawCells(d_grid[row], area, list);
    }
}

void MultiColumnList::drawCells(const ListRow& row, const Rectf& rowArea, const Rectf& listArea)
{
    const CEGUI::ListHeader& header = *getListHeader();
    float left = rowArea.left() - getHorzScrollbar()->getScrollPosition();
    for (unsigned column = 0; column < getColumnCount(); ++column) {
        // A column's width may be relative to the header: 0.25 of a header 400 wide is 100.
        const float width = CoordConverter::asAbsolute(header.getColumnWidth(column), header.getPixelSize().d_width);
        const Rectf cell(left, rowArea.top(), left + width, rowArea.bottom());
        const Rectf clip = cell.getIntersection(listArea);
        // Also before the test, so that an empty cell still pushes the next ones to the right.
        left += width;
        if (!row[column] || clip.getWidth() == 0)
            continue;
        // The row's brush is already there, and draw would add one of the item's own to a selected
        // cell.
        if (const auto* ours = dynamic_cast<const ListboxTextItem*>(row[column]))
            ours->drawText(getGeometryBuffer(), cell, getEffectiveAlpha(), &clip);
        else
            row[column]->draw(getGeometryBuffer(), cell, getEffectiveAlpha(), &clip);
    }
}

} // namespace gui
