/*
 * Runs scripts in one Lua state and turns their answers into integers. Arguments are pushed first;
 * then the function, found by name or by handler reference, is put below them, and callProtected
 * runs it, as it does loaded chunks. Failures go to reportFailure, which logs them and shows a
 * script's own mistakes in a dialog that is itself a script call. One engine at a time is the
 * current one, which SetScriptEngine replaces.
 */
#include "app/script/script_engine.h"

#include "app/log/logger.h"
#include "app/script/java_bridge.h"
#include "app/script/package_loader.h"
#include "base/events.h"
#include "base/memory.h"
#include "base/utf8.h"
#include "net/protocol/protocol.h"
#include "script/binding_support.h"
#include "script/calls.h"
#include "script/reserve.h"
#include "script/runtime.h"
#include "script/stack.h"

#include <utility>

namespace {

std::unique_ptr<ScriptEngine>& currentEngine()
{
    // Never destroyed at process end: objects that die later still release their handlers through it.
    static auto* engine = new std::unique_ptr<ScriptEngine>;
    return *engine;
}

// Uses the current engine without a check, so it may be registered only while there is one.
class EventHandlers final : public base::ScriptHandlers {
    void callHandler(int handler) override { currentEngine()->call(handler); }
    void callHandler(int handler, int value) override { currentEngine()->call(handler, value); }
    void releaseHandler(int handler) override { currentEngine()->removeLuaHandler(handler); }
};

lua_State* newState()
{
    if (lua_State* state = luaL_newstate())
        return state;
    base::runOutOfMemory();
}

int integerResult(lua_State* state)
{
    if (lua_isboolean(state, -1))
        return lua_toboolean(state, -1);
    // Asks for the exact type, because lua_isnumber would accept the string "12", too. Nil,
    // strings and tables give 0, and a boolean gives 1 or 0.
    return lua_type(state, -1) == LUA_TNUMBER ? script::toNumber<int>(lua_tonumber(state, -1)) : 0;
}

/// (arguments..., name)
int callByName(lua_State* state)
{
    // Points to the parameter of executeGlobalFunction, which outlives this call.
    const auto name = *static_cast<const std::string_view*>(lua_touserdata(state, -1));
    lua_pop(state, 1);
    script::pushGlobal(state, name);
    if (!lua_isfunction(state, -1)) {
        app::logError("[LUA ERROR] name " + std::string(name) + " does not represent a Lua function");
        // No result: the caller, who asked for one, gets nil and so 0, and the call doesn't count
        // as failed.
        return 0;
    }
    // Turns (arguments..., function) into (function, arguments...), as lua_call wants it.
    lua_insert(state, 1);
    lua_call(state, lua_gettop(state) - 1, 1);
    return 1;
}

} // namespace

ScriptEngine* GetScriptEngine()
{
    return currentEngine().get();
}

void SetScriptEngine(std::unique_ptr<ScriptEngine> engine)
{
    static EventHandlers eventHandlers;
    // Withdrawn before the old engine dies, as EventHandlers would otherwise call through a null
    // pointer.
    base::setScriptHandlers(engine ? &eventHandlers : nullptr);
    // The pointer changes before the old engine is destroyed, so what its closing state collects
    // no longer finds it through GetScriptEngine.
    currentEngine() = std::move(engine);
}

std::unique_ptr<ScriptEngine> ScriptEngine::engine()
{
    return std::unique_ptr<ScriptEngine>(new ScriptEngine);
}

ScriptEngine::ScriptEngine() : m_state(newState()), m_reserve(std::make_unique<script::Reserve>(m_state))
{
    // The libraries come first, because addPackageLoader below changes their package.loaders.
    script::openLibraries(m_state);
    script::openRuntime(m_state);
    script::setMistakeLog(app::logError);

    lua_pushcfunction(m_state, callByName);
    // Kept in the registry, so that a call by name only has to fetch it.
    m_callByName = luaL_ref(m_state, LUA_REGISTRYINDEX);

    openBindings(app::openJavaBridge);
    app::addPackageLoader(*this);
}

