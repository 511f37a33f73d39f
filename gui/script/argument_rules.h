#pragma once

struct lua_State;

namespace gui {

/// Checks what scripts pass to the GUI library's own methods, which trust that it is in its place: a child to be a
/// child of theirs, an item to be in no list yet. Call it when all methods of the library's classes are bound.
void installArgumentRules(lua_State* state);

} // namespace gui
