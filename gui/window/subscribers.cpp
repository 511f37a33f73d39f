/*
 * Calls an event's subscribers so that handlers may end subscriptions, destroy windows or cause
 * further events meanwhile. lasting() wraps a handler so that it outlives its own subscription
 * while it runs. tellSubscribers copies the present connections onto a shared stack and works
 * through its own stretch of it; tellAllSubscribers serves the global event set before that.
 */
#include "gui/window/subscribers.h"

#include "gui/system/errors.h"
#include "gui/text/strings.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <memory>
#include <vector>

namespace gui {
namespace {

using CEGUI::BoundSlot;
using CEGUI::Event;

class LastingHandler {
public:
    explicit LastingHandler(const Event::Subscriber& handler)
        : m_handler(new Event::Subscriber(handler), [](Event::Subscriber* ended) {
              ended->cleanup();
              delete ended;
          })
    {
    }

    bool operator()(const EventArgs& args) const
    {
        // This local share keeps the subscriber alive if the handler ends its own subscription.
        const auto running = m_handler;
        return (*running)(args);
    }

private:
    std::shared_ptr<const Event::Subscriber> m_handler;
};

const auto [kHandler] = privateMembers(internals::OfSlots{});

/// Those who are being told, as a stack: handlers cause events too.
std::vector<Event::Connection> listeners;

/// For the log.
struct HandlerOf {
    const String& event;
    const EventArgs& args;
};

std::string nameOf(const HandlerOf& handler)
{
    const Window* window = windowOf(handler.args);
    return "a handler of " + toUtf8(handler.event) + (window ? " of '" + toUtf8(window->getName()) + "'" : "");
}

} // namespace

Event::Subscriber lasting(const Event::Subscriber& handler)
{
    return LastingHandler(handler);
}

const Window* windowOf(const EventArgs& args)
{
    const auto* ofWindow = dynamic_cast<const WindowEventArgs*>(&args);
    const auto* ofElement = dynamic_cast<const CEGUI::ElementEventArgs*>(&args);
    const auto* window = ofWindow    ? ofWindow->window
                         : ofElement ? static_cast<const Window*>(ofElement->element)
                                     : nullptr;
    // The address is looked up among the known windows before anybody uses it, as the window may
    // be gone.
    return isWindow(window) ? window : nullptr;
}

bool isTelling()
{
    return !listeners.empty();
}

void tellSubscribers(CEGUI::EventSet& source, const String& event, EventArgs& args)
{
    Event* told = source.isMuted() ? nullptr : source.getEventObject(event);
    if (!told)
        return;

    struct Round {
        // Cuts the stack back however the round ends. If a handler in a round of 3 causes an event
        // with 2 subscribers, the stack grows to 5, the inner round visits 3 and 4, and 3 remain.
        ~Round() { listeners.resize(first); }

        const size_t first = listeners.size();
    } const round;
    for (const auto& [group, slot] : told->*&internals::OpenedEvent::d_slots)
        listeners.push_back(slot);
    // Goes by index with a fixed end, because nested rounds may reallocate the vector. Handlers
    // subscribed during the round are not in it.
    for (size_t next = round.first, end = listeners.size(); next < end; ++next) {
        const BoundSlot& slot = *listeners[next];
        // Asked right before the call, since an earlier handler may have ended this subscription.
        if (slot.connected() && survive([&] { return (*(slot.*kHandler))(args); }, HandlerOf{event, args}))
            ++args.handled;
    }
}

void tellAllSubscribers(CEGUI::EventSet& source, const String& event, EventArgs& args, const String& eventNamespace)
{
    if (auto* global = CEGUI::GlobalEventSet::getSingletonPtr())
        global->fireEvent(event, args, eventNamespace);
    tellSubscribers(source, event, args);
}

} // namespace gui
