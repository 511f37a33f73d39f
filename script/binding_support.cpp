#include "script/binding_support.h"

#include "base/utf8.h"

int tolua_ref_function(lua_State* state, int index, int fallback)
{
    if (!lua_isfunction(state, index))
        return fallback;
    lua_pushvalue(state, index);
    return luaL_ref(state, LUA_REGISTRYINDEX);
}

int tolua_ishandler(lua_State* state, int index, int optional, tolua_Error* error)
{
    // 0 is how a script says "no handler".
    const bool none = lua_type(state, index) == LUA_TNUMBER && lua_tonumber(state, index) == 0;
    if (lua_isfunction(state, index) || none || (optional && lua_isnoneornil(state, index)))
        return 1;
    *error = {.index = index, .array = 0, .type = "function"};
    return 0;
}

std::wstring tolua_towide(lua_State* state, int index, const wchar_t* fallback)
{
    size_t size = 0;
    if (const char* text = lua_tolstring(state, index, &size))
        return base::toWide({text, size});
    return fallback ? fallback : L"";
}

void tolua_pushwide(lua_State* state, const std::wstring& text)
{
    const std::string bytes = base::toUtf8(text);
    lua_pushlstring(state, bytes.data(), bytes.size());
}

namespace {

/// Assignment to a field: (object, key, value). The run-time's own handler is the upvalue.
int assignField(lua_State* state)
{
    if (!lua_istable(state, 1)) {
        lua_pushvalue(state, lua_upvalueindex(1));
        lua_insert(state, 1);
        lua_call(state, 3, 0);
        return 0;
    }
    lua_pushliteral(state, ".set");
    lua_rawget(state, 1);
    if (lua_istable(state, -1)) {
        lua_pushvalue(state, 2);
        lua_rawget(state, -2);
        if (lua_iscfunction(state, -1)) {
            lua_pushvalue(state, 1);
            lua_pushvalue(state, 3);
            lua_call(state, 2, 0);
            return 0;
        }
    }
    lua_settop(state, 3);
    lua_rawset(state, 1);
    return 0;
}

} // namespace

extern "C" void __real_tolua_classevents(lua_State* state);

/// The linker puts this in place of the run-time's function that equips a new class. The run-time's assignment
/// to a field of a class table with a base recurses until the stack ends, which on a Java thread is a crash.
extern "C" void __wrap_tolua_classevents(lua_State* state)
{
    __real_tolua_classevents(state);
    lua_pushliteral(state, "__newindex");
    lua_pushvalue(state, -1);
    lua_rawget(state, -3);
    lua_pushcclosure(state, assignField, 1);
    lua_rawset(state, -3);
}
