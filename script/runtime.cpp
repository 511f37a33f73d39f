#include "script/runtime.h"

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

} // namespace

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
