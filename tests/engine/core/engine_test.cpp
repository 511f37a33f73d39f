/*
 * Runs a whole engine on a fixture and checks what the app and the platform hooks are told, from
 * the first loading step to the exit. EngineLife gives the engine a RecordingApp whose calls land
 * in one text, so a test compares order and numbers in a single string, and take() empties it
 * between two phases. Tests that need a running engine call start() first, while those about
 * starting call run() themselves.
 */
#include "engine/core/engine_layer.h"
#include "engine/core/env.h"
#include "platform/audio.h"
#include "platform/hooks.h"
#include "tests/engine/core/recording_app.h"
#include "tests/fixture/engine_fixture.h"

#include <gmock/gmock.h>

#include <thread>

using namespace Lorivane;

namespace {

struct EngineLife : testing::Test {
    // The hooks are global and may hold lambdas that refer to calls, so they are emptied here,
    // before the members are destroyed.
    ~EngineLife() override { plat::hooks() = {}; }

    bool run(int appSteps = 0) { return game.run({.appInitSteps = appSteps, .app = &app}); }

    void start()
    {
        ASSERT_TRUE(run());
        game.finishStart();
        calls.take();
    }

    // The order matters: app refers to calls and engine to game. Members die in reverse, so game
    // goes while its app still exists.
    test::Calls calls;
    test::RecordingApp app{calls};
    test::EngineFixture game;
    Engine& engine = game.engine();
};

struct Alarm : ITimer {
    explicit Alarm(std::function<void()> ring) : ring(std::move(ring)) {}
    void OnTimer() override { ring(); }
    std::function<void()> ring;
};

// The total is -1 for two steps and then 11, of which the app asked for 2. Without a model list
// and with one app step it is 7, so 9 steps stand against 6: the 130 models add three.
TEST_F(EngineLife, StartsOneStepAFrameBehindALoadingScreen)
{
    plat::hooks().analytics_event = [&](const std::string& event) { calls.note(event); };
    std::string models;
    for (int model = 0; model < 130; ++model)
        models += R"(<model name="m)" + std::to_string(model) + R"(" des="m"/>)";
    game.storage.write("/sprite/models.lmx", "<models>" + models + "</models>");
    ASSERT_TRUE(run(2));
    game.step(12);
    EXPECT_EQ(calls.take(), "Engine_run; Engine_OnIdle_init_start; progress 1 -1; progress 2 -1; progress 3 11; "
                            "progress 4 11; progress 5 11; progress 6 11; progress 7 11; progress 8 11; progress 9 11; "
                            "init 0; progress 10 11; init 1; progress 11 11; Engine_OnIdle_init_end; ");
    EXPECT_TRUE(engine.GetWorld());
    EXPECT_EQ(GetEnginePtr(), &engine);
    EXPECT_TRUE(EngineLayer::GetEngineLayer());
    EXPECT_TRUE(engine.GetEnv()->TestFrameStateInfo(2) && !engine.GetEnv()->TestFrameStateInfo(3));
}

TEST_F(EngineLife, TheLoadingScreenEndsWithoutAModelList)
{
    game.storage.remove("/sprite/models.lmx");
    ASSERT_TRUE(run(1));
    game.finishStart();
    EXPECT_THAT(calls.take(), testing::HasSubstr("progress 7 7"));
}

TEST_F(EngineLife, WithoutResourcesTheHostIsToldAndFramesDoNothing)
{
    plat::hooks().resource_load_error = [&] { calls.note("error"); };
    game.storage.remove("/cfg/mount_android.lmx");
    EXPECT_FALSE(run());
    engine.OnIdle();
    engine.Draw();
    EXPECT_EQ(calls.take(), "error; ");
    EXPECT_FALSE(EngineLayer::GetEngineLayer());
}

TEST_F(EngineLife, AFrameRunsInItsOrderWithScaledTime)
{
    start();
    Alarm alarm([&] { calls.note("timer"); });
    engine.ScheduleTimer(&alarm, 50);
    engine.PutTask([&] { calls.note("task"); });
    app.tick = [&](int, int delta) { calls.note("tick", delta); };
    app.beforeDraw = [&] { calls.note("before draw"); };
    app.draw = [&] { calls.note("ui"); };
    engine.SetGameTimeSpeedScale(0.5f);
    game.frameTime = 51;
    const int gameTime = engine.GetGameTime();

    game.step();
    EXPECT_EQ(calls.take(), "timer; task; tick 25; before draw; ui; ");
    EXPECT_EQ(engine.GetGameTime() - gameTime, 250);
}

TEST_F(EngineLife, AFrameOfNoOrAbsurdLengthOnlyDraws)
{
    start();
    app.tick = [&](int, int) { calls.note("tick"); };
    app.draw = [&] { calls.note("draw"); };
    for (const int length : {0, 8 * 24 * 3600 * 1000, -5}) {
        game.frameTime = length;
        game.step();
        EXPECT_EQ(calls.take(), "draw; ") << length;
    }
}

TEST_F(EngineLife, ATimerHasOnePeriodAndEndsWithItsObject)
{
    start();
    int fired = 0;
    const auto firings = [&] {
        game.frameTime = 50;
        game.step(20);
        return std::exchange(fired, 0);
    };
    auto alarm = std::make_unique<Alarm>([&] { ++fired; });
    // The second call replaces the first: 20 frames of 50 ms are 1000 ms, in which a period of 200
    // fires 5 times. The refused periods below must leave it as it is.
    EXPECT_TRUE(engine.ScheduleTimer(alarm.get(), 50) && engine.ScheduleTimer(alarm.get(), 200));
    EXPECT_FALSE(engine.ScheduleTimer(alarm.get(), 49) || engine.ScheduleTimer(alarm.get(), 3'600'001));
    EXPECT_EQ(firings(), 5);

    EXPECT_TRUE(engine.CancelTimer(alarm.get()));
    EXPECT_EQ(firings(), 0);
    engine.ScheduleTimer(alarm.get(), 50);
    // The object goes without a CancelTimer(), so its own end must take the timer out of the
    // engine.
    alarm.reset();
    EXPECT_EQ(firings(), 0);
}

TEST_F(EngineLife, ATaskMayPostForTheNextFrameOrDropTheRest)
{
    start();
    std::string ran;
    engine.PutTask([&] { engine.PutTask([&] { ran += 'b'; }); });
    engine.PutTask([&] { ran += 'a'; });
    game.step();
    EXPECT_EQ(ran, "a");

    // The queue now holds the task for b, this one and the one for '!'. So b runs first, the clear
    // drops '!', and c, posted after the clear, waits for the second frame.
    engine.PutTask([&] {
        engine.ClearUserTask();
        engine.PutTask([&] { ran += 'c'; });
    });
    engine.PutTask([&] { ran += '!'; });
    game.step(2);
    EXPECT_EQ(ran, "abc");
}

TEST_F(EngineLife, APauseIsChargedToATaskOnlyFromWhenItWasPosted)
{
    start();
    int64_t played = 0;
    app.tick = [&](int, int delta) { played += delta; };
    for (const int hours : {0, 9}) {
        played = 0;
        std::vector<std::pair<int64_t, int64_t>> postedAndRun;
        int64_t passed = 0;
        for (const int wait : {10, 700, 20'000, 5, hours * 3'600'000, 30'000, 400}) {
            game.clock.advance(wait);
            passed += wait;
            // passed is copied to keep the moment of posting, while played is read when the task
            // runs.
            engine.PutTask([&, passed] { postedAndRun.emplace_back(passed, played); });
        }
        game.step();
        passed += game.frameTime;
        EXPECT_EQ(played, passed);
        ASSERT_EQ(postedAndRun.size(), 7);
        // A task may be off by a fiftieth of its age, but by 200 ms at least: an age of 30,000
        // allows 600, and one of 400 allows 200.
        for (const auto& [posted, run] : postedAndRun)
            EXPECT_NEAR(posted, run, std::max<int64_t>(200, (passed - posted) / 50)) << hours;
    }
}

TEST_F(EngineLife, TasksFromOtherThreadsAllRunInTheirOrder)
{
    constexpr int kPosted = 2000;
    start();
    int next[2] = {};
    {
        std::vector<std::jthread> posters;
        for (int& own : next)
            posters.emplace_back([&] {
                // A number counts only if it equals the count so far, so one lost or swapped task
                // leaves the sum short of 2000.
                for (int number = 0; number < kPosted; ++number)
                    GetEngine()->PutTask([&own, number] { own += own == number; });
            });
        // These frames run while the threads may still post. The end of the block joins them, and
        // the step after it runs what is left.
        game.step(5);
    }
    game.step();
    EXPECT_THAT(next, testing::Each(kPosted));
}

TEST_F(EngineLife, AnExitWaitsForTheEndOfTheFrameAndIsFinal)
{
    start();
    app.tick = [&](int, int) { engine.Exit(); };
    app.input = [&](auto...) { return calls.note("touch"), 0; };
    app.draw = [&] { calls.note("draw"); };
    game.step();
    EXPECT_EQ(calls.take(), "draw; exit; ");
    EXPECT_TRUE(engine.hasExited() && !engine.GetWorld());

    // From here on nothing may reach the app, not even a second "exit".
    engine.Exit();
    game.tap(5, 5);
    plat::app().pause();
    plat::app().resume();
    engine.GCNow();
    EXPECT_FALSE(engine.CreateEffect(L"ani/spark", false));
    EXPECT_EQ(calls.take(), "");
}

TEST_F(EngineLife, InTheBackgroundTheMusicPauses)
{
    start();
    plat::hooks().call_script = [&](const std::string& function) { calls.note(function); };
    plat::audio().play_music("tune", true);

    plat::app().pause();
    EXPECT_FALSE(plat::audio().music_playing());
    plat::app().resume();
    EXPECT_TRUE(plat::audio().music_playing());
    EXPECT_EQ(calls.take(), "background; foreground; ResetServerTimer; ");
}

TEST(EngineScreen, HasItsLogicalSize)
{
    test::EngineFixture game(1920, 1080);
    game.start();
    EXPECT_EQ(game.engine().GetScreenWidth(), 1280);
    EXPECT_EQ(game.engine().GetScreenHeight(), 720);
}

} // namespace
