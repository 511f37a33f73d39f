#pragma once

#include <string_view>

struct lua_State;

namespace script {

/// From now on, assigning to a constant of a class whose C++ name begins with `prefix` is a script error.
/// The binding run-time keeps constants as plain fields, which one careless script would change for all others.
void protectConstants(lua_State* state, std::string_view prefix);

} // namespace script
