/*
 * Steps the application by hand on a clock the test advances, and compares the calls a layer notes
 * with the expected order. While in the background a step still updates but neither draws nor
 * shows a frame. A second test points SDL at driver files that do not exist and reads the error.
 */
#include "base/clock.h"
#include "tests/platform/screen.h"

#include <SDL.h>

namespace plat {
namespace {

using testing::ElementsAre;
using Frames = Screen;

struct FrameDiary : Diary {
    // A diary dies before the fixture does, so it takes itself off the app first.
    ~FrameDiary() override { app().run(nullptr); }
    void update() override { note("update"); }
    void set_projection() override { note("projection"); }
    void draw() override { note("draw"); }
};

TEST_F(Frames, GoOnUndrawnInTheBackground)
{
    base::ManualClock clock;
    FrameDiary diary;
    app().start(diary);
    app().run(&diary);
    app().touch(TouchPhase::began, 3, 4);
    clock.advance(GestureRecogniser::long_press_time);
    app().step();
    EXPECT_THAT(diary.take(), ElementsAre("hold 1 3 4", "update", "projection", "draw"));

    app().pause();
    app().set_background(true);
    app().step();
    app().resume();
    EXPECT_THAT(diary.take(), ElementsAre("background", "update", "foreground"));
    EXPECT_EQ(surface.frames_shown(), 1);

    // Sixty steps of 40 ms each: 1000 / 40 = 25 frames a second.
    app().set_background(false);
    for (int frame = 0; frame < 60; ++frame) {
        clock.advance(40);
        app().step();
    }
    EXPECT_FLOAT_EQ(app().frame_rate(), 25);
}

TEST(Surface, SaysWhatToInstallWhenThereIsNoDriver)
{
    SDL_Quit(); // an earlier test's driver
    setenv("SDL_VIDEO_EGL_DRIVER", "/nowhere/libEGL.so", true);
    setenv("SDL_VIDEO_GL_DRIVER", "/nowhere/libGLESv2.so", true);
    EXPECT_THAT([] { Surface({.offscreen = true}); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("libgl1-mesa-dri")));
    // Later tests in the same process need the real driver again.
    unsetenv("SDL_VIDEO_EGL_DRIVER");
    unsetenv("SDL_VIDEO_GL_DRIVER");
}

} // namespace
} // namespace plat
