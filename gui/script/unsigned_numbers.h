#pragma once

struct lua_State;

namespace gui {

/// Lets scripts say -1 for the last id, index or position. The library casts numbers straight, which on ARM makes every
/// negative one 0. Call it when all methods of the library's classes are bound.
void installUnsignedNumbers(lua_State* state);

} // namespace gui
