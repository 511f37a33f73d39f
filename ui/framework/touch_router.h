#pragma once

#include "app/frame/touch.h"
#include "gui/library.h"

class CDialog;

namespace ui {

/// Turns the engine's touches and gestures, in logical coordinates, into the GUI's input.
class TouchRouter {
public:
    /// True when the GUI took it, or a modal window keeps it from the world.
    bool OnWindowsMessage(const app::Touch& touch);

    // What a press at that point does to a tooltip or to the number pad: outside, it ends them.
    static void CheckToolTips(float x, float y, gui::Window* tip);
    static void CheckToolTips(float x, float y, CDialog* tip);
    static void CheckNumInputDlg(float x, float y, CDialog* pad);
    /// False when no item is being dragged.
    static bool moveFloatItem(float x, float y);

    // Hand a dragged skill or item to the cell under the pointer; true when that took it.
    static bool FloatSkillOnMouseButtonDown();
    static bool FloatItemOnMouseButtonDown();
    /// Hides the account dialog's own keyboard unless the pointer is on it. False when it doesn't show, or the
    /// pointer is on the button that toggles it.
    static bool TryCloseSoftkeybroad();

protected:
    /// The press was used up before it came here: its release and its click are nobody's either.
    void swallowTouch();

private:
    bool press(const gui::Vector2f& at);
    bool release(const gui::Vector2f& at);
    void cancel();
    bool move(const gui::Vector2f& at);
    bool longPress(app::Touch::Phase phase, const gui::Vector2f& at);
    bool drag(app::Touch::Phase phase, const gui::Vector2f& at);

    gui::Vector2f m_lastTouch{0, 0};
    gui::Vector2f m_dragStart{0, 0};
    bool m_isPressed = false;
    bool m_tookRelease = false;
};

} // namespace ui
