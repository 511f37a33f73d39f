#pragma once

struct lua_State;

namespace gui {

/// What scripts do with pictures and fonts of their own. Windows may still show what a script destroys, so that loses
/// its name or its picture, and lives on.
void installResources(lua_State* state);

} // namespace gui