ScriptEngine::~ScriptEngine()
{
    // The reserve was made on the state. Left to the member's own destructor, it would go after
    // the state is closed.
    m_reserve.reset();
    lua_close(m_state);
}

void ScriptEngine::openBindings(void (*open)(lua_State*))
{
    const int top = lua_gettop(m_state);
    open(m_state);
    // Drops whatever the function left on the stack, such as the table of luaL_register.
    lua_settop(m_state, top);
}

int ScriptEngine::executeScriptFile(std::string_view fileName)
{
    const std::string name(fileName);
    const std::string code = app::readScript(*this, name);
    if (code.empty()) {
        app::logError("[LUA ERROR] can not get file data of " + name);
        return 0;
    }
    // The "@" tells Lua that this is a file name, so messages begin with the file and the line.
    return runChunk(code, "@" + name);
}

int ScriptEngine::executeString(std::string_view code)
{
    return runChunk(code, std::string(code));
}

int ScriptEngine::runChunk(std::string_view code, const std::string& chunkName)
{
    if (luaL_loadbuffer(m_state, code.data(), code.size(), chunkName.c_str()) == 0)
        return callProtected(0, 0);
    // Copied before the pop, after which Lua may free the text.
    const std::string message = lua_tostring(m_state, -1);
    lua_pop(m_state, 1);
    reportFailure(message, 0);
    return 0;
}

int ScriptEngine::executeGlobalFunction(std::string_view name, int argumentCount)
{
    // The name is looked up inside the protected call, because a script's __index may raise an error.
    lua_rawgeti(m_state, LUA_REGISTRYINDEX, m_callByName);
    // With two arguments the stack goes from (a, b, function) to (function, a, b); the name then
    // follows as a third argument.
    lua_insert(m_state, -argumentCount - 1);
    lua_pushlightuserdata(m_state, &name);
    return callProtected(argumentCount + 1, 0);
}

int ScriptEngine::executeFunctionByHandler(int handler, int argumentCount)
{
    lua_rawgeti(m_state, LUA_REGISTRYINDEX, handler);
    if (!lua_isfunction(m_state, -1)) {
        // Takes the arguments away as well, so the stack is as high as before the caller pushed
        // them.
        lua_pop(m_state, argumentCount + 1);
        app::logError("[LUA ERROR] function refid '" + std::to_string(handler) + "' does not reference a Lua function");
        return 0;
    }
    lua_insert(m_state, -argumentCount - 1);
    return callProtected(argumentCount, handler);
}

bool ScriptEngine::executeProtocolHandler(int handler, const aio::Protocol& protocol)
{
    return callLending(handler, {&protocol, "const aio::Protocol"}) != 0;
}

int ScriptEngine::executeLuaProtocolHandler(int handler, const aio::LuaProtocol& protocol)
{
    return callLending(handler, {&protocol, "const aio::LuaProtocol"});
}

int ScriptEngine::callLending(int handler, ScriptObject object)
{
    // Lasts just as long as the call. Its token goes along with the object, which a script may
    // keep for longer than the message exists.
    const base::Life loan;
    object.identity.life = loan.token();
    return call(handler, object);
}

/// Calls the function that lies below its arguments. Whatever lies below it belongs to a native function that a
/// script is calling just now, and stays.
int ScriptEngine::callProtected(int argumentCount, int handler)
{
    m_reserve->renew();
    const std::optional<std::string> failure = script::call(m_state, argumentCount, 1);
    if (!failure) {
        const int result = integerResult(m_state);
        lua_pop(m_state, 1);
        // Set after the call, because calls nested in it set the flag, too. It speaks of the call
        // that ended last.
        m_hasFailed = false;
        return result;
    }
    // An empty text means there is nothing to report, but the call still counts as failed.
    if (!failure->empty())
        reportFailure(*failure, handler);
    m_hasFailed = true; // last: the report calls a script
    return 0;
}

