#pragma once

#include <string_view>

struct lua_State;

namespace script {

/// Opens Lua's own libraries. What recurses through them without end, or fails in a finalizer, gets a script error.
void openLibraries(lua_State* state);

/// Opens the binding run-time and the GUI library's bindings, and from now on turns the exceptions of native functions
/// into script errors. A second call does no harm.
void openRuntime(lua_State* state);

/// Tells of a mistake that stops no script, with its place, and only once.
void reportMistake(lua_State* state, const char* mistake);
/// Where to; at first to the system log.
void setMistakeLog(void (*log)(std::string_view text));

/// The script error for an exception: this and its text; or, for one that is no std::exception, only the other.
constexpr std::string_view kNativeFailure = "catch C++ exception: ";
constexpr std::string_view kUnknownNativeFailure = "C++ exception";

} // namespace script
