#pragma once

#include <lua.hpp>

#include <string_view>

namespace script {

/// Calls `act(name)` for each bound class whose C++ name begins with `prefix`, with its table on top of the stack.
template <class Action>
void forEachClass(lua_State* state, std::string_view prefix, Action act)
{
    // The binding run-time keeps every class in the registry, under its name.
    for (lua_pushnil(state); lua_next(state, LUA_REGISTRYINDEX); lua_pop(state, 1))
        if (lua_type(state, -2) == LUA_TSTRING && lua_istable(state, -1))
            if (const std::string_view name = lua_tostring(state, -2); name.starts_with(prefix))
                act(name);
}

} // namespace script
