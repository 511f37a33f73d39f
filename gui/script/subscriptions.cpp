#include "gui/script/subscriptions.h"

#include "gui/script/methods.h"
#include "gui/window/window_extras.h"
#include "script/classes.h"

#include <CEGUI/ScriptModules/Lua/Functor.h>

namespace gui {

namespace {

using namespace script;

/// window:subscriberEvent…(handler [, self [, errorHandler]]), each handler a function or the name of one.
int SubscribeGestureEvent(lua_State* state, Gesture::GestureRecognizerType type)
{
    auto& recognizer = of(requiredObjectAt<Window>(state, 1)).gestures().recognizer(type);
    const auto given = [&](int index) { return lua_gettop(state) >= index ? index : LUA_NOREF; };
    CEGUI::LuaFunctor::SubscribeEvent(&recognizer, recognizer.EventGestureRecognized, 2, given(3), given(4), state);
    return 0;
}

int SubscribeLongpressEvent(lua_State* state)
{
    return SubscribeGestureEvent(state, Gesture::GestureRecognizerType::LongPress);
}

int SubscribeDragEvent(lua_State* state)
{
    return SubscribeGestureEvent(state, Gesture::GestureRecognizerType::Pan);
}

bool isHandler(lua_State* state, int index)
{
    return lua_isfunction(state, index) || lua_type(state, index) == LUA_TSTRING;
}

void pushHandler(lua_State* state, int index)
{
    if (lua_type(state, index) == LUA_TSTRING)
        CEGUI::LuaFunctor::pushNamedFunction(state, lua_tostring(state, index));
    else
        lua_pushvalue(state, index);
}

/// ([self,] args), with the script's handler and its error handler, or nil, as upvalues.
int callLendingArguments(lua_State* state)
{
    const int count = lua_gettop(state);
    const void* arguments = tolua_tousertype(state, count, nullptr);
    pushHandler(state, lua_upvalueindex(2));
    pushHandler(state, lua_upvalueindex(1));
    for (int index = 1; index <= count; ++index)
        lua_pushvalue(state, index);
    const bool failed = lua_pcall(state, count, 1, lua_isnil(state, count + 1) ? 0 : count + 1) != 0;
    ::script::forget(state, arguments);
    return failed ? lua_error(state) : 1;
}

/// Upvalues: the function that subscribes, the position of the handler among its arguments, and the main thread.
int subscribeSafely(lua_State* state)
{
    const int handler = static_cast<int>(lua_tointeger(state, lua_upvalueindex(2)));
    const int errorHandler = handler + 2;
    const bool hasErrorHandler = isHandler(state, errorHandler);
    if (isHandler(state, handler)) {
        lua_pushvalue(state, handler);
        hasErrorHandler ? lua_pushvalue(state, errorHandler) : lua_pushnil(state);
        lua_pushcclosure(state, callLendingArguments, 2);
        lua_replace(state, handler);
        if (hasErrorHandler)
            lua_settop(state, errorHandler - 1);
    }

    lua_State* main = lua_tothread(state, lua_upvalueindex(3));
    const int count = lua_gettop(state);
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_insert(state, 1);
    luaL_argcheck(state, lua_checkstack(main, count + 1), count, "too many arguments");
    lua_xmove(state, main, count + 1);
    const bool failed = lua_pcall(main, count, 1, 0) != 0;
    lua_xmove(main, state, 1);
    return failed ? lua_error(state) : 1;
}

/// Takes the function on top of the stack, and makes it a method of the class below it.
void setGuarded(lua_State* state, const char* name, int handlerPosition)
{
    lua_pushinteger(state, handlerPosition);
    lua_pushthread(state);
    lua_pushcclosure(state, subscribeSafely, 3);
    lua_pushstring(state, name);
    lua_insert(state, -2);
    lua_rawset(state, -3);
}

} // namespace

void installSubscriptions(lua_State* state)
{
    ::script::forEachClass(state, "CEGUI::", [state](std::string_view) {
        lua_pushliteral(state, "subscribeEvent");
        lua_rawget(state, -2);
        if (lua_iscfunction(state, -1) && lua_tocfunction(state, -1) != subscribeSafely)
            setGuarded(state, "subscribeEvent", 3);
        else
            lua_pop(state, 1);
    });

    luaL_getmetatable(state, kClassName<Window>);
    lua_pushcfunction(state, SubscribeLongpressEvent);
    setGuarded(state, "subscriberEventLongPress", 2);
    lua_pushcfunction(state, SubscribeDragEvent);
    setGuarded(state, "subscriberEventDrag", 2);
    lua_pop(state, 1);
}

} // namespace gui
