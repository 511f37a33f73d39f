#include "gui/script/library_rules.h"

#include "gui/window/window_extras.h"
#include "script/number.h"
#include "script/objects.h"

#include <lua.hpp>

namespace gui {
namespace {

using ::script::Family;
using ::script::Identity;

base::Life libraryLife;

template <class T>
Identity withLibrary(const void* object)
{
    Identity identity = ::script::identityOf(static_cast<const T*>(object));
    identity.life = libraryLife.token();
    return identity;
}

Identity identifyElement(const void* object)
{
    Identity identity = withLibrary<CEGUI::Element>(object);
    if (const auto* window = dynamic_cast<const Window*>(static_cast<const CEGUI::Element*>(object)))
        identity.life = of(*window).life.token();
    return identity;
}

/// Our list and tree items know when their list has deleted them.
template <class Item>
Identity identifyItem(const void* object)
{
    Identity identity = withLibrary<Item>(object);
    if (const auto* life = dynamic_cast<const base::Life*>(static_cast<const Item*>(object)))
        identity.life = life->token();
    return identity;
}

constexpr Family kElements{.identify = identifyElement};
constexpr Family kEventArguments{.identify = withLibrary<EventArgs>};
constexpr Family kSingletons{.identify = withLibrary<void>};
constexpr Family kResources{.identify = withLibrary<void>, .mayBeNil = true};
constexpr Family kListItems{.identify = identifyItem<CEGUI::ListboxItem>, .mayBeNil = true};
constexpr Family kTreeItems{.identify = identifyItem<CEGUI::TreeItem>, .mayBeNil = true};
constexpr Family kValues{.isValue = true};

constexpr std::pair<const char*, const Family*> kFamilies[] = {
    {"CEGUI::Element", &kElements},
    {"CEGUI::Window", &kElements},
    {"CEGUI::EventArgs", &kEventArguments},
    {"CEGUI::System", &kSingletons},
    {"CEGUI::GUIContext", &kSingletons},
    {"CEGUI::WindowManager", &kSingletons},
    {"CEGUI::ImageManager", &kSingletons},
    {"CEGUI::FontManager", &kSingletons},
    {"CEGUI::Font", &kResources},
    {"CEGUI::Image", &kResources},
    {"CEGUI::ListboxItem", &kListItems},
    {"CEGUI::TreeItem", &kTreeItems},
    {"CEGUI::UDim", &kValues},
    {"CEGUI::UBox", &kValues},
    {"CEGUI::Vector2<float>", &kValues},
    {"CEGUI::Vector3<float>", &kValues},
    {"CEGUI::Size<float>", &kValues},
    {"CEGUI::Rect<float>", &kValues},
    {"CEGUI::Vector2<CEGUI::UDim>", &kValues},
    {"CEGUI::Size<CEGUI::UDim>", &kValues},
    {"CEGUI::Rect<CEGUI::UDim>", &kValues},
    {"CEGUI::Colour", &kValues},
    {"CEGUI::ColourRect", &kValues},
};

/// They trust their arguments, and the game has no use for them.
constexpr std::pair<const char*, const char*> kWithdrawnMethods[] = {
    {"CEGUI::Element", "getChildElementAtIdx"},
    {"CEGUI::Window", "setFalagardType"},
    {"CEGUI::SequentialLayoutContainer", "getChildAtPosition"},
    {"CEGUI::SequentialLayoutContainer", "removeChildFromPosition"},
    {"CEGUI::GridLayoutContainer", "getChildAtPosition"},
    {"CEGUI::GridLayoutContainer", "removeChildFromPosition"},
    {"CEGUI::GridLayoutContainer", "setGridDimensions"},
};

/// All their numbers are unsigned: ids, indices and positions, of which -1 is the last. The library casts them
/// straight, which on ARM makes every negative number 0.
constexpr std::string_view kUnsignedMethods =
    "setID getChild getChildRecursive isChild isChildRecursive isAncestor removeChild getItemFromIndex "
    "getListboxItemFromIndex getTreeItemFromIndex findFirstItemWithID findNextItemWithID ensureItemIsVisible "
    "isItemSelected setItemSelectState selectRange getFirstSelectedItem setCaretIndex setSelection setMaxTextLength "
    "getLineNumberFromIndex setGroupID getTabContents getTabContentsAtIndex removeTab setSelectedTab "
    "setSelectedTabAtIndex addColumn insertColumn moveColumn moveColumnWithID removeColumn removeColumnWithID "
    "getColumnID getColumnFromID getColumnWithID getColumnWidth setColumnWidth ensureColumnIsVisible "
    "getColumnHeaderWidth setColumnHeaderWidth autoSizeColumnHeader getHeaderSegmentForColumn getSegmentFromColumn "
    "getSegmentFromID getPixelOffsetToColumn getWidestColumnItemWidth setSortColumn setSortColumnByID "
    "setSortColumnFromID setNominatedSelectionColumn setNominatedSelectionColumnID isListboxItemInColumn "
    "findColumnItemWithText addRow insertRow removeRow getRowID setRowID getRowWithID ensureRowIsVisible "
    "getHighestRowItemHeight setNominatedSelectionRow isListboxItemInRow findRowItemWithText";

/// The library's method is the upvalue.
int callWithUnsigned(lua_State* state)
{
    for (int index = lua_gettop(state); index > 1; --index) {
        if (lua_type(state, index) != LUA_TNUMBER || lua_tonumber(state, index) >= 0)
            continue;
        lua_pushnumber(state, ::script::toNumber<uint32_t>(lua_tonumber(state, index)));
        lua_replace(state, index);
    }
    return lua_tocfunction(state, lua_upvalueindex(1))(state);
}

/// For the class on top of the stack.
void passUnsigned(lua_State* state)
{
    const int metatable = lua_gettop(state);
    for (const auto method : std::views::split(kUnsignedMethods, ' ')) {
        lua_pushlstring(state, method.data(), method.size());
        lua_pushvalue(state, -1);
        lua_rawget(state, metatable);
        if (lua_iscfunction(state, -1) && lua_tocfunction(state, -1) != callWithUnsigned) {
            lua_pushcclosure(state, callWithUnsigned, 1);
            lua_rawset(state, metatable);
        }
        lua_settop(state, metatable);
    }
}

void withdraw(lua_State* state, const char* className, const char* method)
{
    luaL_getmetatable(state, className);
    lua_pushstring(state, method);
    lua_pushnil(state);
    lua_rawset(state, -3);
    lua_pop(state, 1);
}

} // namespace

void installLibraryRules(lua_State* state)
{
    for (const auto& [root, family] : kFamilies)
        ::script::setFamily(state, root, *family);
    for (const auto& [className, method] : kWithdrawnMethods)
        withdraw(state, className, method);
    // The run-time keeps every class in the registry, under its name.
    for (lua_pushnil(state); lua_next(state, LUA_REGISTRYINDEX); lua_pop(state, 1))
        if (lua_type(state, -2) == LUA_TSTRING && lua_istable(state, -1) &&
            std::string_view(lua_tostring(state, -2)).starts_with("CEGUI::"))
            passUnsigned(state);
}

void endLibraryLife()
{
    libraryLife.endLife();
}

} // namespace gui