void ScriptEngine::reportFailure(const std::string& message, int handler)
{
    const std::string call = "[LUA ERROR] lua_pcall(" + std::to_string(handler) + ") ";
    // Failures of native code are only logged; what is left is the script's own mistake, and the
    // player sees it, too.
    if (message.starts_with(script::kNativeFailure)) {
        app::logError(call + message);
    } else if (message.substr(0, message.find('\n')) == script::kUnknownNativeFailure) { // ARM adds a traceback
        app::logError(call + "catch C++ unknown exception.");
    } else {
        app::logError("[LUA ERROR] " + message);
        showError(message);
    }
}

// Short memory is asked about before the exchange sets the flag; the other way round, that return
// would leave the flag set and no dialog would open again.
void ScriptEngine::showError(std::string_view text)
{
    // A dialog that fails would be asked to show its own failure for ever, and what memory doesn't suffice for is no
    // mistake.
    if (base::isMemoryShort() || std::exchange(m_showingError, true))
        return;
    const script::Headroom headroom;
    call("LuaErrorDialog.showError", text);
    m_showingError = false;
}

int ScriptEngine::pushNumber(double value)
{
    lua_pushnumber(m_state, value);
    // The stack's height after the push, which is the new value's index.
    return lua_gettop(m_state);
}

int ScriptEngine::pushBooleanToLuaStack(bool value)
{
    lua_pushboolean(m_state, value);
    return lua_gettop(m_state);
}

int ScriptEngine::pushObjectToLuaStack(const void* object, const char* typeName)
{
    push(ScriptObject{object, typeName});
    return lua_gettop(m_state);
}

void ScriptEngine::push(const char* text)
{
    lua_pushstring(m_state, text);
}

void ScriptEngine::push(std::string_view text)
{
    // An empty view may hold a null pointer, so Lua is given a real empty string.
    lua_pushlstring(m_state, text.empty() ? "" : text.data(), text.size());
}

void ScriptEngine::push(std::wstring_view text)
{
    // The converted text lives until the end of this statement, and Lua has copied it by then.
    push(std::string_view(base::toUtf8(text)));
}

void ScriptEngine::push(void* pointer)
{
    lua_pushlightuserdata(m_state, pointer);
}

void ScriptEngine::push(ScriptObject object)
{
    script::pushObject(m_state, object.object, object.typeName, std::move(object.identity));
}

void ScriptEngine::push(std::span<const ScriptTouch> touches)
{
    // One flat list: two touches become {x1, y1, x2, y2}, so room is made for four numbers.
    lua_createtable(m_state, static_cast<int>(2 * touches.size()), 0);
    int index = 0;
    for (const ScriptTouch& touch : touches) {
        for (const float coordinate : {touch.x, touch.y}) {
            lua_pushnumber(m_state, coordinate);
            lua_rawseti(m_state, -2, ++index);
        }
    }
}

int ScriptEngine::referenceObject(ScriptObject object)
{
    push(object);
    // The reference keeps the object from being collected until removeObjectByID lets go of it.
    return luaL_ref(m_state, LUA_REGISTRYINDEX);
}

void ScriptEngine::removeObjectByID(int id)
{
    lua_rawgeti(m_state, LUA_REGISTRYINDEX, id);
    // Only a slot that holds an object is released; an id whose slot holds anything else is left
    // alone.
    if (lua_type(m_state, -1) == LUA_TUSERDATA) {
        script::forget(m_state, *static_cast<void**>(lua_touserdata(m_state, -1)));
        luaL_unref(m_state, LUA_REGISTRYINDEX, id);
    }
    lua_pop(m_state, 1);
}

void ScriptEngine::removeLuaHandler(int handler)
{
    // Releasing a reference twice would give it to two later owners.
    lua_rawgeti(m_state, LUA_REGISTRYINDEX, handler);
    // A released slot holds an entry of Lua's free list instead of a function, so it isn't
    // released again.
    const bool isHeld = lua_isfunction(m_state, -1);
    lua_pop(m_state, 1);
    if (isHeld)
        luaL_unref(m_state, LUA_REGISTRYINDEX, handler);
}
