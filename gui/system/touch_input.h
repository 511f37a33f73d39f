#pragma once

#include "gui/library.h"

#include <array>

namespace gui {

/// Takes touches, in logical coordinates, to the windows. Use it instead of the library's GUIContext::inject…
/// functions. An injection answers whether a window took it; a phase is 1 (began), 2 (changed) or 3 (ended).
class TouchInput {
public:
    bool injectMousePosition(float x, float y);
    bool injectMouseMove(float dx, float dy);
    /// Every press arrives as a press; a click or a double click comes with the release.
    bool injectMouseButtonDown(CEGUI::MouseButton button);
    bool injectMouseButtonUp(CEGUI::MouseButton button);
    /// The phone has taken the finger away, which is no release: nothing is clicked, and what was carried is let go
    /// where it came from.
    void cancelTouch();
    /// Only moves the pointer and, at its end, leaves the window: the moves themselves come by injectMouseMove.
    bool injectMouseDrag(int phase, float x, float y, float speed);
    // These two only open the soft keyboard, over an edit area that they began on. Windows recognise their own
    // gestures.
    bool injectMouseSlide(int phase, float x, float y, float speed);
    bool injectLongPress(CEGUI::MouseButton button, int phase);
    void OnMouseLeaveWindow();

    Vector2f pointerPosition() const;
    /// Moves the pointer without telling any window.
    void setPointerPosition(const Vector2f& position);
    /// The topmost window at that point, else the sheet; null without a visible sheet.
    Window* getTargetWndAtPosition(const Vector2f& point, bool allowDisabled = false) const;
    /// The same, unless a window has captured the input.
    Window* getTargetWindow(const Vector2f& point, bool allowDisabled = false) const;
    bool TestPointOnEditWnd(float x, float y) const;
    /// Whether a finger is lifted where it went down. It may have trembled, by less than it takes to scroll.
    bool isTap(const MouseEventArgs& release) const;

    /// The arguments of an event for `window`, which may be null, where the pointer is now.
    MouseEventArgs pointerArgs(Window* window, CEGUI::MouseButton button = CEGUI::NoButton) const;

protected:
    void forgetClicksOn(const Window& window);

private:
    /// The presses that follow each other quickly on one spot.
    struct ClickTracker {
        Window* window = nullptr;
        Vector2f lastPlace{0, 0};
        int count = 0;
        double lastPress = 0;
    };

    static bool isNear(const ClickTracker& clicks, const MouseEventArgs& touch);
    int countPress(const MouseEventArgs& press);
    bool raiseClick(MouseEventArgs release);
    void openKeyboardForGesture() const;

    std::array<ClickTracker, CEGUI::MouseButtonCount> m_clicks;
    CEGUI::SystemKeys m_heldButtons;
};

} // namespace gui
