#pragma once

#include "script/calls.h"

#include <lua.hpp>
#include <tolua++.h>

// For .pkg files whose functions take a LUA_HANDLER or a LUA_VALUE: see binding_types.lua.

using LUA_HANDLER = int;
using LUA_VALUE = script::Value;

int tolua_isanyhandler(lua_State* state, int index, int optional, tolua_Error* error);
inline int tolua_toanyhandler(lua_State* state, int index, int)
{
    return lua_isnoneornil(state, index) ? 0 : index;
}

inline int tolua_isanyvalue(lua_State*, int, int, tolua_Error*)
{
    return true;
}
inline script::Value tolua_toanyvalue(lua_State* state, int index, int)
{
    return {state, index};
}
inline void tolua_pushanyvalue(lua_State* state, const script::Value& value)
{
    value.push(state);
}
