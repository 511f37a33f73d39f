#pragma once

// How scripts subscribe to the GUI's events. Left to itself, the library calls a handler on the coroutine that
// subscribed it, which may be long gone, and lets the handler keep the event's arguments.

struct lua_State;

namespace gui {

/// Guards `subscribeEvent` of every class that has it, and gives windows `subscriberEventLongPress` and
/// `subscriberEventDrag`. `state` is the main thread.
void installSubscriptions(lua_State* state);

} // namespace gui
