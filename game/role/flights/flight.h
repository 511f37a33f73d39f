#pragma once

#include "gui/window/placement.h"
#include "ui/framework/windows.h"

#include <algorithm>

/// A straight way over the screen, with a duration for each axis. Times are in milliseconds.
struct Flight {
    gui::Vector2f start{0, 0};
    gui::Vector2f target{0, 0};
    int acrossTime = 1;
    int downTime = 1;

    gui::Vector2f placeAfter(int time) const
    {
        const auto share = [time](int duration) { return std::clamp(static_cast<float>(time) / duration, 0.f, 1.f); };
        return start + (target - start) * gui::Vector2f(share(acrossTime), share(downTime));
    }
};

/// A window of its own above all others, until this ends or the GUI is reset.
class FlyingWindow {
public:
    /// Without a name it gets a unique one.
    FlyingWindow(const char* type, const gui::String& name, const gui::Vector2f& at);
    FlyingWindow(const FlyingWindow&) = delete;
    ~FlyingWindow() { ui::destroyWindow(get()); }

    gui::Window* get() const { return m_window.get(); }
    void moveTo(const gui::Vector2f& place) const;

private:
    ui::WindowRef m_window;
};

/// The window whose name is the text of that tip, or null.
gui::Window* windowNamedByTip(int tip);
