#include "script/calls.h"

#include "base/type_name.h"
#include "script/box.h"
#include "script/runtime.h"
#include "script/stack.h"

#include <cstring>
#include <exception>
#include <utility>

namespace script {
namespace {

// Their addresses are keys in the registry.
char threadKey, describeKey;

/// How many calls of scripts lie within each other.
int depth = 0;

/// What scripts and native code end with that called each other until the stack was full. Till the outermost script has
/// got it, nothing more is called: what each of some hundred levels still had to do would lead there again.
std::string recursion;

constexpr std::string_view kOverflow = "stack overflow"; // LuaJIT has the same words for its own
constexpr char kEndless[] = "stack overflow: does a handler cause its own event?";
/// Deeper than any handler that works.
constexpr int kDeep = 16;

/// They need little, and a failure would leave an object undeleted, a coroutine's error in the wrong place or an error
/// without its text.
bool worksOnAnyStack(lua_CFunction function)
{
    return function == collect || function == mayResume || function == describeError;
}

int endRecursion(lua_State* state)
{
    if (depth > 1)
        return luaL_error(state, kEndless);
    lua_pushlstring(state, recursion.data(), recursion.size());
    recursion.clear(); // the outermost script may catch it and go on
    return lua_error(state);
}

/// Upvalue: a script's error handler.
int askErrorHandler(lua_State* state)
{
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_pushvalue(state, 1);
    return lua_pcall(state, 1, 1, 0) == 0 && lua_isstring(state, -1) ? 1 : describeError(state);
}

void pushMessageHandler(lua_State* state, int errorHandler)
{
    if (errorHandler && !lua_isnil(state, errorHandler)) {
        lua_pushvalue(state, errorHandler);
        return lua_pushcclosure(state, askErrorHandler, 1);
    }
    lua_pushlightuserdata(state, &describeKey);
    lua_rawget(state, LUA_REGISTRYINDEX);
}

/// Upvalue: the name.
int callByName(lua_State* state)
{
    const char* name = lua_tostring(state, lua_upvalueindex(1));
    pushGlobal(state, name);
    if (!lua_isfunction(state, -1))
        return luaL_error(state, "'%s' is no function", name);
    lua_insert(state, 1);
    lua_call(state, lua_gettop(state) - 1, LUA_MULTRET);
    return lua_gettop(state);
}

} // namespace

int callNative(lua_State* state, lua_CFunction function)
{
    if (isStackShort() && !worksOnAnyStack(function))
        return luaL_error(state, kEndless);
    try {
        const int results = function(state);
        if (recursion.empty() || worksOnAnyStack(function)) [[likely]]
            return results;
        return endRecursion(state);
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

int describeError(lua_State* state)
{
    lua_settop(state, 1);
    if (!lua_isstring(state, 1)) { // a text may have come from a full stack, which has room for nothing more
        if (luaL_getmetafield(state, 1, "__tostring")) {
            lua_pushvalue(state, 1);
            lua_pcall(state, 1, 1, 0);
        }
        if (!lua_isstring(state, -1))
            lua_pushfstring(state, "error value of type %s", luaL_typename(state, 1));
        lua_replace(state, 1);
    }
    constexpr char kTraceback[] = "\nstack traceback:\n";
    if (!std::strstr(lua_tostring(state, 1), kTraceback)) // or the error has been described where it happened
        luaL_traceback(state, state, lua_tostring(state, 1), 1);
    return 1;
}

void prepareCalls(lua_State* state)
{
    lua_pushlightuserdata(state, &threadKey);
    lua_pushthread(state);
    lua_rawset(state, LUA_REGISTRYINDEX);
    lua_pushlightuserdata(state, &describeKey);
    lua_pushcfunction(state, describeError);
    lua_rawset(state, LUA_REGISTRYINDEX);
}

lua_State* mainThread(lua_State* state)
{
    lua_pushlightuserdata(state, &threadKey);
    lua_rawget(state, LUA_REGISTRYINDEX);
    lua_State* main = lua_tothread(state, -1);
    lua_pop(state, 1);
    return main;
}

std::optional<std::string> call(lua_State* state, int arguments, int results, int errorHandler)
{
    const int base = lua_gettop(state) - arguments;
    if (!recursion.empty()) {
        lua_settop(state, base - 1);
        return "";
    }
    pushMessageHandler(state, errorHandler);
    lua_insert(state, base);
    ++depth;
    const bool failed = lua_pcall(state, arguments, results, base) != 0;
    if (--depth == 0)
        recursion.clear();
    lua_remove(state, base);
    if (!failed)
        return {};

    const char* text = lua_tostring(state, -1);
    std::string failure = text ? text : "unknown error";
    lua_settop(state, base - 1);
    if (depth >= kDeep && recursion.empty() && failure.find(kOverflow) != failure.npos)
        recursion = std::move(failure);
    return recursion.empty() ? std::move(failure) : "";
}

void pushGlobal(lua_State* state, std::string_view name)
{
    lua_pushvalue(state, LUA_GLOBALSINDEX);
    while (lua_istable(state, -1) || lua_isuserdata(state, -1)) {
        const size_t dot = name.find('.');
        lua_pushlstring(state, name.data(), std::min(dot, name.size()));
        lua_gettable(state, -2);
        lua_remove(state, -2);
        if (dot == name.npos)
            return;
        name.remove_prefix(dot + 1);
    }
    lua_pop(state, 1);
    lua_pushnil(state);
}

void pushFunction(lua_State* state, int index)
{
    lua_pushvalue(state, index);
    if (lua_type(state, index) == LUA_TSTRING)
        lua_pushcclosure(state, callByName, 1);
}

Value::Value(lua_State* state, int index)
{
    lua_pushvalue(state, index);
    m_reference = {new int(luaL_ref(state, LUA_REGISTRYINDEX)), [main = mainThread(state)](const int* reference) {
                       luaL_unref(main, LUA_REGISTRYINDEX, *reference);
                       delete reference;
                   }};
}

void Value::push(lua_State* state) const
{
    lua_rawgeti(state, LUA_REGISTRYINDEX, m_reference ? *m_reference : LUA_REFNIL);
}

} // namespace script
