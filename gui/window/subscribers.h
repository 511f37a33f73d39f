#pragma once

#include "gui/library.h"

// The library doesn't survive a handler that ends a subscription to the event that it is called for, its own above all.
// A window that is destroyed in such a handler ends many. So our event sets subscribe and tell in this way.

namespace gui {

/// `handler` in a form that lasts until it has returned, even if its subscription ends before.
CEGUI::Event::Subscriber lasting(const CEGUI::Event::Subscriber& handler);

/// Calls the event's present subscribers, but for those whose subscription ends meanwhile. One that throws keeps the
/// event from none of the others.
void tellSubscribers(CEGUI::EventSet& source, const String& event, EventArgs& args);
/// Those of the global event set first.
void tellAllSubscribers(CEGUI::EventSet& source, const String& event, EventArgs& args, const String& eventNamespace);

/// The window that an event is about; null where it is about none, or one that has gone.
const Window* windowOf(const EventArgs& args);

/// Whether a handler is running.
bool isTelling();

/// An event set that isn't a window.
template <class Base>
class BasicEventSource : public Base {
public:
    using Base::subscribeEvent;

    CEGUI::Event::Connection subscribeEvent(const String& event, CEGUI::Event::Subscriber handler) override
    {
        return Base::subscribeEvent(event, lasting(handler));
    }

    CEGUI::Event::Connection subscribeEvent(const String& event, CEGUI::Event::Group group,
                                            CEGUI::Event::Subscriber handler) override
    {
        return Base::subscribeEvent(event, group, lasting(handler));
    }

    void fireEvent(const String& event, EventArgs& args, const String& eventNamespace = "") override
    {
        tellAllSubscribers(*this, event, args, eventNamespace);
    }
};

using EventSource = BasicEventSource<CEGUI::EventSet>;

} // namespace gui
