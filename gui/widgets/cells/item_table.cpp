/*
 * Builds a grid of item cells and keeps a list of them beside the window tree. A changed row or
 * column count destroys the cells and makes them all again, while AddCell replaces a single one.
 * The list follows the tree through removeChild_impl, so its order is that of creation and may
 * differ from the cells' indices.
 */
#include "gui/widgets/cells/item_table.h"

#include "gui/widgets/widget_property.h"

#include <algorithm>

namespace gui {
namespace {

/// Every cell is a window.
constexpr uint64_t kMostCells = 5000;

float overlappedOffset(unsigned place, float side)
{
    // Each place moves back one pixel more than the last: with a side of 77, places 0, 1 and 2
    // start at 0, 76 and 152.
    const float offset = place * side;
    return offset > 1 ? offset - place : offset;
}

} // namespace

ItemTable::ItemTable(const String& type, const String& name) : Extended(type, name)
{
    static WidgetProperty<ItemTable> properties[] = {
        {"RowCount", "3", &ItemTable::GetRowCount, &ItemTable::SetRowCount,
         "Property to get/set the ItemTable RowCount"},
        {"ColCount", "3", &ItemTable::GetColCount, &ItemTable::SetColCount,
         "Property to get/set the ItemTable ColCount"},
    };
    addProperties(*this, properties);
}

void ItemTable::setSize(unsigned rows, unsigned columns)
{
    // Multiplied in 64 bits, since 65,536 × 65,536 would wrap to 0 in 32. The check comes before
    // any change, so a throw leaves the table as it was.
    if (uint64_t{rows} * columns > kMostCells)
        throw CEGUI::InvalidRequestException("an ItemTable cannot have " + std::to_string(rows) + " rows of " +
                                             std::to_string(columns) + " cells");
    const bool newRows = setAndRedraw(*this, m_rows, rows);
    const bool newColumns = setAndRedraw(*this, m_columns, columns);
    if (newRows || newColumns)
        initialiseComponents();
}

void ItemTable::initialiseComponents()
{
    DestroyAllCell();
    for (unsigned index = 0; index < m_rows * m_columns; ++index)
        AddCell(index);
}

void ItemTable::SetType(int type)
{
    m_type = type;
    for (ItemCell* cell : m_cells)
        cell->SetCellTypeMask(type);
}

ItemCell* ItemTable::AddCell(unsigned index)
{
    // The column count divides the index below. The row count isn't checked, so a larger index
    // lands in a row further down.
    if (m_columns == 0)
        return nullptr;
    DestroyCell(index);

    auto& manager = CEGUI::WindowManager::getSingleton();
    Window* window = manager.createWindow("TaharezLook/ItemCell", getName() + "_ItemCell_" + std::to_string(index));
    auto* cell = dynamic_cast<ItemCell*>(window);
    if (!cell) {
        manager.destroyWindow(window);
        return nullptr;
    }
    cell->SetIndex(static_cast<int>(index));
    cell->setArea(
        pixels({overlappedOffset(index % m_columns, cellWidth), overlappedOffset(index / m_columns, cellHeight)}),
        {{0, cellWidth}, {0, cellHeight}});
    addChild(cell);
    return m_cells.emplace_back(cell);
}

void ItemTable::DestroyCell(unsigned index)
{
    if (ItemCell* cell = GetCell(index))
        CEGUI::WindowManager::getSingleton().destroyWindow(cell);
}

void ItemTable::DestroyAllCell()
{
    // The list is emptied first: destroying a cell calls removeChild_impl, which would otherwise
    // erase from the list under this loop.
    for (ItemCell* cell : std::exchange(m_cells, {}))
        CEGUI::WindowManager::getSingleton().destroyWindow(cell);
}

// However a cell goes, it must leave the list.
void ItemTable::removeChild_impl(CEGUI::Element* child)
{
    std::erase(m_cells, child);
    Extended::removeChild_impl(child);
}

ItemCell* ItemTable::GetCell(unsigned index) const
{
    const auto isWanted = [&](const ItemCell* cell) { return static_cast<unsigned>(cell->GetIndex()) == index; };
    // The short way works while the list is in index order. After AddCell(0) replaces a cell in a
    // full table, the new one stands last and the others move up, so the search below is needed.
    if (index < m_cells.size() && isWanted(m_cells[index]))
        return m_cells[index];
    const auto found = std::ranges::find_if(m_cells, isWanted);
    return found == m_cells.end() ? nullptr : *found;
}

ItemCell* ItemTable::GetFirstSelectCell() const
{
    const auto found = std::ranges::find_if(m_cells, &ItemCell::isSelected);
    return found == m_cells.end() ? nullptr : *found;
}

void ItemTable::deselectFirstBeside(const Window& cell)
{
    // Goes by the lowest index, whereas GetFirstSelectCell goes by list order. At most one cell is
    // deselected.
    ItemCell* first = nullptr;
    for (ItemCell* other : m_cells)
        if (other != &cell && other->isSelected() && (!first || other->GetIndex() < first->GetIndex()))
            first = other;
    if (first)
        first->SetSelected(false);
}

} // namespace gui
