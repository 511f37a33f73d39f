#include "gui/system/global_events.h"

#include "gui/window/internals.h"
#include "gui/window/subscribers.h"

namespace gui {
namespace {

/// Whether `fullName` is "namespace/name".
bool joins(const String& fullName, const String& eventNamespace, const String& name)
{
    const size_t slash = eventNamespace.length();
    return fullName.length() == slash + 1 + name.length() && fullName[slash] == '/' &&
           fullName.compare(slash + 1, name.length(), name) == 0 && fullName.compare(0, slash, eventNamespace) == 0;
}

class ThriftyGlobalEventSet : public BasicEventSource<CEGUI::GlobalEventSet> {
public:
    void fireEvent(const String& name, EventArgs& args, const String& eventNamespace) override
    {
        // Every event of every window comes by here, and hardly one has a subscriber.
        for (const auto& [fullName, event] : d_events)
            if (joins(fullName, eventNamespace, name))
                return tellSubscribers(*this, fullName, args);
    }
};

bool tellWindowsOfFontSize(const EventArgs& args)
{
    std::vector<Window*> all; // their handlers may add some and take some away
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        all.push_back(windows.getCurrentValue());
    for (Window* window : all) {
        (window->*&internals::Opened::handleFontRenderSizeChange)(args);
        window->invalidate(); // mark-up may name another font than the window's, and fonts borrow each other's digits
    }
    return true;
}

} // namespace

void replaceGlobalEventSet()
{
    delete CEGUI::GlobalEventSet::getSingletonPtr();
    auto* events = new ThriftyGlobalEventSet;
    events->subscribeEvent(CEGUI::Font::EventNamespace + "/" + CEGUI::Font::EventRenderSizeChanged,
                           CEGUI::Event::Subscriber(tellWindowsOfFontSize));
}

void sparePointerSearches()
{
    using CEGUI::WindowManager;
    const auto setKnown = [](bool known) {
        return CEGUI::Event::Subscriber([known](const EventArgs&) {
            auto& context = CEGUI::System::getSingleton().getDefaultGUIContext();
            context.*& internals::OpenedContext::d_windowContainingMouseIsUpToDate = known;
            return true;
        });
    };
    auto& windows = WindowManager::getSingleton();
    windows.subscribeEvent(WindowManager::EventWindowDestroyed, CEGUI::Event::Group(0), setKnown(true));
    windows.subscribeEvent(WindowManager::EventWindowDestroyed, setKnown(false));
}

} // namespace gui
