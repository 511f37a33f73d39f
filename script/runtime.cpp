#include "script/runtime.h"

#include "script/box.h"

#include <tolua++.h>

#include <cstdint>
#include <exception>
#include <vector>

namespace script {
namespace {

/// LuaJIT doesn't limit how deep scripts and native code call each other, and a Java thread's stack is small.
constexpr size_t kHeadroom = 20;
size_t mostNestedCalls = 200;

/// Where on the stack the native calls that are under way began. On ARM a script error jumps over them without running
/// a destructor, so they cannot be counted; but a call that began no higher than a new one has ended.
std::vector<uintptr_t> callFrames;

bool mayCallFrom(uintptr_t frame)
{
    while (!callFrames.empty() && callFrames.back() <= frame)
        callFrames.pop_back();
    if (callFrames.size() >= mostNestedCalls)
        return false;
    callFrames.push_back(frame);
    return true;
}

/// Runs every native function that a script calls.
int callNative(lua_State* state, lua_CFunction function)
{
    if (!mayCallFrom(reinterpret_cast<uintptr_t>(__builtin_frame_address(0))))
        return luaL_error(state, "C stack overflow");
    try {
        return function(state);
    } catch (const std::exception& exception) {
        lua_pushfstring(state, "%s%s", kNativeFailure.data(), exception.what());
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

Headroom::Headroom()
{
    mostNestedCalls += kHeadroom;
}

Headroom::~Headroom()
{
    mostNestedCalls -= kHeadroom;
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
