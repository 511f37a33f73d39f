// Where the additions of WindowExtras hook into the library's window.

#include "gui/renderer/geometry_buffer.h"
#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/nesting.h"
#include "gui/window/order_watchers.h"
#include "gui/window/parts.h"
#include "gui/window/subscribers.h"
#include "gui/window/window_extras.h"

namespace gui {
namespace {

// The cast is unchecked, so this is for the events of added and removed children alone, whose
// arguments carry an element.
Window& childOf(const EventArgs& args)
{
    return static_cast<Window&>(*static_cast<const CEGUI::ElementEventArgs&>(args).element);
}

void refuseDeepNesting(Window& parent, Window& child)
{
    if (!wouldLieTooDeep(parent, child))
        return;
    // The child has already been added when this runs, so it is taken out again before the throw.
    parent.removeChild(&child);
    throw CEGUI::InvalidRequestException("Too many windows would lie within each other.");
}

} // namespace

const String& WindowExtras::subscribedEvent(const String& event)
{
    const String& name = currentEventName(event);
    // Watching starts with the first subscriber; afterZChange is what later tells the watchers.
    if (name == Window::EventZOrderChanged)
        addOrderWatcher(m_window);
    return name;
}

// Each widget's handlers call the base window's, which fire the event. So catching the event puts our step at the
// same place in all of them. The library fires with its own name objects, which makes their addresses enough.
void WindowExtras::dispatchEvent(const String& event, EventArgs& args, const String& eventNamespace)
{
    if (m_isAtRest) {
        // Something may have made the window visible again since layToRest. That is undone here,
        // and the event reaches neither filters, subscribers nor reactions.
        m_window.*& internals::Opened::d_visible = false;
        return;
    }
    if (isDying(m_window) && &event != &Window::EventDestructionStarted)
        return; // a handler might put something into it
    // A filter that refuses the event has already counted it as handled.
    if (!filterEvent(event, args))
        return;
    // The hook hears of it before the subscribers do, while our own reactions come after them.
    // Those reactions therefore see whatever state the handlers have left.
    if (&event == &Window::EventHidden || &event == &Window::EventDisabled ||
        &event == &Window::EventDestructionStarted)
        survive([&] { system().hooks.windowLeaves(m_window); });
    tellSubscribers(event, args, eventNamespace);
    reactToEvent(event, args);
}

bool WindowExtras::filterEvent(const String& event, EventArgs& args)
{
    static const std::pair<const String*, bool (WindowInput::*)(EventArgs&)> filters[] = {
        {&Window::EventUpdated, &WindowExtras::filterUpdate},
        {&Window::EventMouseButtonDown, &WindowExtras::filterPress},
        {&Window::EventMouseButtonUp, &WindowExtras::filterRelease},
        {&Window::EventMouseClick, &WindowExtras::filterClick},
        {&Window::EventMouseDoubleClick, &WindowExtras::filterDoubleClick},
        {&Window::EventMouseMove, &WindowExtras::filterMove},
        {&Window::EventMouseLeavesSurface, &WindowExtras::filterLeave},
    };
    for (const auto& [name, filter] : filters) {
        // Events outside the table pass. A refused press goes from 0 to 1 in `handled` and ends
        // here.
        if (name == &event && !(this->*filter)(args)) {
            ++args.handled;
            return false;
        }
    }
    return true;
}

void WindowExtras::tellSubscribers(const String& event, EventArgs& args, const String& eventNamespace)
{
    // Subscribers are filed under the name that subscribedEvent returned, so the event has to be
    // fired under the current name as well. The address comparisons elsewhere need the library's
    // own object instead.
    tellAllSubscribers(m_window, currentEventName(event), args, eventNamespace);
}

void WindowExtras::reactToEvent(const String& event, const EventArgs& args)
{
    if (&event == &Window::EventMouseLeavesSurface) {
        afterLeave();
    } else if (&event == &Window::EventInputCaptureLost) {
        // A handler that ran just before may have taken the capture again; then the touch goes on.
        if (!m_window.isCapturedByThis())
            loseTouch();
    } else if (&event == &Window::EventMoved) {
        RefreshAlignWindowPos();
    } else if (&event == &Window::EventShown || &event == &Window::EventEnabled) {
        system().checkModalTarget();
        updateKeyboardTarget();
    } else if (&event == &Window::EventHidden || &event == &Window::EventDisabled) {
        system().onWindowUnusable(m_window);
    } else if (&event == &Window::EventChildRemoved) {
        // A child that lives on gets its alpha back, since it may be used elsewhere. One that is
        // being destroyed is left as it is.
        if (!isDying(childOf(args)))
            of(childOf(args)).setDimmed(false);
        system().checkModalTarget();
        system().checkKeyboardTarget();
    } else if (&event == &Window::EventChildAdded) {
        // Comes first because it may throw: a refused child gets no turn number and no place in a
        // layer.
        refuseDeepNesting(m_window, childOf(args));
        if (childOf(args).isAutoWindow())
            checkPart(m_window, childOf(args));
        WindowExtras& child = of(childOf(args));
        child.openedAt = system().nextTurn();
        child.settleInLayer(true);
        // Holds for direct children of the sheet, not for windows deeper down.
        if (&m_window == system().getGUISheet())
            child.onAddedToSheet();
        system().checkModalTarget();
    } else if (&event == &Window::EventNameChanged) {
        system().names().rename(m_window);
    }
}

void WindowExtras::updateKeyboardTarget() const
{
    // Spares the search for each window of a layout that is still being built.
    if (m_window.getRootWindow() == system().getGUISheet())
        system().UpdateKeyBoardTargetWnd();
}

void WindowExtras::afterZChange()
{
    // The window settles in its layer before anybody is told, so watchers find the final order.
    // The last step is needed because another window may now lie under the pointer.
    settleInLayer(false);
    updateKeyboardTarget();
    tellOrderWatchers(m_window);
    system().context().updateWindowContainingMouse();
}

void WindowExtras::afterMoveToFront(bool wasClicked)
{
    // A click raises the window just where rising on click is enabled; a call from code needs
    // z-ordering alone.
    if (m_window.isZOrderingEnabled() && (!wasClicked || m_window.isRiseOnClickEnabled()))
        settleInLayer(true);
}

void WindowExtras::beforeScreenAreaChange()
{
    // Else the library places the caches in this one by where it was.
    if (auto* cache = static_cast<CEGUI::RenderingWindow*>(m_window.getRenderingSurface()))
        cache->setPosition(m_window.getUnclippedOuterRect().getFresh().getPosition());
}

void WindowExtras::afterScreenAreaChange()
{
    if (isScaled()) // the corner that it is scaled about has moved
        m_window.getGUIContext().markAsDirty();
    static const String event = EventScreenAreaChange;
    // Spares the firing where the event was never added to the window.
    if (m_window.isEventPresent(event))
        internals::fire(m_window, event);
}

void WindowExtras::beforeDraw(const CEGUI::RenderingContext& context)
{
    // Drawn before the window itself, so that it lies behind it.
    if (d_drawModalEffect && isModal())
        system().DrawModalStateEffect();

    if (context.owner == &m_window) { // whatever the engine draws in it comes with the screen's coordinates
        CEGUI::RenderTarget& cache = context.surface->getRenderTarget();
        cache.setArea({context.offset, cache.getArea().getSize()});
    }

    const Window* parent = m_window.getParent();
    // Reads what the parent noted in its own beforeDraw, so parents must be drawn before their
    // children. A window that owns the surface starts afresh.
    m_zoom = parent && context.owner != &m_window ? of(*parent).m_zoom : Zoom{};
    // Scaled about the top left corner, in coordinates of the surface: a window at 300, 200 on a
    // surface with offset 100, 50 is scaled about 200, 150.
    if (isScaled())
        m_zoom = m_zoom * Zoom::about(GetScreenPos() - context.offset, {getScale().d_x, getScale().d_y});

    // The click animation goes into this copy and not into m_zoom, so children do not inherit it.
    // A factor of 0 or 1 leaves the window as it is.
    Zoom own = m_zoom;
    if (const float click = GetClickAniScale(); click > 0 && click != 1)
        own = own * Zoom::about(GetScreenPosOfCenter() - context.offset, {click, click});
    static_cast<Qerro2DGeometryBuffer&>(m_window.getGeometryBuffer()).setZoom(own);
}

} // namespace gui
