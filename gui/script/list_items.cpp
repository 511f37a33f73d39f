/*
 * Gives Lua the makers of our list and tree items, and methods for rows, branches, trees and
 * tables. Each table of functions pairs a Lua name with a C function that methods.h generates: it
 * checks the arguments, finds the object, calls the C++ function and pushes its result. What goes
 * through onOurs casts the object down first, so an item or window that isn't ours gets a script
 * error, while script::on serves the library's own objects too. installListItems writes the tables
 * into classes that must be bound by then.
 */
#include "gui/script/list_items.h"

#include "gui/script/methods.h"
#include "gui/widgets/lists/list_item.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "gui/widgets/lists/tree.h"

namespace gui {

// Our subclass goes to Lua under the library's name, so the methods bound to that class work on it
// as well.
template <>
inline constexpr const char* script::kClassName<ListboxTextItem> = "CEGUI::ListboxTextItem";
template <>
inline constexpr const char* script::kClassName<TreeItem> = "CEGUI::TreeItem";
// Needed by selectCell, whose cell argument is checked and fetched by this name.
template <>
inline constexpr const char* script::kClassName<CEGUI::MCLGridRef> = "CEGUI::MCLGridRef";
template <>
inline constexpr const char* script::kClassName<CEGUI::ListboxTextItem> = "CEGUI::ListboxTextItem";

namespace {

/// (text [, id [, data [, disabled]]])
template <class Item>
int createItem(lua_State* state)
{
    // Both checks come before the String and the item are made, since a script error may run no
    // destructors.
    luaL_checkstring(state, 1);
    const auto id = ::script::toNumber<unsigned>(luaL_optnumber(state, 2, 0));
    // The library's own data pointer stays null, because what scripts attach is a Lua value and
    // goes into scriptData. A missing fourth argument reads as false, so the item is enabled.
    auto* item = new Item(tolua_toguistring(state, 1, ""), id, nullptr, lua_toboolean(state, 4));
    if (!lua_isnoneornil(state, 3))
        item->scriptData = {state, 3};
    script::push(state, item);
    return 1;
}

// Any Lua value will do, even nil, but leaving the argument out is a script error.
template <class Item>
void setUserData(Item& item, const ::script::Value& data)
{
    item.scriptData = data;
}

template <class Item>
const ::script::Value& getUserData(Item& item)
{
    return item.scriptData;
}

// Looks the object up as a plain ListboxItem, which is how lists hand rows out, and leaves it to
// the dynamic cast to find our class.
template <auto Function>
constexpr lua_CFunction onRow = script::onOurs<CEGUI::ListboxItem, ListboxTextItem, Function>;
template <auto Function>
constexpr lua_CFunction onBranch = script::onOurs<CEGUI::TreeItem, TreeItem, Function>;
// Trees and tables are looked up as windows and then cast down; a window of another class fails
// with an error about argument 1.
template <auto Function>
constexpr lua_CFunction onTree = script::onOurs<Window, Tree, Function>;
template <auto Function>
constexpr lua_CFunction onTable = script::onOurs<Window, MultiColumnList, Function>;

/// The library leaves an item that outlives its list with the address of that.
template <class Item>
const Window* getOwnerWindow(Item& item)
{
    // The address is checked before anything uses it, and a dead one is cleared in the item
    // itself, so that library code which reads the owner later finds none.
    if (!isWindow(item.getOwnerWindow()))
        item.setOwnerWindow(nullptr);
    return item.getOwnerWindow();
}

template <class Item>
const CEGUI::Font* getFont(Item& item)
{
    // Called for its side effect: an item without a font of its own asks its owner for one, and a
    // dead owner must be cleared before that.
    getOwnerWindow(item);
    return item.getFont();
}

Sizef getPixelSize(CEGUI::ListboxItem& item)
{
    // Measuring a text row needs its font and its owner, so a dead owner has to go first here too.
    getOwnerWindow(item);
    return item.getPixelSize();
}

int64_t getUserID(TreeItem& item)
{
    return item.userId;
}

void setUserID(TreeItem& item, int64_t id)
{
    item.userId = id;
}

// Serves trees and branches alike. The item is a reference, so nil is refused before the holder
// sees it.
template <class Holder>
void addItem(Holder& holder, CEGUI::TreeItem& item)
{
    holder.addItem(&item);
}

// The position is a pointer, so scripts may pass nil for it, which arrives as nullptr; the item
// itself must be there.
void insertItem(Tree& tree, CEGUI::TreeItem& item, const CEGUI::TreeItem* position)
{
    tree.insertItem(&item, position);
}

// A missing or nil state counts as false and deselects.
void selectItem(MultiColumnList& table, CEGUI::ListboxItem& item, bool on)
{
    table.setItemSelectState(&item, on);
}

void selectCell(MultiColumnList& table, const CEGUI::MCLGridRef& cell, bool on)
{
    table.setItemSelectState(cell, on);
}

/// (item or cell, state)
int setItemSelectState(lua_State* state)
{
    tolua_Error error;
    // Lua has one name for both overloads, so the class of the second argument chooses: a cell
    // goes to selectCell, and a row to selectItem. The chosen function then checks all arguments
    // itself, so a wrong one still ends in a script error.
    const bool isCell = tolua_isusertype(state, 2, "const CEGUI::MCLGridRef", 0, &error);
    return isCell ? onTable<selectCell>(state) : onTable<selectItem>(state);
}

constexpr luaL_Reg kItemMakers[] = {
    {"createListboxTextItem", createItem<ListboxTextItem>},
    {"createTreeItem", createItem<TreeItem>},
};

// Those that the library has too take the place of its own, which crash where ours don't.

constexpr luaL_Reg kRowMethods[] = {
    {"getOwnerWindow", script::on<CEGUI::ListboxItem, getOwnerWindow<CEGUI::ListboxItem>>},
    {"getPixelSize", script::on<CEGUI::ListboxItem, getPixelSize>},
    {"setUserData", onRow<setUserData<ListboxTextItem>>},
    {"getUserData", onRow<getUserData<ListboxTextItem>>},
    {"SetTextHorFormat", onRow<&ListboxTextItem::SetTextHorFormat>},
    {"getConnectID", onRow<&ListboxTextItem::getConnectID>},
    {"setConnectID", onRow<&ListboxTextItem::setConnectID>},
    {"StartFlash", onRow<&ListboxTextItem::StartFlash>},
    {"StopFlash", onRow<&ListboxTextItem::StopFlash>},
};

// Rows in general have no font, hence a table for the text class alone.
constexpr luaL_Reg kTextRowMethods[] = {
    {"getFont", script::on<CEGUI::ListboxTextItem, getFont<CEGUI::ListboxTextItem>>},
};

constexpr luaL_Reg kBranchMethods[] = {
    {"getOwnerWindow", script::on<CEGUI::TreeItem, getOwnerWindow<CEGUI::TreeItem>>},
    {"getFont", script::on<CEGUI::TreeItem, getFont<CEGUI::TreeItem>>},
    {"setUserData", onBranch<setUserData<TreeItem>>},
    {"getUserData", onBranch<getUserData<TreeItem>>},
    {"addItem", onBranch<addItem<TreeItem>>},
    {"removeItem", onBranch<&TreeItem::removeItem>},
    {"getTreeItemFromIndex", onBranch<&TreeItem::getTreeItemFromIndex>},
    {"getUserID", onBranch<getUserID>},
    {"setUserID", onBranch<setUserID>},
    {"getTreeItemByUserID", onBranch<&TreeItem::getTreeItemByUserID>},
    {"RemoveChildrenItems", onBranch<&TreeItem::RemoveChildrenItems>},
};

constexpr luaL_Reg kTreeMethods[] = {
    {"addItem", onTree<addItem<Tree>>},
    {"insertItem", onTree<insertItem>},
    {"findFirstItemWithUserID", onTree<&Tree::findFirstItemWithUserID>},
    {"SetRightButtonEnbale", onTree<&Tree::SetRightButtonEnbale>},
};

constexpr luaL_Reg kTableMethods[] = {
    {"findColumnItemWithText", onTable<&MultiColumnList::findColumnItemWithText>},
    {"findRowItemWithText", onTable<&MultiColumnList::findRowItemWithText>},
    {"findListItemWithText", onTable<&MultiColumnList::findListItemWithText>},
    {"setItemSelectState", setItemSelectState},
};

} // namespace

void installListItems(lua_State* state)
{
    script::addMethods(state, "CEGUI::ListboxItem", kRowMethods);
    script::addMethods(state, "CEGUI::ListboxTextItem", kTextRowMethods);
    script::addMethods(state, "CEGUI::TreeItem", kBranchMethods);
    script::addMethods(state, "CEGUI::Tree", kTreeMethods);
    script::addMethods(state, "CEGUI::MultiColumnList", kTableMethods);
    // The makers are plain functions in the global CEGUI table, not methods. addFunctions pops
    // that table again.
    lua_getglobal(state, "CEGUI");
    script::addFunctions(state, kItemMakers);
}

} // namespace gui
