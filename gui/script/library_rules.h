#pragma once

struct lua_State;

namespace gui {

/// Tells the scripts' run-time what the GUI library's own bindings don't: when its objects die, what class they really
/// have, and where nil is an argument.
void installLibraryRules(lua_State* state);

/// The library's singletons are gone.
void endLibraryLife();

} // namespace gui
