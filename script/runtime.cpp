#include "script/runtime.h"

#include "base/log.h"
#include "script/box.h"

#include <tolua++.h>

// Exported by the GUI library's script module, but in none of its headers.
int tolua_CEGUI_open(lua_State* state);

namespace script {
namespace {

/// tolua.takeownership(object) and tolua.releaseownership(object), for what the script has made.
template <bool Collected>
int setCollected(lua_State* state)
{
    Box* box = livingBoxAt(state, 1);
    const bool changes = box && box->madeByScript && box->collected != Collected;
    if (changes)
        box->collected = Collected;
    lua_pushboolean(state, changes);
    return 1;
}

void (*mistakeLog)(std::string_view) = [](std::string_view text) { base::log(base::LogPriority::Error, "main", text); };

/// Pushes the "file:line: " of the script that runs, which may have got here through native functions.
const char* pushPlace(lua_State* state)
{
    lua_Debug function;
    for (int level = 0; lua_getstack(state, level, &function); ++level) {
        luaL_where(state, level);
        if (lua_objlen(state, -1) > 0)
            return lua_tostring(state, -1);
        lua_pop(state, 1);
    }
    lua_pushliteral(state, "");
    return "";
}

// The run-time's own trust their arguments.

/// tolua.setpeer(object, table): the fields that scripts add to the object stand there. Nil takes them off.
int setPeer(lua_State* state)
{
    luaL_argcheck(state, boxAt(state, 1), 1, "object expected");
    lua_settop(state, 2);
    luaL_argcheck(state, lua_istable(state, 2) || lua_isnil(state, 2), 2, "table expected");
    if (lua_isnil(state, 2))
        lua_pushvalue(state, TOLUA_NOPEER);
    lua_setfenv(state, 1);
    return 0;
}

/// tolua.inherit(table, object): the table may be passed in the object's place.
int inherit(lua_State* state)
{
    luaL_checktype(state, 1, LUA_TTABLE);
    luaL_argcheck(state, boxAt(state, 2), 2, "object expected");
    lua_pushliteral(state, ".c_instance");
    lua_pushvalue(state, 2);
    lua_rawset(state, 1);
    return 0;
}

/// Before all others: a class that derives from a window must find its bases already bound. A second time it would take
/// away the casts to such classes.
void openGuiLibrary(lua_State* state)
{
    const int top = lua_gettop(state);
    lua_pushliteral(state, "CEGUI");
    lua_rawget(state, LUA_GLOBALSINDEX);
    if (lua_isnil(state, -1))
        tolua_CEGUI_open(state);
    lua_settop(state, top);
}

} // namespace

void setMistakeLog(void (*log)(std::string_view text))
{
    mistakeLog = log;
}

void reportMistake(lua_State* state, const char* mistake)
{
    const int top = lua_gettop(state);
    const char* text = lua_pushfstring(state, "%s%s", pushPlace(state), mistake);
    luaL_findtable(state, LUA_REGISTRYINDEX, "script mistakes", 1);
    lua_getfield(state, -1, text);
    if (lua_isnil(state, -1)) {
        mistakeLog(text);
        lua_pushboolean(state, true);
        lua_setfield(state, -3, text);
    }
    lua_settop(state, top);
}

void openRuntime(lua_State* state)
{
    lua_pushlightuserdata(state, reinterpret_cast<void*>(&callNative));
    luaJIT_setmode(state, -1, LUAJIT_MODE_WRAPCFUNC | LUAJIT_MODE_ON);
    prepareCalls(state);

    static constexpr luaL_Reg functions[] = {{"cast", cast},
                                             {"takeownership", setCollected<true>},
                                             {"releaseownership", setCollected<false>},
                                             {"setpeer", setPeer},
                                             {"inherit", inherit},
                                             {}};
    tolua_open(state);
    lua_getglobal(state, "tolua");
    luaL_register(state, nullptr, functions);
    lua_pop(state, 2);
    openGuiLibrary(state);
}

} // namespace script
