#pragma once

struct lua_State;

namespace gui {

/// How scripts run further scripts through the GUI's system. Their errors are the caller's.
void installExecution(lua_State* state);

} // namespace gui
