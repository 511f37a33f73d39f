/*
 * Keeps a list of windows that want to hear of changes in the drawing order, and calls onZChanged
 * on those that share the moved window's parent, or on all that parent's children when a global
 * subscriber exists.
 */
#include "gui/window/order_watchers.h"

#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <algorithm>
#include <vector>

namespace gui {
namespace {

// Plain pointers that are followed later, so a window has to be removed before it is destroyed.
std::vector<Window*> watchers;

void tell(Window& window)
{
    WindowEventArgs args(&window);
    (window.*&internals::Opened::onZChanged)(args);
}

/// Its subscribers hear of all windows.
bool isWatchedGlobally()
{
    static const String event = Window::EventNamespace + "/" + Window::EventZOrderChanged;
    return CEGUI::GlobalEventSet::getSingleton().isEventPresent(event);
}

} // namespace

void addOrderWatcher(Window& window)
{
    if (std::ranges::find(watchers, &window) == watchers.end())
        watchers.push_back(&window);
}

void removeOrderWatcher(const Window& window)
{
    std::erase(watchers, &window);
}

void tellOrderWatchers(Window& moved)
{
    Window* parent = moved.getParent();
    if (!parent)
        return tell(moved);
    moved.getGUIContext().markAsDirty();
    // A handler may take any window away.
    const std::vector<Window*> told = isWatchedGlobally() ? of(parent).children() : watchers;
    // The watchers may belong to other parents, and a handler called earlier in the loop may have
    // moved one.
    for (Window* window : told)
        if (window->getParent() == parent)
            tell(*window);
}

} // namespace gui
