#pragma once

struct lua_State;

namespace gui {

/// Gives the scripts' windows, window manager and GUI system our additions as methods, and the older names of the
/// library's, whose own bindings it opens unless they are. Starting the GUI calls this, with the main thread.
void installScriptAdditions(lua_State* state);
/// Their main thread; null without scripts.
lua_State* scriptsOfGui();
/// Takes the library away from scripts, which may run on without the GUI.
void removeScriptAdditions();

/// Lets scripts find what is bound of ours among the library's, as CEGUI.GroupBtnItem. The library's names stay its
/// own.
void nameLikeLibrary(lua_State* state);

} // namespace gui
