#include "gui/script/list_items.h"

#include "gui/script/methods.h"
#include "gui/widgets/lists/list_item.h"
#include "gui/widgets/lists/tree.h"

namespace gui {

template <>
inline constexpr const char* script::kClassName<ListboxTextItem> = "CEGUI::ListboxTextItem";
template <>
inline constexpr const char* script::kClassName<TreeItem> = "CEGUI::TreeItem";
// Lists hand their items out as this.
template <>
inline constexpr const char* script::kClassName<CEGUI::ListboxItem> = "CEGUI::ListboxItem";
template <>
inline constexpr const char* script::kClassName<CEGUI::TreeItem> = "CEGUI::TreeItem";

namespace {

/// (text [, id [, data [, disabled]]]). The list that it is added to deletes it.
template <class Item>
int createItem(lua_State* state)
{
    luaL_checkstring(state, 1);
    const auto id = ::script::toNumber<unsigned>(luaL_optnumber(state, 2, 0));
    script::push(state, new Item(tolua_toguistring(state, 1, ""), id, nullptr, lua_toboolean(state, 4)));
    return 1;
}

template <class Bound, class Ours, auto Function>
int onOurs(lua_State* state)
{
    auto* ours = dynamic_cast<Ours*>(&script::requiredObjectAt<Bound>(state, 1));
    return ours ? script::call(state, Function, *ours) : luaL_argerror(state, 1, "it lacks this method");
}

template <auto Function>
constexpr lua_CFunction onRow = onOurs<CEGUI::ListboxItem, ListboxTextItem, Function>;
template <auto Function>
constexpr lua_CFunction onBranch = onOurs<CEGUI::TreeItem, TreeItem, Function>;

int64_t getUserID(TreeItem& item)
{
    return item.userId;
}

void setUserID(TreeItem& item, int64_t id)
{
    item.userId = id;
}

constexpr luaL_Reg kItemMakers[] = {
    {"createListboxTextItem", createItem<ListboxTextItem>},
    {"createTreeItem", createItem<TreeItem>},
};

constexpr luaL_Reg kRowMethods[] = {
    {"SetTextHorFormat", onRow<&ListboxTextItem::SetTextHorFormat>},
    {"getConnectID", onRow<&ListboxTextItem::getConnectID>},
    {"setConnectID", onRow<&ListboxTextItem::setConnectID>},
    {"StartFlash", onRow<&ListboxTextItem::StartFlash>},
    {"StopFlash", onRow<&ListboxTextItem::StopFlash>},
};

constexpr luaL_Reg kBranchMethods[] = {
    {"getUserID", onBranch<getUserID>},
    {"setUserID", onBranch<setUserID>},
    {"getTreeItemByUserID", onBranch<&TreeItem::getTreeItemByUserID>},
    {"RemoveChildrenItems", onBranch<&TreeItem::RemoveChildrenItems>},
};

constexpr luaL_Reg kTreeMethods[] = {
    {"findFirstItemWithUserID", onOurs<Window, Tree, &Tree::findFirstItemWithUserID>},
    {"SetRightButtonEnbale", onOurs<Window, Tree, &Tree::SetRightButtonEnbale>},
};

} // namespace

void installListItems(lua_State* state)
{
    script::addMethods(state, "CEGUI::ListboxItem", kRowMethods);
    script::addMethods(state, "CEGUI::TreeItem", kBranchMethods);
    script::addMethods(state, "CEGUI::Tree", kTreeMethods);
    lua_getglobal(state, "CEGUI");
    script::addFunctions(state, kItemMakers);
}

} // namespace gui
