/*
 * Makes the number fields of bound classes read-only by replacing each with two closures: one in
 * ".get" that answers the value and one in ".set" that raises an error.
 */
#include "script/constants.h"

#include "script/box.h"
#include "script/classes.h"

namespace script {
namespace {

int readConstant(lua_State* state)
{
    lua_pushvalue(state, lua_upvalueindex(1));
    return 1;
}

int refuseAssignment(lua_State* state)
{
    return luaL_error(state, "'%s' is a constant", lua_tostring(state, lua_upvalueindex(1)));
}

void addAccessor(lua_State* state, int accessors, int name, lua_CFunction function, int upvalue)
{
    lua_pushvalue(state, name);
    lua_pushvalue(state, upvalue);
    lua_pushcclosure(state, function, 1);
    lua_rawset(state, accessors);
}

/// Lua reports an assignment only for a field that is absent, so each constant makes way for a getter.
void protectClass(lua_State* state, int classIndex)
{
    // Fetched before the loop, as a new table may add a field to the class, which lua_next forbids
    // during a traversal. With the class at 5, getters are at 6, setters at 7, names at 8 and
    // values at 9.
    const int getters = pushAccessors(state, classIndex, ".get");
    const int setters = pushAccessors(state, classIndex, ".set");
    const int name = setters + 1, value = setters + 2;
    for (lua_pushnil(state); lua_next(state, classIndex); lua_pop(state, 1)) {
        if (lua_type(state, value) != LUA_TNUMBER)
            continue;
        addAccessor(state, getters, name, readConstant, value);
        addAccessor(state, setters, name, refuseAssignment, name);
        // Clearing an existing field is allowed while lua_next runs.
        lua_pushvalue(state, name);
        lua_pushnil(state);
        lua_rawset(state, classIndex);
    }
    // The class is on top again, as forEachClass needs for its own lua_next.
    lua_pop(state, 2);
}

} // namespace

void protectConstants(lua_State* state, std::string_view prefix)
{
    forEachClass(state, prefix, [state](std::string_view) { protectClass(state, lua_gettop(state)); });
}

} // namespace script
