#pragma once

#include "script/identity.h"

#include <concepts>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

struct lua_State;

namespace script {
class Reserve;
}

namespace aio {
class Protocol;
struct LuaProtocol;
} // namespace aio

/// A native object, handed to a script as the bound class `typeName`. The script does not own it, and learns of its end
/// if it is a window or a `base::Life`.
struct ScriptObject {
    template <class T>
    ScriptObject(const T* object, const char* typeName)
        : object(object), typeName(typeName), identity(script::identityOf(object))
    {
    }

    const void* object;
    const char* typeName;
    script::Identity identity;
};

/// A touch in GL coordinates.
struct ScriptTouch {
    float x;
    float y;
};

/// The one Lua state, with the GUI library's bindings, the package loader and the Java bridge. GL thread only.
///
/// No call throws or leaves anything on the Lua stack. Each answers the function's result as an integer (a boolean
/// as 0 or 1, anything else as 0). A script error is shown by the scripts' error dialog; it and a missing
/// function are logged, and answer 0.
class ScriptEngine {
public:
    /// A new engine, without the game's bindings.
    static std::unique_ptr<ScriptEngine> engine();
    ~ScriptEngine();

    lua_State* getLuaState() const { return m_state; }

    /// Adds a folder of the package file system, with its closing slash, in which scripts are looked for.
    void addSearchPath(std::string_view folder) { m_searchPaths.emplace_back(folder); }
    const std::vector<std::string>& searchPaths() const { return m_searchPaths; }

    /// Whether the latest call ended with an error.
    bool hasFailed() const { return m_hasFailed; }

    /// Opens bindings made by `add_script_bindings`.
    void openBindings(void (*open)(lua_State*));

    int executeScriptFile(std::string_view fileName);
    int executeString(std::string_view code);

    /// Calls a global function by its dotted name with any values that `push` takes.
    template <class... Values>
    int call(std::string_view name, const Values&... values)
    {
        (push(values), ...);
        return executeGlobalFunction(name, sizeof...(values));
    }

    /// Calls the function behind a handler reference with any values that `push` takes.
    template <class... Values>
    int call(int handler, const Values&... values)
    {
        (push(values), ...);
        return executeFunctionByHandler(handler, sizeof...(values));
    }

    /// The same, with arguments that the caller has pushed.
    int executeGlobalFunction(std::string_view name, int argumentCount = 0);
    int executeFunctionByHandler(int handler, int argumentCount);

    // Calls named after their arguments.
    int executeFunctionWithIntegerData(int handler, int value) { return call(handler, value); }
    int executeFunctionWithFloatData(int handler, float value) { return call(handler, value); }
    int executeFunctionWithBooleanData(int handler, bool value) { return call(handler, value); }
    int executeFunctionWithStringData(int handler, const char* text) { return call(handler, text); }
    int executeFunctionWithObject(int handler, const auto* object, const char* typeName)
    {
        return call(handler, ScriptObject{object, typeName});
    }
    int executeFunctionWithParamsData(int handler, double a, double b, double c, double d)
    {
        return call(handler, a, b, c, d);
    }
    int executeTouchEvent(int handler, int eventType, ScriptTouch touch)
    {
        return call(handler, eventType, touch.x, touch.y);
    }
    int executeTouchesEvent(int handler, int eventType, std::span<const ScriptTouch> touches)
    {
        return call(handler, eventType, touches);
    }
    // A message ends with its handler: a script that keeps it gets an error when it uses it.
    bool executeProtocolHandler(int handler, const aio::Protocol& protocol);
    int executeLuaProtocolHandler(int handler, const aio::LuaProtocol& protocol);
    int executeGlobalFunctionWithIntegerData(std::string_view name, int value) { return call(name, value); }
    int executeGlobalFunctionWithDoubleData(std::string_view name, double value) { return call(name, value); }
    int executeGlobalFunctionWithBooleanData(std::string_view name, bool value) { return call(name, value); }
    int executeGlobalFunctionWithStringData(std::string_view name, const char* text) { return call(name, text); }
    int executeGlobalFunctionWith1String1Double(std::string_view name, const char* text, double number)
    {
        return call(name, text, number);
    }
    int executeGlobalFunctionWith2String1Double(std::string_view name, const char* a, const char* b, double number)
    {
        return call(name, a, b, number);
    }
    int executeGlobalFunctionWith1String1Param(std::string_view name, const char* text, void* pointer)
    {
        return call(name, text, pointer);
    }
    template <class... Values>
    int executeGlobalFunctionWithParamsData(std::string_view name, const Values&... values)
    {
        return call(name, values...);
    }

    template <class Number>
    requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
    void push(Number value)
    {
        if constexpr (std::same_as<Number, bool>)
            pushBooleanToLuaStack(value);
        else
            pushNumber(static_cast<double>(value));
    }
    void push(const char* text);
    void push(std::string_view text);
    /// As UTF-8.
    void push(std::wstring_view text);
    /// As light user data.
    void push(void* pointer);
    void push(ScriptObject object);
    /// As one table x1, y1, x2, y2, ...
    void push(std::span<const ScriptTouch> touches);

    // Each answers the new top of the stack.
    int pushIntegerToLuaStack(int value) { return pushNumber(value); }
    int pushFloatToLuaStack(int value) { return pushNumber(value); }
    int pushBooleanToLuaStack(bool value);
    int pushObjectToLuaStack(const void* object, const char* typeName);

    /// Answers an id for an object that is no `base::Life` and may die while scripts still hold it. After
    /// `removeObjectByID` using it is a script error.
    int referenceObject(ScriptObject object);
    void removeObjectByID(int id);
    void removeLuaHandler(int handler);

    /// Hands `text` to the scripts' error dialog.
    void showError(std::string_view text);

private:
    ScriptEngine();

    int pushNumber(double value);
    int runChunk(std::string_view code, const std::string& chunkName);
    int callLending(int handler, ScriptObject object);
    int callProtected(int argumentCount, int handler);
    void reportFailure(const std::string& message, int handler);

    lua_State* m_state;
    std::unique_ptr<script::Reserve> m_reserve;
    int m_callByName;
    std::vector<std::string> m_searchPaths;
    bool m_showingError = false;
    bool m_hasFailed = false;
};

/// The current engine: null before the scripts are started and after they are stopped.
ScriptEngine* GetScriptEngine();

/// Makes `engine` the current one and destroys the one before.
void SetScriptEngine(std::unique_ptr<ScriptEngine> engine);
