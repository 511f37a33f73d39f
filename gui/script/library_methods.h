#pragma once

struct lua_State;

namespace gui {

/// Replaces methods of the library that would do harm, or misread what scripts rightly pass.
void installLibraryMethods(lua_State* state);

} // namespace gui
