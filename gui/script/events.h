#pragma once

struct lua_State;

namespace gui {

/// How scripts make events and fire them at windows, whose handlers trust the arguments that they get.
void installEvents(lua_State* state);

} // namespace gui
