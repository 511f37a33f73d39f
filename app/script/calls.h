#pragma once

#include "app/log/logger.h"
#include "app/script/script_engine.h"

// Calls into the current script engine, by its rules. Without an engine they answer 0.

/// `CallScriptFunction("Bag.Refresh", bagId, L"name")`
template <class... Values>
int CallScriptFunction(std::string_view name, const Values&... values)
{
    ScriptEngine* engine = GetScriptEngine();
    return engine ? engine->call(name, values...) : 0;
}

template <class... Values>
int CallScriptHandler(int handler, const Values&... values)
{
    ScriptEngine* engine = GetScriptEngine();
    return engine ? engine->call(handler, values...) : 0;
}

inline int RunScriptString(std::string_view code)
{
    ScriptEngine* engine = GetScriptEngine();
    return engine ? engine->executeString(code) : 0;
}

/// Lets go of a handler reference that a script handed over.
inline void ReleaseScriptHandler(int handler)
{
    if (ScriptEngine* engine = GetScriptEngine())
        engine->removeLuaHandler(handler);
}

/// Logs a script's mistake, and shows it to the player.
inline void ShowScriptError(const std::string& text)
{
    app::logError("[LUA ERROR] " + text);
    if (ScriptEngine* engine = GetScriptEngine())
        engine->showError(text);
}
