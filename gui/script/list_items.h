#pragma once

struct lua_State;

namespace gui {

/// Has the library's CEGUI.createListboxTextItem and CEGUI.createTreeItem make our items, and adds their methods.
void installListItems(lua_State* state);

} // namespace gui
