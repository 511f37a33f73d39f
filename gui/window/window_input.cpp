/*
 * Sits between the library's input events and a window's subscribers: each filter offers an event
 * to the window's gesture recognizers and answers whether the subscribers are told. What one
 * filter notes steers later ones: filterPress may owe its subscribers the press, filterRelease
 * pays that at a tap and records whether a gesture took the release, and the click filters read
 * that record. Slides, drags and right-button closes that a window does not take itself climb from
 * parent to parent.
 */
#include "gui/window/window_input.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <ranges>

namespace gui {
namespace {

using Gesture::GestureRecognizerType;

constexpr char kDropListType[] = "TaharezLook/ComboDropList";

const MouseEventArgs& asMouse(const EventArgs& e)
{
    return static_cast<const MouseEventArgs&>(e);
}

WindowInput::Recognizer* recognizerOf(const EventArgs& e)
{
    return static_cast<const GestureEventArgs&>(e).d_Recognizer;
}

Window* findKeyboardTarget(Window& parent)
{
    // Walked from the end, so what is drawn last, and lies on top, is tried first.
    for (Window* child : internals::drawList(parent) | std::views::reverse) {
        // A hidden, disabled or dying child rules out everything inside it too.
        if (!child->isVisible() || child->isDisabled() || isDying(*child))
            continue;
        if (Window* inner = findKeyboardTarget(*child))
            return inner;
        // A drop list is returned whether or not it takes text, so edit areas drawn beneath it are
        // not reached.
        if (child->getType() == kDropListType || (!child->isMousePassThroughEnabled() && of(*child).isEditArea()))
            return child;
    }
    return nullptr;
}

} // namespace

bool WindowInput::isInputFocus() const
{
    return isEditArea() && system().getKeyboardTargetWindow() == &m_window;
}

Window* WindowInput::GetKeyBoardTargetWnd() const
{
    return findKeyboardTarget(m_window);
}

void WindowInput::subscriberEventLongPress(const CEGUI::SubscriberSlot& handler)
{
    m_gestures.AddRecoginzer(GestureRecognizerType::LongPress, handler);
}

void WindowInput::subscriberEventDrag(const CEGUI::SubscriberSlot& handler)
{
    m_gestures.AddRecoginzer(GestureRecognizerType::Pan, handler);
}

void WindowInput::EnableLongPress(bool on)
{
    // The exchange keeps a second call from adding another recognizer, which would call the
    // handler twice for one gesture.
    if (on && !std::exchange(m_longPressEnabled, true))
        subscriberEventLongPress({&WindowInput::HandleLongPress, this});
}

void WindowInput::EnableDrag(bool on)
{
    if (on && !std::exchange(m_dragEnabled, true))
        subscriberEventDrag({&WindowInput::HandleDrag, this});
}

bool WindowInput::HandleLongPress(const EventArgs& e)
{
    return onLongPress(recognizerOf(e));
}

bool WindowInput::HandleDrag(const EventArgs& e)
{
    return onMouseDrag(recognizerOf(e));
}

bool WindowInput::onMouseSlide(Recognizer* recognizer)
{
    // Null when the recognizer was driven by something other than a mouse event; then no window on
    // the way up fires.
    const auto* cause = dynamic_cast<const MouseEventArgs*>(recognizer->GetEvent());
    if (d_slideEnabled && cause) {
        MouseEventArgs args(*cause);
        m_window.fireEvent(EventSlide, args, Window::EventNamespace);
    } else if (Window* parent = m_window.getParent()) {
        of(*parent).onMouseSlide(recognizer);
    }
    return true;
}

void WindowInput::onDragMove(const Vector2f& delta)
{
    if (d_passInputToParent && m_handleDragMove)
        of(m_window).offsetPixelPosition(delta);
    else if (Window* parent = m_window.getParent())
        of(*parent).onDragMove(delta);
}

void WindowInput::OnRightButtonClose()
{
    if (d_passInputToParent && m_handleDragMove && d_rightButtonCloseEnabled) {
        // Made anew for the window that closes, since the press that arrived was meant for the
        // window where the climb began.
        MouseEventArgs press = system().pointerArgs(&m_window, CEGUI::RightButton);
        of(m_window).tellSubscribers(Window::EventMouseButtonDown, press, Window::EventNamespace);
    } else if (Window* parent = m_window.getParent()) {
        of(*parent).OnRightButtonClose();
    }
}

void WindowInput::CheckGuideEnd(CEGUI::MouseButton button)
{
    // Cleared before the event is fired, so a handler may set a new guide and keep it. Other
    // buttons leave the state alone.
    if ((button == CEGUI::LeftButton || button == CEGUI::RightButton) && std::exchange(m_guideState, false))
        internals::fire(m_window, EventGuideEnd);
}

bool WindowInput::isHeldInPlace() const
{
    return m_gestures.CanReleaseCapture() && system().isTap(system().pointerArgs(&m_window, CEGUI::LeftButton));
}

bool WindowInput::filterPress(EventArgs& e)
{
    if (m_isInTap) // what the library does at a press has been put off until now, but the press was told
        return false;
    const MouseEventArgs& press = asMouse(e);
    // A repeat reaches the subscribers while the finger stays in place, and then the tap owes them
    // nothing. Once it has moved or scrolls, the repeating is stopped.
    if (internals::isRepeatingPress(m_window)) {
        if (isHeldInPlace()) {
            m_owesPress = false;
            return true;
        }
        m_window.*& internals::Opened::d_repeatButton = CEGUI::NoButton; // which ends that
        return false;
    }
    // Before the recognizers see the press, because filterMove offers them moves only while some
    // window has the capture.
    if (press.button == CEGUI::LeftButton)
        m_window.captureInput();
    if (m_gestures.offer(&Recognizer::onMouseButtonDown, press))
        return false;
    if (press.button == CEGUI::RightButton && d_passInputToParent) {
        // This tells the closing window's subscribers itself; letting the press through as well
        // would tell them twice where that window is this one.
        OnRightButtonClose();
        return false;
    }
    // A left press on a repeating window is owed and held back here; a right press that gets this
    // far is told at once.
    m_owesPress = press.button == CEGUI::LeftButton && (m_pressWaits || m_window.isMouseAutoRepeatEnabled());
    return !m_owesPress;
}

bool WindowInput::filterRelease(EventArgs& e)
{
    auto& release = static_cast<MouseEventArgs&>(e);
    m_gestureTookRelease = m_gestures.offer(&Recognizer::onMouseButtonUp, release);
    if (!m_gestureTookRelease && system().isTap(release)) {
        // While this is set filterPress refuses every press, so it has to be cleared again
        // whatever onTap does.
        m_isInTap = true;
        survive([&] { onTap(release); });
        m_isInTap = false;
        // onTap may have closed the window. The debt is cleared even then.
        if (std::exchange(m_owesPress, false) && !isDying(m_window)) {
            MouseEventArgs press(release);
            of(m_window).tellSubscribers(Window::EventMouseButtonDown, press, Window::EventNamespace);
        }
    }
    return !m_gestureTookRelease && !isDying(m_window);
}

bool WindowInput::filterClick(EventArgs& e)
{
    // Relies on the release coming before its click. A guide stays set when a gesture took the
    // release.
    if (m_gestureTookRelease)
        return false;
    CheckGuideEnd(asMouse(e).button);
    return !isDying(m_window);
}

bool WindowInput::filterDoubleClick(EventArgs&)
{
    return !m_gestureTookRelease;
}

bool WindowInput::filterMove(EventArgs& e)
{
    const Window* capture = m_window.getCaptureWindow();
    // Without a touch, moves go to the subscribers and no recognizer sees them.
    const bool isTouched = capture && internals::isWithin(*capture, &m_window);
    return !isTouched || !m_gestures.offer(&Recognizer::onMouseMove, asMouse(e));
}

bool WindowInput::filterLeave(EventArgs& e)
{
    return !m_gestures.offer(&Recognizer::onMouseLeaves, asMouse(e));
}

bool WindowInput::filterUpdate(EventArgs& e)
{
    return !isDying(m_window) && !m_gestures.offer(&Recognizer::update, static_cast<const CEGUI::UpdateEventArgs&>(e));
}

void WindowInput::afterLeave()
{
    // A gesture that still needs the capture keeps it, or filterMove would offer it no further
    // moves.
    if (m_releaseOnLeave && !keepsCapture() && m_gestures.CanReleaseCapture())
        m_window.releaseInput();
}

void WindowInput::loseTouch(bool isFingerGone)
{
    if (isDying(m_window))
        return;
    const MouseEventArgs here = system().pointerArgs(&m_window);
    m_gestures.offer(&Recognizer::onTouchLost, here);
    // A long press outlasts the capture, which any window that opens takes away, but not its window's use.
    if (isFingerGone || m_window.isEffectiveDisabled())
        m_gestures.offer(&Recognizer::onMouseLeaves, here);
}

} // namespace gui
