#pragma once

#include "gui/widgets/cells/item_cell.h"

namespace gui {

/// A grid of item cells, which it makes itself and whose clicks it fires as its own events.
class ItemTable : public Extended<Window> {
public:
    static inline const String WidgetTypeName{"CEGUI/ItemTable"}, EventNamespace{"ItemTable"};
    /// These carry MouseEventArgs whose window is the cell.
    static inline const String EventTableClick{"TableClick"}, EventTableDoubleClick{"TableDoubleClick"};

    ItemTable(const String& type, const String& name);

    // A new count destroys all cells and makes them anew. Both throw for a table of more than 5,000.
    void SetRowCount(unsigned count) { setSize(count, m_columns); }
    void SetColCount(unsigned count) { setSize(m_rows, count); }
    unsigned GetRowCount() const { return m_rows; }
    unsigned GetColCount() const { return m_columns; }
    /// In pixels, of the cells made from now on. Neighbours overlap by one.
    float cellWidth = 77, cellHeight = 77;

    /// Becomes the type mask of the cells that are there.
    void SetType(int type);
    int GetType() const { return m_type; }
    void SetMultiSelectMode(bool on) { m_multiSelect = on; }
    bool isMultiSelectMode() const { return m_multiSelect; }

    /// Replaces a cell of that index. Null in a table without columns.
    ItemCell* AddCell(unsigned index);
    void DestroyCell(unsigned index);
    void DestroyAllCell();
    /// In the order in which they were made.
    const std::vector<ItemCell*>& cells() const { return m_cells; }
    // Null when there is none.
    ItemCell* GetCell(unsigned index) const;
    Window* GetCellAtPoint(const Vector2f& screenPoint) const { return getChildAtPosition(screenPoint); }
    ItemCell* GetFirstSelectCell() const;

    // For the cells.
    void onTableClick(MouseEventArgs& e) { fireEvent(EventTableClick, e, EventNamespace); }
    void onTableDoubleClick(MouseEventArgs& e) { fireEvent(EventTableDoubleClick, e); }
    void deselectFirstBeside(const Window& cell);

    void initialiseComponents() override;
    void draw(const Painter& painter) const { painter.enabledOrDisabled(); }

protected:
    void removeChild_impl(CEGUI::Element* child) override;
    int writeChildWindowsXML(CEGUI::XMLSerializer&) const override { return 0; }

private:
    void setSize(unsigned rows, unsigned columns);

    std::vector<ItemCell*> m_cells;
    unsigned m_rows = 0;
    unsigned m_columns = 0;
    int m_type = 0;
    bool m_multiSelect = false;
};

} // namespace gui
