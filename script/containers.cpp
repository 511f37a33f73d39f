/*
 * Binds standard containers as script classes and lets text keys reach their entries.
 * addContainerClass sets up the class with its functions, and takeTextKeys wraps the index
 * handlers of its metatables. A wrapped read asks the run-time first, so methods win over entries
 * of the same name, while a write with a text key goes straight to the container.
 */
#include "script/containers.h"

#include "script/box.h"

#include <algorithm>
#include <cctype>
#include <string_view>

namespace script {
namespace {

/// "vector_int_" for "std::vector<int>".
std::string scriptNameOf(std::string_view type)
{
    // Cut by length alone, so the name must begin with "std::".
    std::string name(type.substr(std::string_view("std::").size()));
    std::ranges::replace_if(
        name, [](unsigned char c) { return !std::isalnum(c); }, '_');
    return name;
}

/// Calls an upvalue with the arguments. The first is the run-time's handler of the event, the second what the container
/// does with numbers.
void callUpvalue(lua_State* state, int upvalue, int results)
{
    // Counted before the handler is pushed. The arguments are copied, so a second call still finds
    // them.
    const int count = lua_gettop(state);
    lua_pushvalue(state, lua_upvalueindex(upvalue));
    for (int index = 1; index <= count; ++index)
        lua_pushvalue(state, index);
    lua_call(state, count, results);
}

bool isEntry(lua_State* state)
{
    // lua_isstring would accept numbers too, which are left to the run-time's handler.
    return lua_isuserdata(state, 1) && lua_type(state, 2) == LUA_TSTRING;
}

int readByText(lua_State* state)
{
    callUpvalue(state, 1, 1);
    if (!lua_isnil(state, -1) || !isEntry(state))
        return 1;
    // Drops the nil, which callUpvalue would otherwise pass on as a third argument.
    lua_settop(state, 2);
    callUpvalue(state, 2, 1);
    return 1;
}

int writeByText(lua_State* state)
{
    callUpvalue(state, isEntry(state) ? 2 : 1, 0);
    return 0;
}

struct TextEvent {
    const char* event;
    const char* forNumbers;
    lua_CFunction handler;
};
constexpr TextEvent kTextEvents[] = {{"__index", ".geti", readByText}, {"__newindex", ".seti", writeByText}};

} // namespace

void takeTextKeys(lua_State* state, const char* name)
{
    const int top = lua_gettop(state);
    luaL_getmetatable(state, name);
    for (const char* type : {name, lua_pushfstring(state, "%s%s", kConstant.data(), name)}) {
        luaL_getmetatable(state, type);
        const int metatable = lua_gettop(state);
        for (const auto& [event, forNumbers, handler] : kTextEvents) {
            lua_pushstring(state, event);
            // One copy of the key is for the lookup, the other for the rawset that replaces the
            // old handler.
            lua_pushvalue(state, -1);
            lua_rawget(state, metatable);
            lua_pushstring(state, forNumbers);
            // The const form takes it from the plain class as well. It is read now, not at each
            // access, so the class must have it already.
            lua_rawget(state, top + 1);
            lua_pushcclosure(state, handler, 2);
            lua_rawset(state, metatable);
        }
    }
    lua_settop(state, top);
}

void addContainerClass(lua_State* state, const char* name, const char* element, std::span<const luaL_Reg> functions)
{
    const std::string scriptName = scriptNameOf(name);
    tolua_open(state);
    tolua_usertype(state, name);
    tolua_beginmodule(state, nullptr);
    tolua_module(state, "std", 0);
    tolua_beginmodule(state, "std");
    tolua_cclass(state, scriptName.c_str(), name, "", nullptr);
    tolua_beginmodule(state, scriptName.c_str());
    for (const luaL_Reg& function : functions) {
        lua_pushstring(state, function.name);
        lua_pushstring(state, name);
        lua_pushstring(state, element);
        // Each function finds the container's type name in upvalue 1 and its element's in upvalue
        // 2.
        lua_pushcclosure(state, function.func, 2);
        lua_rawset(state, -3);
    }
    tolua_endmodule(state);
    tolua_endmodule(state);
    tolua_endmodule(state);
}

} // namespace script
