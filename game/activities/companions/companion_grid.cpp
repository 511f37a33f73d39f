/*
 * Builds a grid of companions from row layouts and reuses its cells at each fill. Rows are added
 * when the ids outnumber the cells and are not removed again; spare cells are hidden. Taps go to
 * the handler given at construction, with the id that the cell holds at that moment.
 */
#include "game/activities/companions/companion_grid.h"

#include "config/npc.h"
#include "config/rules/pets.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

namespace companions {

namespace npc = kestal::gsp::npc;

gui::String portraitOf(int id, Portrait kind)
{
    CIconManager& icons = *GetIconManager();
    return kind == Portrait::own
               ? icons.GetImagePathByID(npc::GetCXiakexinxiTableInstance().getRecorder(id).headpic)
               : icons.GetHeadPathByShape(npc::GetCMonsterConfigTableInstance().getRecorder(id).modelID);
}

// Grade colour and name come from the same table for either kind of portrait; only the picture's
// source differs.
void show(int id, Portrait kind, gui::Window& icon, gui::Window& name)
{
    const npc::CXiakexinxi& row = npc::GetCXiakexinxiTableInstance().getRecorder(id);
    icon.setProperty("Image", portraitOf(id, kind));
    ui::setText(name, gui::fromWide(rules::petNameMarkup(row.color) + row.name));
}

Grid::Cell::Cell(const Grid& grid, const std::string& window) : icon(this, window), name(this, window + "/Name")
{
    if (grid.m_form.hasMarks)
        mark.emplace(this, window + "/Mark");
}

bool Grid::addRow(gui::Window& pane)
{
    // Whole rows are added, so the cell count gives the next row's index: 12 cells in 6 columns
    // make it 2. With a first prefix of 1000, a first y of -170 and a row height of 170, that row
    // gets prefix 1002 and y 170.
    const int index = static_cast<int>(m_cells.size()) / m_form.columns;
    const std::string name = m_form.name, prefix = std::to_string(m_form.firstPrefix + index);
    gui::Window* row = gui::system().loadWindowLayout(name + ".layout", prefix);
    if (!row)
        return false;
    row->setPosition({{0, 0}, {0, static_cast<float>(m_form.firstY + index * m_form.rowHeight)}});
    pane.addChild(row);

    for (int column = 1; column <= m_form.columns; ++column) {
        Cell& cell = m_cells.emplace_back(*this, ui::numberedName(name + "/Member", column));
        cell.bindWindows(name + ".layout", prefix);
        // The handler holds a reference to the cell, which stays valid because a deque does not
        // move its elements when it grows at the end.
        for (gui::Window* window : {&*cell.icon, &*cell.name})
            cell.subscribe(*window, gui::Window::EventMouseClick,
                           [this, &cell](const gui::MouseEventArgs& tap) { m_onTap(cell.id, *cell.icon, tap); });
        if (cell.mark)
            (*cell.mark)->hide();
        if (onNewIcon)
            onNewIcon(*cell.icon);
    }
    return true;
}

void Grid::fill(gui::Window& pane, std::span<const int> ids)
{
    // Ends too when a row's layout cannot be loaded; the ids beyond the last cell are then not
    // shown.
    while (m_cells.size() < ids.size() && addRow(pane)) {
    }
    for (size_t index = 0; Cell & cell : m_cells) {
        // The index stops at the number of ids, so the cells after that get id 0 and are hidden: 8
        // ids in two rows of 6 leave 4 hidden.
        const bool isUsed = index < ids.size();
        cell.id = isUsed ? ids[index++] : 0;
        for (gui::Window* window : {&*cell.icon, &*cell.name}) {
            window->setVisible(isUsed);
            window->setID(cell.id);
        }
        if (isUsed)
            show(cell.id, m_form.portrait, *cell.icon, *cell.name);
    }
}

} // namespace companions
