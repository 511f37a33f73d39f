#include "script/runtime.h"

#include "base/log.h"
#include "base/type_name.h"
#include "script/box.h"
#include "script/stack.h"

#include <tolua++.h>

#include <exception>

namespace script {
namespace {

/// They need little, and a failure would leave an object undeleted or a coroutine's error in the wrong place.
bool worksOnAnyStack(lua_CFunction function)
{
    return function == collect || function == mayResume;
}

/// Runs every native function that a script calls.
int callNative(lua_State* state, lua_CFunction function)
{
    if (isStackShort() && !worksOnAnyStack(function))
        return luaL_error(state, "C stack overflow");
    try {
        return function(state);
    } catch (const std::exception& exception) {
        lua_pushfstring(state, "%s%s", kNativeFailure.data(), base::reasonOf(exception).c_str());
    }
#ifdef __arm__ // elsewhere LuaJIT does this itself, and its own errors are exceptions that must pass
    catch (...) {
        lua_pushstring(state, kUnknownNativeFailure.data());
    }
#endif
    return lua_error(state);
}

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

    static constexpr luaL_Reg functions[] = {
        {"cast", cast}, {"takeownership", setCollected<true>}, {"releaseownership", setCollected<false>}, {}};
    tolua_open(state);
    lua_getglobal(state, "tolua");
    luaL_register(state, nullptr, functions);
    lua_pop(state, 2);
}

} // namespace script
