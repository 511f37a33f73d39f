#pragma once

// What generated bindings need besides the binding run-time; see binding_types.lua.

#include <cstdint>
#include <string>

#include <lua.hpp>
#include <tolua++.h>

using LUA_FUNCTION = int;

/// Keeps the function at `index` in the registry and answers its handler reference, or `fallback` for any other value.
int tolua_ref_function(lua_State* state, int index, int fallback);

int tolua_ishandler(lua_State* state, int index, int optional, tolua_Error* error);
inline int tolua_tohandler(lua_State* state, int index, int fallback)
{
    return tolua_ref_function(state, index, fallback);
}

inline int tolua_iswide(lua_State* state, int index, int optional, tolua_Error* error)
{
    return tolua_isstring(state, index, optional, error);
}
std::wstring tolua_towide(lua_State* state, int index, const wchar_t* fallback);
void tolua_pushwide(lua_State* state, const std::wstring& text);
