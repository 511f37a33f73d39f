#pragma once

struct lua_State;

namespace gui {

/// Gives scripts copies of what the library's iterators walk over: those point astray as soon as a window, an event or
/// a font comes or goes. Call it when all methods of the library's classes are bound.
void installIterators(lua_State* state);

} // namespace gui
