/*
 * Pins down the order in which the game runs its managers: in a frame, on entering and leaving the
 * world, on a touch and after a lost context. Traced managers note their calls under short names,
 * and during() returns what was noted while a function ran, so a whole sequence is compared as one
 * string. To shape a situation, a test sets exists, active or takesTouches of a traced manager, or
 * overwrites a hook or an entry of app::managers(). Further tests cover failures, the loading bar
 * and the server clock.
 */
#include "app/frame/game_state.h"
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "platform/app.h"
#include "protocol/common.h"
#include "tests/app/traced_client.h"

#include <CEGUI/Exceptions.h>
#include <gmock/gmock.h>

namespace {

using namespace testing;
using app::Manager;
using test::evaluate;

struct Frame : Test, test::TracedClient {
    // The body runs after the members below are initialised, so the managers are already traced
    // when the client starts.
    Frame() { start(); }

    std::string oneFrame()
    {
        return during([this] { step(); });
    }

    Traced& ui = trace(Manager::gameUi, "ui");
    Traced& login = trace(Manager::login, "login");
    Traced& numbers = trace(Manager::artText, "numbers");
    Traced& movie = trace(Manager::sceneMovie, "movie");
    Traced& scene = trace(Manager::scene, "scene");
    Traced& battle = trace(Manager::battle, "battle");
    Traced& guide = trace(Manager::newRoleGuide, "guide");
    Traced& hero = trace(Manager::mainCharacter, "hero");
    Traced& items = trace(Manager::roleItems, "items");
};

TEST_F(Frame, TheWorldIsTickedOnlyInTheGame)
{
    RunScriptString("ticked = 0 GetGameApplication():RegisterTickerHandler(function(ms) ticked = ticked + ms end)");
    // Outside the game an existing scene is drawn but not ticked.
    scene.exists = true;
    EXPECT_EQ(oneFrame(), "login.tick ui.tick login.draw scene.draw ui.draw");

    game().StartGame();
    login.active = false;
    // The numbers are ticked twice, before the battle and after the scene, and the battle is drawn
    // in two parts, under and over the GUI.
    EXPECT_EQ(oneFrame(), "ui.tick numbers.tick battle.tick scene.tick numbers.tick items.tick "
                          "scene.draw battle.drawUnderUi ui.draw battle.draw numbers.draw");

    battle.active = false;
    // A paused game is still ticked, but nothing is drawn.
    plat::app().pause();
    EXPECT_EQ(oneFrame(), "ui.tick numbers.tick scene.tick numbers.tick items.tick");
    // Three frames have run. The one at the login screen did not reach the script's ticker; the
    // paused one did.
    EXPECT_EQ(evaluate("ticked"), std::to_string(2 * frameTime));
}

TEST_F(Frame, TheDemonstrationIsTickedAndDrawnWithoutAWorld)
{
    trace(Manager::battleDemo, "demo").exists = true;
    login.active = false;
    game().EnterBattleDemo();
    EXPECT_EQ(oneFrame(), "ui.tick demo.tick demo.drawUnderUi ui.draw demo.draw");
}

TEST(Seams, AMiswiredOneFailsByName)
{
    const auto failsWith = [](const char* words) { return ThrowsMessage<std::logic_error>(HasSubstr(words)); };
    app::ManagerTable table;
    // A tick that no order lists would silently never run, so check() refuses it.
    table[Manager::friends].tick = [](int, int) {};
    EXPECT_THAT([&] { table.check(); }, failsWith("friends has a tick that no order runs"));
    // The exchange moves the functions to team and leaves friends empty. Now the tick is in an
    // order, and what is left to complain of is the missing exists.
    table[Manager::team] = std::exchange(table[Manager::friends], {});
    EXPECT_THAT([&] { table.check(); }, failsWith("team has a tick but no exists"));
    table.add<CGameOperateState>(Manager::team);
    // An exception here would fail the test: add() has filled in what the entry lacked.
    table.check();
    EXPECT_THAT([&] { table.add<CGameOperateState>(Manager::team); }, failsWith("team is added twice"));
    table.add<CGameOperateState>(Manager::portraits);
    EXPECT_THAT([&] { table.check(); }, failsWith("portraits has a create that no order runs"));

    base::Hook<void()> hook;
    // The first assignment is accepted. The second throws instead of replacing it, and its message
    // names the source file, which tells where the hook is set.
    hook = [] {};
    EXPECT_THAT([&] { hook = [] {}; }, failsWith("frame_test.cpp"));
}

TEST_F(Frame, ManagersComeAndGoInTheirOrder)
{
    trace(Manager::team, "team");
    app::hooks().exitGuiToLogin = noter("guiToLogin");
    const auto enter = [&] { return during([&] { game().StartGame(); }); };
    const auto leave = [&](enumExitType type) { return during([&] { this->leave(type); }); };

    EXPECT_EQ(enter(), "numbers.create movie.create scene.create items.create team.create battle.create guide.create "
                       "team.applySettings battle.applySettings");
    // Entering a world that is already entered must create nothing a second time.
    EXPECT_EQ(enter(), "");
    EXPECT_TRUE(app::isInGame());

    game().SetShowLoginBar(true);
    // The items go last, after the login screen has come back. The numbers and the movie are not
    // destroyed at all, and the login bar's flag is reset.
    EXPECT_EQ(
        leave(eExitToLoginTypeLogout),
        "login.destroy team.destroy battle.destroy scene.destroy guide.destroy login.create guiToLogin items.destroy");
    EXPECT_FALSE(app::isInGame());
    EXPECT_FALSE(game().IsShowLoginBar());
    EXPECT_TRUE(GetGameOperateState());

    enter();
    bool controlsShown = true;
    app::hooks().setGameUiVisible = [&](bool shown) { controlsShown = shown; };
    // The item cursor hides the game's controls. The state that hid them is destroyed on leaving,
    // so leaving has to show them again.
    GetGameOperateState()->SetOperateState(eCursorStateItem);
    EXPECT_FALSE(controlsShown);
    // Unlike the logout above, this way out creates no login screen, does not call exitGuiToLogin
    // and also destroys the operate state.
    EXPECT_EQ(leave(eExitToLoginTypeChangeLogin),
              "login.destroy team.destroy battle.destroy scene.destroy guide.destroy items.destroy");
    EXPECT_FALSE(GetGameOperateState());
    EXPECT_TRUE(controlsShown);
}

TEST_F(Frame, TheWorldIsLeftOnceBeforeTheNextFrameDoesAnything)
{
    app::hooks().exitGuiToLogin = [&](int reason) { noter("guiToLogin" + std::to_string(reason))(); };
    game().StartGame();
    // A task runs in the middle of a frame, with managers in use. ExitGame therefore only notes
    // the wish; the three requests lead to a single leave in the next frame.
    engine().PutTask([&] {
        for (const int type : {eExitToLoginTypeSpecial, eExitToLoginTypeLogout, eExitToLoginTypeChangeLogin})
            game().ExitGame(static_cast<enumExitType>(type), type);
        game().onceLeft(noter("tip"));
    });
    // Queued behind the request to leave, this message turns up in neither of the two frames that
    // follow the leave request's own.
    engine().PutTask(noter("oldMessage"));
    EXPECT_THAT(oneFrame(), AllOf(HasSubstr("scene.tick"), HasSubstr("scene.draw"), Not(HasSubstr("destroy"))));

    // In the background and without time, a frame does nothing else. What it calls may ask as well.
    app::managers()[Manager::battle].destroy = [&] { game().ExitGame(eExitToLoginTypeLogout), battle.exists = false; };
    plat::app().pause();
    // battle.destroy is missing here because its traced function was replaced above. The request
    // that the new one makes during the leave must not start another, which the next frame
    // confirms.
    EXPECT_EQ(during([] { plat::app().step(); }),
              "login.destroy scene.destroy guide.destroy login.create guiToLogin0 items.destroy tip");
    EXPECT_EQ(oneFrame(), "login.tick ui.tick");
}

TEST_F(Frame, AMessageBehindTheOneThatLeavesWaitsForTheNextWorld)
{
    game().StartGame();
    engine().PutTask([&] { game().ExitGame(eExitToLoginTypeLogoutIn); });
    // Run at once, this would find the game still going and do nothing, as a second StartGame
    // does, and the leave would then end at the login screen. Kept back, it starts a new world in
    // the second frame.
    engine().PutTask([&] { game().StartGame(); });
    step(2);
    EXPECT_TRUE(scene.exists);
}

TEST_F(Frame, ATouchGoesToTheFirstWhoWantsIt)
{
    bool keyboardOpen = false;
    app::hooks().closeKeyboard = [&](int, int) { return keyboardOpen; };
    app::hooks().updateObjectUnderFinger = noter("hover");
    game().StartGame();
    hero.exists = true;
    // Switched off so that the first row starts without obstacles; later rows switch them on
    // again.
    battle.active = guide.active = movie.active = false;

    // Each row adds an obstacle in front of those before.
    const struct {
        std::function<void()> change;
        const char* offeredTo;
        // In these rows 0 means that nobody took the touch, 1 that the game did or that something
        // blocked it, and 2 that the GUI took it.
        int answer;
    } rows[] = {
        {[] {}, "ui.touch hero.touch hover", 0},
        {[&] { hero.takesTouches = true; }, "ui.touch hero.touch", 1},
        {[&] { battle.active = battle.takesTouches = true; }, "ui.touch battle.touch", 1},
        {[&] { game().BeginDrawServantIntro(); }, "ui.touch", 0},
        {[&] { ui.takesTouches = true; }, "ui.touch", 2},
        {[&] { movie.active = true; }, "movie.touch", 1},
        {[&] { game().SetFirstEntryBlackout(true); }, "", 1},
        {[&] { guide.active = guide.takesTouches = true; }, "guide.touch", 1},
        {[&] { keyboardOpen = true; }, "", 1},
    };
    for (const auto& row : rows) {
        // Changes add up: from the sixth row on, the movie stays active, yet the blackout and then
        // the guide come before it.
        row.change();
        EXPECT_EQ(during([&] { EXPECT_EQ(game().OnWindowsMessage(0, Lorivane::MessageTouchBegan, 5, 5), row.answer); }),
                  row.offeredTo);
    }
}

TEST_F(Frame, AScriptErrorInsideTheGuiIsShownAndTheFrameGoesOn)
{
    // Stands in for the error dialog and keeps its text in a global, which the test can read.
    RunScriptString("function LuaErrorDialog.showError(text) shown = text end");
    app::managers()[Manager::gameUi].tick = [](int, int) { throw CEGUI::ScriptException("in the pulse"); };
    app::managers()[Manager::gameUi].touch = [](const app::Touch&) -> bool {
        throw CEGUI::ScriptException("in a click");
    };
    game().StartGame();

    EXPECT_THAT(oneFrame(), HasSubstr("scene.tick"));
    EXPECT_EQ(evaluate("shown"), "in the pulse");
    // An active movie would get the touch before the GUI does.
    movie.active = false;
    // The 2 says that the GUI took the click, although its handler threw.
    EXPECT_EQ(game().OnWindowsMessage(0, Lorivane::MessageClick, 5, 5), 2);
    EXPECT_EQ(evaluate("shown"), "in a click");
}

TEST_F(Frame, WhoeverFailsCostsNobodyElseHisTurn)
{
    // Takes arguments of whatever number and type, so it fits functions of different signatures.
    const auto fail = [](const auto&...) { throw std::runtime_error("out of order"); };
    struct BadTimer : Lorivane::ITimer {
        // An int is no std::exception and has no text, so the log can give just its type.
        void OnTimer() override { throw 5; }
    } timer;
    frameTime = 50;
    game().StartGame();
    login.active = false;
    // Due after exactly one frame's time, so the timer fires in the frame below.
    engine().ScheduleTimer(&timer, frameTime);
    app::managers()[Manager::gameUi].tick = app::managers()[Manager::artText].tick = fail;
    app::managers()[Manager::scene].draw = app::managers()[Manager::battle].drawUnderUi = fail;
    app::managers()[Manager::newRoleGuide].touch = [](const app::Touch&) -> bool { throw std::runtime_error("lost"); };
    app::postHostAnswer(fail);
    app::postHostAnswer(noter("answer"));

    // This is the usual order of a frame without the calls that throw: ui.tick, both numbers.tick,
    // scene.draw and battle.drawUnderUi. The second host answer arrives although the first one
    // failed.
    EXPECT_EQ(oneFrame(), "answer battle.tick scene.tick items.tick ui.draw battle.draw numbers.draw");
    EXPECT_THAT(log(), AllOf(HasSubstr("BadTimer: a value of type int"), HasSubstr("in artText: out of order")));
    movie.active = false;
    // The guide is asked first and throws; the touch still goes on to the GUI.
    EXPECT_EQ(during([&] { game().OnWindowsMessage(0, Lorivane::MessageTouchBegan, 5, 5); }), "ui.touch");
}

struct FailingAtItsEnd : CSingleton<FailingAtItsEnd> {
    // A destructor without an exception specification takes it over from its bases and members.
    // This one may throw only because that of CSingleton may; otherwise the exception would end
    // the process.
    ~FailingAtItsEnd() override { throw std::runtime_error("out of order"); }
};

TEST_F(Frame, AManagerThatFailsToComeOrGoKeepsNobodyInOrOutOfTheWorld)
{
    app::managers()[Manager::roleItems].create = [] { throw std::runtime_error("out of order"); };
    app::managers().add<FailingAtItsEnd>(Manager::team);
    EXPECT_EQ(during([&] { game().StartGame(); }),
              "numbers.create movie.create scene.create battle.create guide.create battle.applySettings");
    // The items never came into being, so they are not destroyed either. The team is not traced;
    // its failure shows in that the leave still runs to its end.
    EXPECT_EQ(during([&] { leave(); }), "login.destroy battle.destroy scene.destroy guide.destroy login.create");
    // The pointer must be cleared even though the destructor threw, or it would dangle.
    EXPECT_FALSE(FailingAtItsEnd::m_pInstance);
}

TEST_F(Frame, ALostConnectionLeadsBackToTheLoginScreenOnce)
{
    app::hooks().addMessageTip = noter("tip");
    game().StartGame();
    // Both settings would spoil the login screen if they outlasted the world. The frames below
    // show that leaving resets them.
    RunScriptString("local game = GetGameApplication() game:EnterLittleGameState() game:SetUIDrawing(false)");
    game().SetConnectionLost();
    // The leave, the tip and the first drawing of the login screen fall into the same frame.
    EXPECT_THAT(oneFrame(), HasSubstr("items.destroy tip login.draw"));
    EXPECT_THAT(oneFrame(), AllOf(Not(HasSubstr("tip")), HasSubstr("ui.draw")));
    EXPECT_FALSE(game().IsLittleGameState());
}

TEST_F(Frame, ALostContextIsRestoredWithoutASecondStart)
{
    game().StartGame();
    // Textures are released with the GUI last and reloaded with the GUI first.
    EXPECT_EQ(during([&] { loseContext(); }), "battle.releaseTextures scene.releaseTextures ui.releaseTextures "
                                              "ui.reloadTextures battle.reloadTextures scene.reloadTextures");
    EXPECT_TRUE(GetReloadAllTexturesState());
    // Restoring the context must not repeat the start, which reports this event to the host.
    EXPECT_THAT(host.calls("flurryEvent(Engine_run"), SizeIs(1));
}

TEST_F(Frame, TheLoadingBarSkipsSmallQuickSteps)
{
    std::vector<float> drawn;
    bool entering = false;
    app::hooks().drawLoadingBar = [&](float progress) { drawn.push_back(progress); };
    app::hooks().isEnteringWorld = [&] { return entering; };
    const int framesBefore = surface.frames_shown();

    // No time passes between these steps. 2 is too close to the drawn 0 and 99 to the drawn 98, so
    // both are skipped; 100 is drawn although it is just 2 further.
    for (const int percent : {0, 2, 3, 98, 99, 100})
        game().LoadingMapNotify(percent);
    entering = true;
    for (const int percent : {0, 30, 72, 100}) {
        // With 81 ms between them, even steps that leave the bar where it is are drawn.
        clock.advance(81);
        game().LoadingMapNotify(percent);
    }
    // The last four values fit a third of the percentage, rounded down but at least 24: 0 and 30
    // are raised to 24, 72 gives 24 and 100 gives 33.
    EXPECT_THAT(drawn, ElementsAre(0, 3, 98, 100, 24, 24, 24, 33));
    EXPECT_EQ(surface.frames_shown() - framesBefore, 8);
}

TEST_F(Frame, TheServersFlagSwitchesTheShieldOff)
{
    kestal::gsp::SNotifyShieldState message;
    // The flag says that the shield is off: 1 makes GetShieldState answer false.
    message.flag = 1;
    message.Process(nullptr, 0);
    EXPECT_EQ(evaluate("GetGameApplication():GetShieldState()"), "false");
}

TEST_F(Frame, TheServerClockRunsWithTheFrames)
{
    std::tm evening{
        .tm_sec = 54, .tm_min = 59, .tm_hour = 23, .tm_mday = 7, .tm_mon = 0, .tm_year = 115, .tm_isdst = -1};
    // 23:59:54.250 in local time; the -1 above leaves it to mktime whether summer time applies.
    const int64_t time = int64_t{std::mktime(&evening)} * 1000 + 250;
    int64_t midnight = 0;
    app::hooks().offerNextMidnight = [&](int64_t milliseconds) { midnight = milliseconds; };

    game().SetTime(time);
    // Six seconds are added to the 54, and the 250 ms remain, so the time offered is 00:00:00.250.
    EXPECT_EQ(midnight, time + 6000);
    EXPECT_FALSE(game().IsZerosHours());
    advance(750);
    EXPECT_EQ(GetServerTime(), time + 750);
    // The 750 ms lead to 23:59:55.000, where IsZerosHours already answers true, five seconds
    // before midnight.
    EXPECT_TRUE(game().IsZerosHours());
}

} // namespace
