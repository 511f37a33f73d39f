#pragma once

#include <string_view>

struct lua_State;

namespace script {

/// Opens the binding run-time, and from now on turns the exceptions of native functions into script errors. A second
/// call does no harm.
void openRuntime(lua_State* state);

/// The script error for an exception: this and its text; or, for one that is no std::exception, only the other.
constexpr std::string_view kNativeFailure = "catch C++ exception: ";
constexpr std::string_view kUnknownNativeFailure = "C++ exception";

/// While one exists, scripts and native code may call each other a little deeper than otherwise: the error that is
/// being shown may be that they were nested too deep.
struct Headroom {
    Headroom();
    Headroom(const Headroom&) = delete;
    ~Headroom();
};

} // namespace script
