#pragma once

struct lua_State;

namespace gui {

/// Gives the scripts' windows, window manager and GUI system our additions as methods, and the older names of the
/// library's. The library's own bindings must be open. Starting the GUI calls this; a second call does no harm.
void installScriptAdditions(lua_State* state);

/// Lets scripts find what is bound of ours among the library's, as CEGUI.GroupBtnItem. The library's names stay its
/// own.
void nameLikeLibrary(lua_State* state);

} // namespace gui
