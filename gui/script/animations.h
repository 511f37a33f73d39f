#pragma once

#include "gui/library.h"

struct lua_State;

// Scripts alone make the library's animations, which trust them more than that.

namespace gui {

/// Tells scripts when an animation, or a part of one, is gone. The library's own bindings must be open.
void installAnimations(lua_State* state);

/// For each frame, in place of the library's.
void playAnimations(float seconds);

/// Those that move this window end with it.
void endAnimationsOf(const Window& window);

/// The library ends.
void endAnimations();

} // namespace gui
