#pragma once

#include "ui/framework/window_owner.h"

#include <memory>

/// Links a plus and a minus button to a number: a tap changes it by one, and holding a button changes it faster and
/// faster, until the finger moves on. Its windows may go before it or after it.
class CLongpress2IncrWindow : public ui::WindowOwner {
public:
    /// Only the number's window is needed. The bar shows the number's share of the maximum.
    static std::unique_ptr<CLongpress2IncrWindow> AddLink(gui::Window* addButton, gui::Window* reduceButton,
                                                          gui::Window* numberWindow, CEGUI::ProgressBar* bar = nullptr);

    /// The same for scripts: this one ends with the number's window, and is null without one.
    static CLongpress2IncrWindow* AddScriptLink(gui::Window* addButton, gui::Window* reduceButton,
                                                gui::Window* numberWindow, CEGUI::ProgressBar* bar);

    /// Off at first.
    void SetEnableClick(bool on) { m_takesClicks = on; }
    void SetMinNum(int minimum) { m_minimum = minimum; }
    /// 0 keeps the maximum, and makes holding do nothing.
    void SetMaxNum(int maximum);
    void SetCurNum(int number);
    /// The size of the next step of a held button.
    int GetIncr() const;

private:
    enum Direction { down = -1, none = 0, up = 1 };

    void link(gui::Window& button, Direction direction);
    void HandleLongress(const gui::EventArgs& args, Direction direction);
    void HandleUpdate(const gui::Window& button, Direction direction);
    bool HandleClicked(Direction direction);
    void HandleNumberChanged();
    void step(Direction direction, int size);
    void updateBar();

    ui::WindowRef m_numberWindow;
    ui::WindowRef m_bar;
    int m_number = 0;
    int m_minimum = 0;
    int m_maximum = 99;
    int m_stepCount = 0;
    /// Of the button that is held, or was last.
    Direction m_pressed = none;
    bool m_isHeld = false;
    bool m_takesClicks = false;
    bool m_stepsWhileHeld = true;
};
