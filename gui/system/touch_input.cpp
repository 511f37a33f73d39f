/*
 * Turns a finger's touches into mouse events for the library's windows. Presses and releases are
 * aimed at wherever the pointer is, so it has to be moved there first. countPress notes each press
 * in m_clicks, and the release is compared with that note to tell a tap, a click or a double click
 * from a drag. Handlers may close windows or clear these notes, so they are looked at anew after a
 * handler has run. The soft keyboard opens at the press for a box that can't pan, and at a tap's
 * release for one that can.
 */
#include "gui/system/touch_input.h"

#include "gui/system/system.h"
#include "gui/widgets/scrolling/scrollbar.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <cmath>

namespace gui {
namespace {

using internals::Opened;

constexpr int kPhaseEnded = 3;
constexpr int kMostClicks = 3;
/// To each side. Further off, a finger scrolls.
constexpr float kTremble = 30;

CEGUI::GUIContext& context()
{
    return system().context();
}

/// Answers whether the window handled it.
bool send(void (Window::*handler)(MouseEventArgs&), MouseEventArgs args)
{
    // Without a window nothing is sent and the answer is false. A handler writes into this copy,
    // so the caller's arguments stay as they were.
    if (args.window)
        survive([&] { (args.window->*handler)(args); });
    return args.handled != 0;
}

/// Unless a handler of the touch has closed the box, or opened something modal over it.
void openKeyboardFor(const MouseEventArgs& touch)
{
    Window* window = touch.window;
    // Null and dying windows are sorted out before of() looks at them.
    if (!window || isDying(*window) || !of(window).isEditArea() || !window->isEffectiveVisible() ||
        !window->isHit(touch.position))
        return;
    survive([&] {
        system().SetKeyBordTagetWnd(window);
        system().HandleClickEditArea(of(window).editedText());
    });
}

/// There a press may begin a scroll, so only a tap opens the keyboard.
bool mayScroll(Window* window)
{
    return window && of(window).gestures().watchesPans();
}

/// The library finds this window only when asked, and then tells it and the one before.
Window* windowUnderPointer()
{
    Window* window = nullptr;
    survive([&] { window = context().getWindowContainingMouse(); });
    return window;
}

/// The window whose capture has to end when the finger is gone, if any.
Window* captureToEnd()
{
    Window* capture = context().getInputCaptureWindow();
    // A dying window loses its capture without being asked whether it keeps it.
    return capture && (isDying(*capture) || !of(capture).keepsCapture()) ? capture : nullptr;
}

} // namespace

Vector2f TouchInput::pointerPosition() const
{
    return context().getMouseCursor().getPosition();
}

void TouchInput::setPointerPosition(const Vector2f& position)
{
    // Set on the cursor itself rather than injected, so no move is sent. The second call only
    // marks the window under the pointer as out of date.
    context().getMouseCursor().setPosition(position);
    context().updateWindowContainingMouse();
}

MouseEventArgs TouchInput::pointerArgs(Window* window, CEGUI::MouseButton button) const
{
    MouseEventArgs args(window);
    args.position = window ? window->getUnprojectedPosition(pointerPosition()) : pointerPosition();
    args.moveDelta = {0, 0};
    args.button = button;
    args.sysKeys = m_heldButtons.get();
    args.wheelChange = 0;
    args.clickCount = 0;
    return args;
}

Window* TouchInput::getTargetWndAtPosition(const Vector2f& point, bool allowDisabled) const
{
    Window* sheet = system().visibleSheet();
    Window* child = sheet ? sheet->getTargetChildAtPosition(point, allowDisabled) : nullptr;
    return child ? child : sheet;
}

Window* TouchInput::getTargetWindow(const Vector2f& point, bool allowDisabled) const
{
    Window* capture = context().getInputCaptureWindow();
    if (!capture || !system().visibleSheet())
        return getTargetWndAtPosition(point, allowDisabled);
    // A capturing window that distributes its input gives way to its child at the point, and takes
    // the event itself where there is none.
    Window* child =
        capture->distributesCapturedInputs() ? capture->getTargetChildAtPosition(point, allowDisabled) : nullptr;
    return child ? child : capture;
}

bool TouchInput::TestPointOnEditWnd(float x, float y) const
{
    Window* window = getTargetWndAtPosition({x, y});
    return window && of(window).isEditArea();
}

bool TouchInput::injectMousePosition(float x, float y)
{
    bool handled = false;
    survive([&] { handled = context().injectMousePosition(x, y); });
    return handled;
}

bool TouchInput::injectMouseMove(float dx, float dy)
{
    bool handled = false;
    survive([&] { handled = context().injectMouseMove(dx, dy); });
    return handled;
}

bool TouchInput::isNear(const ClickTracker& clicks, const MouseEventArgs& touch)
{
    // Each axis is judged by itself, and the limit is excluded: 29 across and 29 down is near, 30
    // across is not. An empty tracker is near nothing, so a true answer also means that
    // touch.window is not null.
    const Vector2f way = touch.position - clicks.lastPlace;
    return clicks.window && clicks.window == touch.window && std::abs(way.d_x) < kTremble &&
           std::abs(way.d_y) < kTremble;
}

int TouchInput::countPress(const MouseEventArgs& press)
{
    ClickTracker& clicks = m_clicks[press.button];
    const double now = System::currentTime();
    const float timeout = context().getMouseButtonMultiClickTimeout();
    // A timeout of zero sets no limit.
    const bool isLate = timeout > 0 && now - clicks.lastPress > timeout;
    // Three quick presses on a window that wants multi-clicks count 1, 2, 3, and a fourth starts
    // again at 1; on other windows each counts 1. A null press.window fails isNear, so the last
    // test never follows it.
    if (isLate || !isNear(clicks, press) || clicks.count == kMostClicks || !press.window->wantsMultiClickEvents())
        clicks = {press.window};
    // The place moves with every press, so each is measured from the one before and not from the
    // first.
    clicks.lastPlace = press.position;
    clicks.lastPress = now;
    return ++clicks.count;
}

bool TouchInput::injectMouseButtonDown(CEGUI::MouseButton button)
{
    // The last touch never ended, and its window would get this one.
    if (Window* stale = captureToEnd();
        stale && button == CEGUI::LeftButton && (m_heldButtons.get() & CEGUI::LeftMouse))
        survive([&] { stale->releaseInput(); });
    m_heldButtons.mouseButtonPressed(button);

    // The window that the pointer has come from must hear of it before the press, not in the middle of it.
    context().updateWindowContainingMouse();
    windowUnderPointer();

    // Aimed only after a stale capture has ended, or getTargetWindow would still answer with that
    // window.
    MouseEventArgs press = pointerArgs(getTargetWindow(pointerPosition()), button);
    press.clickCount = countPress(press);
    catchWhatGlides(press.window);
    const bool handled = send(&Opened::onMouseButtonDown, press);
    if (!mayScroll(press.window))
        openKeyboardFor(press);
    return handled;
}

bool TouchInput::injectMouseButtonUp(CEGUI::MouseButton button)
{
    m_heldButtons.mouseButtonReleased(button);
    MouseEventArgs release = pointerArgs(getTargetWindow(pointerPosition()), button);
    release.clickCount = m_clicks[button].count;
    if (isTap(release)) // it is for what was pressed, wherever the finger has trembled to
        release.position = m_clicks[button].lastPlace;

    // Noted before the handler runs, since that may change the capture.
    Window* touched = captureToEnd();
    bool handled = send(&Opened::onMouseButtonUp, release);
    if (touched)
        survive([&] { touched->releaseInput(); });
    handled |= raiseClick(release);
    // Asked again, because forgetClicksOn may have emptied the tracker during the handlers. A true
    // answer also means that release.window is set, which of() needs.
    if (isTap(release) && mayScroll(release.window) && !of(release.window).gestureTookRelease())
        openKeyboardFor(release);
    // A click handler may have captured the input since, and the finger is gone.
    if (captureToEnd())
        context().setInputCaptureWindow(nullptr);
    context().updateWindowContainingMouse();
    return handled;
}

bool TouchInput::isTap(const MouseEventArgs& release) const
{
    return isNear(m_clicks[release.button], release);
}

bool TouchInput::raiseClick(MouseEventArgs release)
{
    const ClickTracker& clicks = m_clicks[release.button];
    const float timeout = context().getMouseButtonClickTimeout();
    const bool isLate = timeout > 0 && System::currentTime() - clicks.lastPress > timeout;
    if (!context().isMouseClickEventGenerationEnabled() || isLate || !isTap(release))
        return false;
    // Two quick taps give a click and then a double click. A third, counted 3, gives neither.
    if (clicks.count == 1)
        return send(&Opened::onMouseClicked, release);
    return clicks.count == 2 && release.window->wantsMultiClickEvents() && send(&Opened::onMouseDoubleClicked, release);
}

void TouchInput::cancelTouch()
{
    if (!(m_heldButtons.get() & CEGUI::LeftMouse))
        return;
    m_heldButtons.mouseButtonReleased(CEGUI::LeftButton);
    // Emptied before the window hears of the loss, so nothing later can pass for a tap of this
    // touch.
    if (const ClickTracker touch = std::exchange(m_clicks[CEGUI::LeftButton], {}); touch.window) {
        setPointerPosition(touch.lastPlace);
        of(*touch.window).loseTouch(true);
    }
    if (Window* capture = captureToEnd())
        survive([&] { capture->releaseInput(); });
}

void TouchInput::forgetClicksOn(const Window& window)
{
    for (ClickTracker& clicks : m_clicks)
        if (clicks.window == &window)
            clicks = {};
}

bool TouchInput::injectMouseDrag(int phase, float x, float y, float speed)
{
    if (phase != kPhaseEnded) {
        setPointerPosition({x, y});
        return false;
    }
    MouseEventArgs leave = pointerArgs(getTargetWindow(pointerPosition()));
    // At the end x and y don't move the pointer. They travel as moveDelta, the speed as
    // wheelChange and the phase as clickCount, and handlers find them there.
    leave.moveDelta = {x, y};
    leave.wheelChange = speed;
    leave.clickCount = phase;
    return send(&Opened::onMouseLeaves, leave);
}

// A flick through the chat may end on the input box.
void TouchInput::openKeyboardForGesture() const
{
    Window* target = getTargetWindow(pointerPosition());
    // With no press noted and no window here both sides are null, and openKeyboardFor then returns
    // at once.
    if (target == m_clicks[CEGUI::LeftButton].window && !mayScroll(target))
        openKeyboardFor(pointerArgs(target));
}

bool TouchInput::injectMouseSlide(int, float x, float y, float)
{
    setPointerPosition({x, y});
    openKeyboardForGesture();
    return false;
}

bool TouchInput::injectLongPress(CEGUI::MouseButton, int)
{
    openKeyboardForGesture();
    return false;
}

void TouchInput::OnMouseLeaveWindow()
{
    send(&Opened::onMouseLeaves, pointerArgs(windowUnderPointer()));
}

} // namespace gui
