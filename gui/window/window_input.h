#pragma once

#include "gui/window/gestures.h"

namespace gui {

/// How a window takes touches, gestures and typed text. Widgets override the virtual functions.
class WindowInput {
public:
    using Recognizer = Gesture::CEGUIGestureRecognizer;

    explicit WindowInput(Window& window) : m_window(window) {}
    virtual ~WindowInput() = default;

    /// Whether the window takes typed text now.
    virtual bool isEditArea() const { return false; }
    /// Whether typed text goes to this window.
    bool isInputFocus() const;
    /// The content as the soft keyboard shows it.
    virtual String editedText() const { return m_window.getText(); }
    /// The keyboard's line was `before` and is `after`.
    virtual void changeLine(const String& /*before*/, const String& /*after*/) {}
    /// The topmost window inside this one that could take typed text; null when there is none.
    Window* GetKeyBoardTargetWnd() const;

    /// The handlers get GestureEventArgs. A gesture that takes a release suppresses its click.
    void subscriberEventLongPress(const CEGUI::SubscriberSlot& handler);
    void subscriberEventDrag(const CEGUI::SubscriberSlot& handler);
    /// Has onLongPress or onMouseDrag called from now on; a gesture cannot be turned off again.
    void EnableLongPress(bool on);
    void EnableDrag(bool on);
    virtual bool onLongPress(Recognizer*) { return true; }
    virtual bool onMouseDrag(Recognizer*) { return true; }
    /// Fires EventSlide on the nearest window that has slides enabled.
    virtual bool onMouseSlide(Recognizer* recognizer);
    /// The finger was lifted where it went down, and no gesture took the release. Here acts whatever may lie in
    /// something that scrolls, for which a press may be the beginning of that. It comes before "MouseButtonUp".
    virtual void onTap(MouseEventArgs&) {}
    /// From now on "MouseButtonDown" comes at the tap. So it does for every window that repeats its press while it is
    /// held, unless it has repeated it by then.
    void tellPressAtTap() { m_pressWaits = true; }
    /// Whether a finger still is where it pressed the window, and scrolls nothing.
    bool isHeldInPlace() const;
    Gesture::CEGUIGestureRecognizerManager& gestures() { return m_gestures; }
    bool gestureTookRelease() const { return m_gestureTookRelease; }
    bool d_slideEnabled = false;

    /// Moves the nearest window that may be dragged.
    virtual void onDragMove(const Vector2f& delta);
    void SetHandleDragMove(bool on) { m_handleDragMove = on; }
    bool handlesDragMove() const { return m_handleDragMove; }
    /// Hands a right-button press to the nearest window that closes on it.
    void OnRightButtonClose();
    bool d_passInputToParent = false;
    bool d_rightButtonCloseEnabled = true;

    /// A window that the new-player guide points at fires EventGuideEnd at its next click.
    void SetGuideState(bool on) { m_guideState = on; }
    bool HasGuide() const { return m_guideState; }
    virtual void CheckGuideEnd(CEGUI::MouseButton button);

    /// Whether the window gives up the capture when the finger leaves it.
    void SetMouseLeaveReleaseInput(bool on) { m_releaseOnLeave = on; }
    /// Ends a gesture whose release can no longer arrive. Unless the finger is gone a long press goes on.
    void loseTouch(bool isFingerGone = false);
    /// For windows that hold the capture from one touch to the next, as an open drop list does.
    virtual bool keepsCapture() const { return false; }

protected:
    // Each runs where the library fires the event, and says whether its subscribers are to be told.
    bool filterPress(EventArgs& e);
    bool filterRelease(EventArgs& e);
    bool filterClick(EventArgs& e);
    bool filterDoubleClick(EventArgs& e);
    bool filterMove(EventArgs& e);
    bool filterLeave(EventArgs& e);
    bool filterUpdate(EventArgs& e);

    void afterLeave();

private:
    bool HandleLongPress(const EventArgs& e);
    bool HandleDrag(const EventArgs& e);

    Window& m_window;
    Gesture::CEGUIGestureRecognizerManager m_gestures;
    bool m_gestureTookRelease = false;
    bool m_isInTap = false;
    bool m_pressWaits = false;
    bool m_owesPress = false; ///< to its subscribers
    bool m_longPressEnabled = false;
    bool m_dragEnabled = false;
    bool m_handleDragMove = false;
    bool m_guideState = false;
    bool m_releaseOnLeave = true;
};

} // namespace gui
