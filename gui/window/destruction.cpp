#include "gui/window/destruction.h"

#include "gui/system/system.h"
#include "gui/window/handlers_wait.h"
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

} // namespace

bool putOffDestruction(Window& window)
{
    // The library has taken it off its list by then, unless it was asked in the wrong place.
    if (!(isTelling() || HandlersWait::isLibraryBusy()) || !isRunning() ||
        CEGUI::WindowManager::getSingleton().isAlive(&window))
        return false;
    unfinished.push_back(&window);
    takeLeave(window);
    if (Window* parent = window.getParent())
        parent->removeChild(&window);
    if (Window* touched = system().context().getInputCaptureWindow(); touched && internals::isWithin(*touched, &window))
        touched->releaseInput();
    return true;
}

void finishDestructions()
{
    while (!unfinished.empty()) {
        Window* window = unfinished.back();
        unfinished.pop_back();
        survive([&] { window->destroy(); });
    }
}

} // namespace gui
