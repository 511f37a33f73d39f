/*
 * Gives tests an offscreen surface connected to the global app, and a layer that records its calls
 * as text. The surface is made before the constructor's body tells the app its size, and the app
 * drops its layer before the surface goes.
 */
#pragma once

#include "platform/desktop/surface.h"

#include <gmock/gmock.h>

namespace plat {

class Screen : public testing::Test {
protected:
    Screen() { app().set_surface(surface.width(), surface.height()); }
    ~Screen() override { app().run(nullptr); }

    void lose_context()
    {
        surface.recreate_context();
        // The app has to be told about the surface again once the context is new.
        app().set_surface(surface.width(), surface.height());
    }

    Surface surface{{.width = 64, .height = 48, .offscreen = true}};
};

/// Writes down what it is told.
struct Diary : Layer, AppEvents {
    std::vector<std::string> entries;

    // Empties the list, so the next comparison sees just what came since.
    std::vector<std::string> take() { return std::exchange(entries, {}); }
    void note(std::string what, auto... numbers)
    {
        ((what += " " + std::to_string(int(numbers))), ...);
        entries.push_back(what);
    }

    bool launched() override { return true; }
    void to_background() override { note("background"); }
    void to_foreground() override { note("foreground"); }
    void long_press(int, const float* x, const float* y, GestureState state) override { note("hold", state, *x, *y); }
    void click(float x, float y) override { note("click", x, y); }
    void double_click(float x, float y) override { note("double", x, y); }
    void slide(GestureState state, float x, float y, float speed) override { note("slide", state, x, y, speed); }
    void drag(GestureState state, float x, float y, float dx, float dy) override { note("drag", state, x, y, dx, dy); }
};

} // namespace plat
