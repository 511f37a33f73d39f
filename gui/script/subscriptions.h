#pragma once

#include "gui/library.h"
#include "script/calls.h"

// How scripts subscribe to the GUI's events.

namespace gui {

/// A script's handler, as a subscriber of any event. Its answer is yes unless it is false. A failure is reported, and
/// the event's other subscribers get their turn; the arguments end with the call.
class ScriptHandler {
public:
    /// Places of the stack, 0 for what isn't given: a function or the name of one, which is looked up at each call;
    /// what it gets before the arguments; and its error handler, as `script::call` knows it.
    ScriptHandler(lua_State* state, int function, int self = 0, int errorHandler = 0);

    CEGUI::Event::Connection subscribeTo(CEGUI::EventSet& source, const String& event);
    /// Also true if it was never subscribed.
    bool isSubscribed() const { return !m_subscription || (*m_subscription)->connected(); }

    bool operator()(const EventArgs& args) const { return answer(args).value_or(true); }
    /// None when it fails.
    std::optional<bool> answer(const EventArgs& args) const;

private:
    std::shared_ptr<CEGUI::Event::Connection> m_subscription; ///< shared with its copies, of which the event has one
    lua_State* m_state;
    ::script::Value m_function, m_errorHandler;
    std::optional<::script::Value> m_self;
};

/// The handler of that name. Throws when the GUI runs without scripts.
ScriptHandler scriptHandler(const String& function);

/// Gives `subscribeEvent` to all that has events, and `subscriberEventLongPress` and `subscriberEventDrag` to windows.
void installSubscriptions(lua_State* state);

} // namespace gui
