#pragma once

#include "ui/boxes/box.h"

struct lua_State;

namespace ui {

/// The script function at that place of the stack, called with the value at `self` before the event's arguments
/// unless that is nil. Empty when it is no function.
BoxHandler scriptBoxHandler(lua_State* state, int function, int self);

} // namespace ui
