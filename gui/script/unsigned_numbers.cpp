/*
 * Wraps methods of the library so that negative numbers reach it as large unsigned ones. For each
 * class under "CEGUI::" the listed names are looked up in the class's own table, and every C
 * function found is replaced by a closure that keeps it as an upvalue. At a call the closure
 * rewrites the arguments in place and passes on all results.
 */
#include "gui/script/unsigned_numbers.h"

#include "script/classes.h"
#include "script/number.h"

#include <cstdint>
#include <ranges>

namespace gui {
namespace {

/// All their numbers are ids, indices and positions.
constexpr std::string_view kMethods =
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

/// Stands in the place of the method that is its upvalue.
int callWithUnsigned(lua_State* state)
{
    // Stops above 1, which is the object itself. Strings that look like numbers are left alone,
    // and so are numbers from 0 up, which the library casts correctly. -1 becomes 4294967295.
    for (int index = lua_gettop(state); index > 1; --index) {
        if (lua_type(state, index) != LUA_TNUMBER || lua_tonumber(state, index) >= 0)
            continue;
        lua_pushnumber(state, ::script::toNumber<uint32_t>(lua_tonumber(state, index)));
        lua_replace(state, index);
    }
    lua_pushvalue(state, lua_upvalueindex(1));
    // The function goes below its arguments, as lua_call wants, so the count is one less than the
    // height of the stack. The call consumes them all, and what remains is the results.
    lua_insert(state, 1);
    lua_call(state, lua_gettop(state) - 1, LUA_MULTRET);
    return lua_gettop(state);
}

} // namespace

void installUnsignedNumbers(lua_State* state)
{
    ::script::forEachClass(state, "CEGUI::", [state](std::string_view) {
        const int bound = lua_gettop(state);
        for (const auto method : std::views::split(kMethods, ' ')) {
            lua_pushlstring(state, method.data(), method.size());
            // The name is needed twice: rawget consumes one copy, and rawset takes the other as
            // its key.
            lua_pushvalue(state, -1);
            lua_rawget(state, bound);
            // Names that this class lacks give nil and are passed over. A closure is a C function
            // too, so installing twice would wrap the wrappers.
            if (lua_iscfunction(state, -1)) {
                lua_pushcclosure(state, callWithUnsigned, 1);
                lua_rawset(state, bound);
            }
            // Drops the name and the value where nothing was replaced, so each round starts at the
            // same height.
            lua_settop(state, bound);
        }
    });
}

} // namespace gui
