#pragma once

#include "platform/gl/gl_state.h"
#include "tests/fixture/engine_fixture.h"
#include "tests/support/colours.h"

namespace Lorivane {

// As they are drawn with and read back: red is the lowest byte.
inline constexpr uint32_t kBlack = 0xFF000000, kWhite = 0xFFFFFFFF, kRed = 0xFF0000FF, kGreen = 0xFF00FF00,
                          kBlue = 0xFFFF0000;

/// A started engine to draw single frames with.
class Drawing : public testing::Test {
protected:
    explicit Drawing(int width = 960, int height = 640) : game(width, height)
    {
        game.start();
        game.step();
    }

    Renderer& renderer() { return game.renderer(); }
    PictureHandle plain(uint32_t color) { return renderer().LoadPictureFromMem(test::plainPng(4, 4, color)); }

    /// Draws this in one frame, and answers how many draw calls that made.
    int frame(std::function<void()> draw)
    {
        const uint64_t& calls = plat::gl_state().counters().draw_calls;
        uint64_t before = 0;
        game.app.draw = [&] {
            before = calls;
            draw();
        };
        game.step();
        game.app.draw = [] {};
        return int(calls - before);
    }

    testing::AssertionResult shows(int x, int y, uint32_t color, int tolerance = 0)
    {
        return test::sameColour(game.pixel(x, y), color, tolerance) << " at " << x << ", " << y;
    }

    test::EngineFixture game;
};

} // namespace Lorivane
