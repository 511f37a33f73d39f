#include "gui/window/destruction.h"

#include "gui/renderer/render_targets.h"
#include "gui/renderer/renderer.h"
#include "gui/script/subscriptions.h"
#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/subscribers.h"
#include "gui/window/window_extras.h"

namespace gui {
namespace {

std::vector<Window*> unfinished;

/// Tells those who follow the window or anything inside it, as if they were gone.
void takeLeave(Window& window)
{
    if (isDying(window))
        return;
    WindowEventArgs args(&window);
    (window.*&internals::Opened::onDestructionStarted)(args);
    for (Window* child : of(window).children())
        if (child->getParent() == &window && child->isDestroyedByParent())
            takeLeave(*child);
    system().forget(window);
}

void takeAway(Window& window)
{
    takeLeave(window);
    if (Window* parent = window.getParent())
        parent->removeChild(&window);
    if (Window* touched = system().context().getInputCaptureWindow(); touched && internals::isWithin(*touched, &window))
        touched->releaseInput();
}

/// A window with a surface of its own is drawn while the library walks through its parent's list.
bool isListInUse()
{
    const Viewport* viewport = system().renderer().activeViewport();
    return HandlersWait::now() && viewport && viewport->cache();
}

} // namespace

bool putOffDestruction(Window& window)
{
    // The library has taken it off its list by then, unless it was asked in the wrong place.
    if (!(isTelling() || HandlersWait::now()) || !isRunning() || CEGUI::WindowManager::getSingleton().isAlive(&window))
        return false;
    unfinished.push_back(&window);
    if (!isListInUse())
        takeAway(window);
    return true;
}

void finishDestructions()
{
    for (Window* window : std::vector(unfinished)) // some are still in their parents
        guarded([&] { takeAway(*window); });
    while (!unfinished.empty()) {
        Window* window = unfinished.back();
        unfinished.pop_back();
        guarded([&] { window->destroy(); });
    }
}

} // namespace gui
