/*
 * Fills widgets of many classes with sample contents and empties them again. fill finds out which
 * known class a widget belongs to and calls the matching addContents overload; empty uses the same
 * dispatch to reset it and then removes the child windows that were added. A widget of no listed
 * class is left as it is by fill. A new class needs both an overload and a place in the lists of
 * fill and, if it can be reset, of empty.
 */
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_table.h"
#include "gui/widgets/columns/group_button_tree.h"
#include "gui/widgets/columns/panelbox.h"
#include "gui/widgets/columns/special_tree.h"
#include "gui/widgets/lists/listbox.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/special/irregular.h"
#include "tests/every_widget/every_widget.h"

namespace test {

using namespace gui;

Window& newWindow(const std::string& type, Window* parent, const Rectf& area)
{
    Window* window = CEGUI::WindowManager::getSingleton().createWindow(type);
    // Switched off before the area is set, so that the window keeps the given pixels when the
    // display size changes. The area has no relative part for the same reason.
    of(window).SetDisplaySizeChangePosEnable(false);
    window->setArea(pixels(area.getPosition()), {{0, area.getWidth()}, {0, area.getHeight()}});
    if (parent)
        parent->addChild(window);
    return *window;
}

namespace {

constexpr int kRows = 12; // more than fit in

// The items are handed over with new, as a CEGUI list deletes its items itself by default.
template <class List>
void addTexts(List& list)
{
    for (int row = 0; row < kRows; ++row)
        list.addItem(new ListboxTextItem("Row"));
}

void addContents(CEGUI::Listbox& list)
{
    addTexts(list);
}

void addContents(CEGUI::Combobox& box)
{
    addTexts(box);
}

void addContents(CEGUI::MultiColumnList& table)
{
    // Two columns of 0.6 make 1.2 times the width, so the table also has to scroll sideways. The
    // header below takes 0.4 each and leaves room at its end.
    for (const unsigned column : {0, 1})
        table.addColumn("Column", column, {0.6f, 0});
    for (int row = 0; row < kRows; ++row)
        table.addRow(new ListboxTextItem("Row"), 0);
}

void addContents(CEGUI::ListHeader& header)
{
    for (const unsigned column : {0, 1})
        header.addColumn("Column", column, {0.4f, 0});
}

void addContents(Tree& tree)
{
    for (int row = 0; row < kRows; ++row) {
        auto* branch = new TreeItem("Branch");
        // Each branch gets a leaf, so that there is something to open.
        branch->addItem(new TreeItem("Leaf"));
        tree.addItem(branch);
    }
}

void addContents(GroupBtnTree& tree)
{
    for (int row = 0; row < kRows; ++row)
        tree.addItem("Group")->addItem("Entry");
}

void addContents(SpecialTree& tree)
{
    for (int row = 0; row < kRows; ++row)
        tree.addItem("Entry", row, row, "<T t='To '/><G t='the healer'/>");
}

void addContents(Panelbox& box)
{
    for (int row = 0; row < kRows; ++row)
        box.addTitle("Title", "For hunters", "", "", row);
}

void addContents(CEGUI::ItemListBase& list)
{
    // Menus are item lists too but take entries of another type. The first menu entry also gets a
    // popup, so that a submenu is covered.
    const bool isMenu = dynamic_cast<CEGUI::MenuBase*>(&list);
    for (int row = 0; row < 3; ++row) {
        Window& entry = newWindow(isMenu ? "Menus/MenuItem" : "Menus/ItemEntry", &list, {0, 0, 60, 20});
        entry.setText("Entry");
        if (isMenu && row == 0)
            newWindow("Menus/PopupMenu", &entry, {0, 0, 60, 40});
    }
}

void addContents(CEGUI::TabControl& tabs)
{
    for (int page = 0; page < 3; ++page)
        tabs.addTab(&newWindow("TaharezLook/StaticText", nullptr, {0, 0, 100, 50}));
}

void addContents(CEGUI::ScrollablePane& pane)
{
    // The rows are 30 high and stacked without gaps, so 12 of them reach down to 360.
    for (int row = 0; row < kRows; ++row)
        newWindow("TaharezLook/Button", &pane, {0, 30.f * row, 150, 30.f * row + 30}).setText("Row");
}

void addContents(ItemTable& table)
{
    table.SetRowCount(4);
    table.SetColCount(4);
}

void addContents(RichEditbox& box)
{
    for (int row = 0; row < kRows; ++row)
        box.AppendParseText("<T t='Go to '/><G t='the hills'/><B/>");
    // Called once after all the text has been appended, and not for each row.
    box.Refresh();
}

void addContents(IrregularWindow& shape)
{
    std::map<int, int> cells;
    // Values alternate between 1 and 2. As a line has 40 cells, an even number, each line starts
    // with the same value, which makes stripes and not a chequerboard.
    for (int cell = 0; cell < 40 * 40; ++cell)
        cells[cell] = 1 + cell % 2;
    shape.SetAreaInf(40, 40, cells);
}

/// Calls `action` with the widget as the one of these classes that it is, if any.
template <class... Widgets>
void as(Window& widget, auto&& action)
{
    // Yields false for a failed cast and true after the action, whose own result is dropped by the
    // comma. The fold with || therefore stops at the first class that fits, so a widget is handled
    // once, and a derived class must be listed before its base to be reached.
    const auto attempt = [&]<class Widget>(Widget* found) { return found && (action(*found), true); };
    static_cast<void>((attempt(dynamic_cast<Widgets*>(&widget)) || ...));
}

} // namespace

void fill(Window& widget)
{
    // Inside the lambda the widget has its concrete type, so the overload is chosen at compile
    // time for each class.
    as<CEGUI::Listbox, CEGUI::Combobox, CEGUI::MultiColumnList, CEGUI::ListHeader, Tree, GroupBtnTree, SpecialTree,
       Panelbox, CEGUI::ItemListBase, CEGUI::TabControl, CEGUI::ScrollablePane, ItemTable, RichEditbox,
       IrregularWindow>(widget, [](auto& filled) { addContents(filled); });
}

void empty(Window& widget)
{
    as<CEGUI::Listbox, CEGUI::Combobox, CEGUI::MultiColumnList, Tree, GroupBtnTree, SpecialTree, Panelbox,
       CEGUI::ItemListBase>(widget, [](auto& list) { list.resetList(); });
    as<RichEditbox>(widget, [](auto& box) { box.Clear(); });
    // Runs for every widget, listed above or not, and so also clears tab pages and the rows of a
    // pane, which have no reset here. Auto children, which belong to the widget itself, stay.
    of(widget).cleanupNonAutoChildren();
}

} // namespace test
