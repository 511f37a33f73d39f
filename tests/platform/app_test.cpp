#include "base/clock.h"
#include "platform/desktop/mixer.h"
#include "tests/platform/screen.h"
#include "tests/support/files.h"

#include <SDL.h>

namespace plat {
namespace {

using testing::ElementsAre;
using Frames = Screen;

struct FrameDiary : Diary {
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
    unsetenv("SDL_VIDEO_EGL_DRIVER");
    unsetenv("SDL_VIDEO_GL_DRIVER");
}

TEST(Audio, TheMixerAndItsStandInAgreeOnWhetherMusicPlays)
{
    const test::TemporaryFolder folder;
    const base::Bytes header = test::fromHex("52494646 24100000 57415645 666d7420 10000000 0100 0100 401f0000 401f0000"
                                             "0100 0800 64617461 00100000");
    const std::string tune = folder / "tune.wav";
    test::writeFile(tune, std::string(base::textOf(header)) + std::string(0x1000, '\x80'));
    setenv("SDL_AUDIODRIVER", "dummy", true);
    const std::unique_ptr<Audio> mixer = open_mixer();
    ASSERT_TRUE(mixer);

    for (Audio* player : {mixer.get(), static_cast<Audio*>(nullptr)}) {
        set_audio(player);
        audio().play_effect(tune);
        audio().play_music(tune, true);
        EXPECT_TRUE(audio().music_playing());
        audio().pause_music();
        EXPECT_FALSE(audio().music_playing());
        audio().play_music(tune, true);
        EXPECT_TRUE(audio().music_playing());
        audio().stop_music(true);
        audio().resume_music();
        EXPECT_FALSE(audio().music_playing());
    }
    EXPECT_THAT(recording_audio().record().effects, ElementsAre(tune));
    mixer->play_music(folder / "missing.ogg", true);
    EXPECT_FALSE(mixer->music_playing());
}

} // namespace
} // namespace plat
