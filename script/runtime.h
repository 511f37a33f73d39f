#pragma once

#include <string_view>

struct lua_State;

namespace script {

/// Opens Lua's own libraries. What recurses through them without end, or fails in a finalizer, gets a script error.
void openLibraries(lua_State* state);

/// Opens the binding run-time, and from now on turns the exceptions of native functions into script errors. A second
/// call does no harm.
void openRuntime(lua_State* state);

/// The script error for an exception: this and its text; or, for one that is no std::exception, only the other.
constexpr std::string_view kNativeFailure = "catch C++ exception: ";
constexpr std::string_view kUnknownNativeFailure = "C++ exception";

} // namespace script
