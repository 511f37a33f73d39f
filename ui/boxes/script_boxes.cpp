#include "ui/boxes/script_boxes.h"

#include "app/script/calls.h"
#include "app/script/script_engine.h"

#include <CEGUI/ScriptModules/Lua/Functor.h>
#include <lua.hpp>

namespace ui {
namespace {

int keep(lua_State* state, int index)
{
    if (lua_isnoneornil(state, index))
        return LUA_NOREF;
    lua_pushvalue(state, index);
    return luaL_ref(state, LUA_REGISTRYINDEX);
}

} // namespace

BoxHandler scriptBoxHandler(lua_State* state, int function, int self)
{
    if (!lua_isfunction(state, function))
        return {};
    // `state` may be a coroutine, which ends long before the answer comes.
    const auto functor =
        std::make_shared<CEGUI::LuaFunctor>(GetScriptEngine()->getLuaState(), keep(state, function), keep(state, self));
    return [functor](const gui::EventArgs& args) { return (*functor)(args); };
}

} // namespace ui
