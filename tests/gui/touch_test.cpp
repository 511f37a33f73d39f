/*
 * These tests send presses, moves and time into the GUI and check which window hears of them and
 * in what form: as plain mouse events, as a button's delayed click, or as the phases of a gesture.
 * A press starts everything, moves and time decide between click, long press and pan, and a
 * release or an interruption ends it. Much of this turns on thresholds, so the numbers lie close
 * to either side of them. game.advance() and the clock count in milliseconds, injectTimePulse() in
 * seconds.
 */
#include "gui/widgets/buttons.h"
#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;
using Gesture::Phase;
using testing::ElementsAre;

class Touch : public GuiTest {
protected:
    // Gives a handler that notes the phase the recognizer is in at the time of the event. The cast
    // is unchecked, so subscribe it to gesture events alone.
    auto recorder()
    {
        return [this](const EventArgs& e) {
            phases.push_back(static_cast<const GestureEventArgs&>(e).d_Recognizer->phase());
            return true;
        };
    }

    // Filled by recorder(). Tests with several rounds empty it by std::exchange, so that each
    // round is compared by itself.
    std::vector<Phase> phases;
};

TEST_F(Touch, OnlyWindowsTakeTouchesNotTheEmptySheet)
{
    const int& below = count(add("Panel", {100, 100, 200, 200}), Window::EventMouseClick);
    // This one overlaps the first panel from 150 to 200 and lets touches through. At 250 there is
    // nothing beneath it, so the touch is refused; at 160 the first panel takes it.
    add("Panel", {150, 100, 300, 200}).setMousePassThroughEnabled(true);

    EXPECT_FALSE(press(250, 150));
    EXPECT_FALSE(release());
    EXPECT_TRUE(press(160, 150));
    EXPECT_TRUE(release());
    EXPECT_EQ(below, 1);
    EXPECT_EQ(ui().context().getInputCaptureWindow(), nullptr);

    sheet->hide();
    EXPECT_FALSE(press(160, 150));
    EXPECT_FALSE(release());
}

TEST_F(Touch, QuickTapsGiveAClickADoubleClickAndThenNothing)
{
    Window& window = add("Panel", {0, 0, 100, 100});
    std::string events;
    on(window, Window::EventMouseButtonDown, [&] { events += "press "; });
    on(window, Window::EventMouseClick, [&] { events += "click "; });
    on(window, Window::EventMouseDoubleClick, [&] { events += "double "; });
    // The second tap makes the double click and the third gives neither. The fourth counts as a
    // first one again, and the fifth comes 400 ms later, too late to pair with it.
    for (const int pause : {100, 100, 100, 400, 0}) {
        press(50, 50);
        release();
        game.advance(pause);
    }
    EXPECT_EQ(events, "press click press double press press click press click ");
}

TEST_F(Touch, AButtonSoundsShrinksSpringsBackAndOnlyThenClicks)
{
    Window& button = add("Button", {100, 100, 300, 200});
    const int& clicks = count(button, PushButton::EventClicked);
    std::vector<String> sounds;
    ui().hooks.playUISound = [&](const String& file) { sounds.push_back(file); };

    press(150, 150);
    game.advance(300);
    // Held down, the button shrinks to 0.9 about its centre: 200 by 100 becomes 180 by 90.
    EXPECT_EQ(areaOf(kWhite), Rectf(110, 105, 290, 195));
    release();
    ui().injectTimePulse(0.13f);
    // Measuring an area draws a frame, which would move the animation on. With no frame time it
    // stays at 0.13 seconds, where the button has swung out to 1.2 times its size, 240 by 120.
    game.frameTime = 0;
    EXPECT_EQ(areaOf(kWhite), Rectf(80, 90, 320, 210));
    EXPECT_EQ(clicks, 0);
    // This makes 0.24 seconds since the release. The spring is over, and only now does the click
    // come.
    ui().injectTimePulse(0.11f);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(areaOf(kWhite), Rectf(100, 100, 300, 200));

    button.setProperty("SoundResource", "gong.mp3");
    press(150, 150);
    // The third press is silent, so two sounds are expected for three presses.
    button.setProperty("EnableSound", "False");
    press(150, 150);
    EXPECT_THAT(sounds, ElementsAre("button.mp3", "gong.mp3"));
}

TEST_F(Touch, WhatBecomesOfAPressedButton)
{
    struct Case {
        const char* name;
        // The first runs ahead of the press, the second between press and release.
        std::function<void(PushButton&)> before, between;
        int clicks;
    };
    const auto nothing = [](PushButton&) {};
    const Case cases[] = {
        {"released twice", nothing, [&](auto&) { release(); }, 1},
        {"a drag ends on it", nothing, [&](auto&) { ui().injectMouseDrag(3, 0, 0, 0); }, 1},
        {"without animation", [](auto& button) { button.d_clickAnimation = false; }, nothing, 1},
        {"released elsewhere", nothing, [&](auto&) { moveBy(300, 0); }, 0},
        {"disabled", nothing, [](auto& button) { button.disable(); }, 0},
        {"hidden", nothing, [](auto& button) { button.hide(); }, 0},
        {"panned", [&](auto& button) { button.EnableDrag(true); }, [&](auto&) { moveBy(40, 0); }, 0},
        {"covered",
         [&](auto& button) {
             // The cover fills the whole button, and though disabled it still keeps the press from
             // it.
             add("Panel", {0, 0, 200, 100}, &button).disable();
         },
         nothing, 0},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        auto& button = static_cast<PushButton&>(add("Button", {100, 100, 300, 200}));
        const int& clicks = count(button, PushButton::EventClicked);
        test.before(button);
        press(150, 150);
        game.step(2);
        test.between(button);
        release();
        // Longer than the spring back, so a delayed click would have come by now. Whatever
        // happened, the button must end up released and at full scale.
        game.advance(400);
        EXPECT_EQ(clicks, test.clicks);
        EXPECT_FALSE(button.isPushed());
        EXPECT_EQ(button.GetClickAniScale(), 1);
        // The next round puts its button in the same place, so this one has to go first.
        destroy(button);
    }
}

TEST_F(Touch, ADelayedClickIsDroppedOnceItsButtonCannotBeTouched)
{
    Window& dialog = add("Panel", {0, 0, 400, 400});
    Window& box = add("Panel", {500, 0, 600, 100});
    const int& clicks = count(add("Button", {100, 100, 300, 200}, &dialog), PushButton::EventClicked);
    // Each takes the button out of reach in its own way: by hiding its dialog, or by making a
    // window outside the dialog modal.
    const std::function<void(bool)> obstacles[] = {[&](bool on) { dialog.setVisible(!on); },
                                                   [&](bool on) { of(box).setModal(on); }};
    for (const auto& obstruct : obstacles) {
        press(150, 150);
        release();
        // This falls between the release and the end of the animation, while the click is still
        // pending. Removing the obstacle later must not revive it.
        obstruct(true);
        game.advance(400);
        obstruct(false);
        game.advance(400);
        EXPECT_EQ(clicks, 0);
    }
    tap(150, 150);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Touch, WithoutTheAnimationEveryQuickTapClicks)
{
    auto& key = static_cast<PushButton&>(add("Button", {100, 100, 300, 200}));
    key.d_clickAnimation = false;
    const int& clicks = count(key, PushButton::EventClicked);
    // The click comes at the release itself. At 60 ms apart the taps would count as double clicks
    // for a plain window, yet each one must count here.
    for (int taps = 1; taps <= 4; ++taps) {
        press(150, 150);
        release();
        EXPECT_EQ(clicks, taps);
        game.advance(60);
    }
}

TEST_F(Touch, ACheckboxTogglesAtEachRelease)
{
    auto& box = static_cast<Checkbox&>(add("Checkbox", {0, 0, 50, 50}));
    const int& changes = count(box, "CheckStateChanged");
    // Presses follow one another without a pause, so toggling must not depend on the click event,
    // which a quick second tap doesn't raise.
    for (const bool selected : {true, false, true}) {
        press(10, 10);
        release();
        EXPECT_EQ(box.isSelected(), selected);
    }
    EXPECT_EQ(changes, 3);
}

TEST_F(Touch, AHandlerMayDropItsSubscriptionsDestroyItsWindowAndThrow)
{
    // Each event leaves different code to run after the handler returns, and all of it has to cope
    // with the window being gone.
    for (const String& event : {Window::EventMouseButtonDown, Window::EventMouseButtonUp, Window::EventMouseClick,
                                PushButton::EventClicked, Window::EventUpdated}) {
        SCOPED_TRACE(event);
        Window& dialog = add("Panel", {0, 0, 300, 300});
        add("Editbox", {0, 200, 100, 230}, &dialog);
        of(dialog).setModal(true);
        on(add("Button", {0, 0, 100, 100}, &dialog), event, [&] {
            // This drops the subscription of the handler that is running. The next line still
            // reads the captured dialog, so the closure must be kept alive until the call is over.
            of(dialog).cleanupAllEvent();
            destroy(dialog);
            throw std::runtime_error("thrown");
        });
        tap(50, 50);
        EXPECT_THAT(takeLog(), testing::MatchesRegex(".* in a handler of .* of '.*': thrown\n"));
        EXPECT_EQ(sheet->getChildCount(), 0u);
        // A modal target or keyboard focus left pointing at the destroyed dialog would block or
        // crash later input.
        EXPECT_EQ(ui().getModalTarget(), nullptr);
        EXPECT_EQ(ui().getKeyboardTargetWindow(), nullptr);
        EXPECT_FALSE(press(50, 50));
        release();
    }
}

TEST_F(Touch, AHandlerMayEndAnySubscriptionAndBeginOthers)
{
    Window& window = add("Panel", {0, 0, 100, 100});
    std::string told;
    std::vector<CEGUI::Event::Connection> connections;
    const auto listen = [&](const std::string& name, const std::function<void()>& action) {
        // Name and action are copied, as the handler outlives this call. It also writes the name
        // after the action, so it must survive ending its own subscription.
        connections.push_back(window.subscribeEvent(Window::EventMouseButtonDown, [&told, name, action] {
            action();
            told += name + " ";
        }));
    };
    // Each call adds one more listener that does the same.
    const std::function<void()> beginAgain = [&] { listen("new", beginAgain); };
    listen("first", [&] {
        connections[0]->disconnect();
        connections[1]->disconnect();
    });
    listen("second", [] {});
    listen("third", beginAgain);
    press(50, 50);
    // The second is cut off before its turn, and the one begun by the third must wait for the next
    // event. At the next press the third begins another, then the waiting one speaks.
    EXPECT_EQ(told, "first third ");
    press(50, 50);
    EXPECT_EQ(told, "first third third new ");
}

TEST_F(Touch, ALongPressBeginsAfterTwoSecondsAndTakesTheClick)
{
    Window& window = add("Panel", {0, 0, 200, 200});
    of(window).subscriberEventLongPress(recorder());
    const int& clicks = count(window, Window::EventMouseClick);

    press(50, 50);
    // A shift of about 7 pixels is tolerated; the 11 further down spoil the long press.
    moveBy(5, 5);
    ui().injectTimePulse(1.99f);
    EXPECT_THAT(phases, ElementsAre());
    // This brings the time to 2.01 seconds, just past the limit of two.
    ui().injectTimePulse(0.02f);
    moveBy(-5, -5);
    release();
    EXPECT_THAT(std::exchange(phases, {}), ElementsAre(Phase::Began, Phase::Changed, Phase::Ended));
    EXPECT_EQ(clicks, 0);

    press(50, 50);
    moveBy(11, 0);
    ui().injectTimePulse(3);
    press(50, 50);
    // Disabling the window under the finger also stops the wait, so the three seconds that follow
    // bring nothing.
    window.disable();
    release();
    ui().injectTimePulse(3);
    EXPECT_THAT(phases, ElementsAre());
}

TEST_F(Touch, OneThatThePhoneTakesAwayClicksAndHoldsNothing)
{
    auto& button = static_cast<PushButton&>(add("Button", {100, 100, 300, 200}));
    of(button).subscriberEventLongPress(recorder());
    const int &clicks = count(button, PushButton::EventClicked), &plainClicks = count(button, Window::EventMouseClick);
    // One hold is shorter than the two seconds of a long press and one is longer, so the touch is
    // taken away both before and during the gesture.
    for (const int held : {100, 3000}) {
        press(150, 150);
        game.advance(held);
        moveBy(300, 0);
        ui().cancelTouch();
        EXPECT_EQ(ui().pointerPosition(), Vector2f(150, 150)) << "where what was carried came from";
        // Leaves time for a delayed click or a belated long press to show itself if the cancelling
        // had missed it.
        game.advance(3000);
        EXPECT_FALSE(button.isPushed());
        EXPECT_EQ(button.GetClickAniScale(), 1);
        EXPECT_EQ(std::exchange(phases, {}),
                  held < 2000 ? std::vector<Phase>() : (std::vector{Phase::Began, Phase::Changed, Phase::Ended}));
    }
    EXPECT_EQ(clicks, 0);
    tap(150, 150);
    EXPECT_EQ(clicks, 1);
    // The tap counts as a plain first click, so the cancelled touches left nothing behind for it
    // to pair with.
    EXPECT_EQ(plainClicks, 1);
}

TEST_F(Touch, APanBeginsByDistanceOrBySpeed)
{
    struct Case {
        float secondMove;
        int pause;
        bool begins;
    };
    Window& window = add("Panel", {0, 0, 200, 200});
    of(window).subscriberEventDrag(recorder());
    // With the first 4 pixels, 25 make 29, too short by distance, so the speed decides: 25 in 40
    // ms is 625 a second, enough, while 25 in 52 ms is about 481, too slow. 26 make 30, which is
    // far enough at any speed.
    for (const Case test : {Case{25, 40, true}, Case{25, 52, false}, Case{26, 1000, true}}) {
        press(50, 50);
        moveBy(4, 0);
        game.clock.advance(test.pause);
        moveBy(test.secondMove, 0);
        release();
        EXPECT_EQ(std::exchange(phases, {}),
                  test.begins ? (std::vector{Phase::Began, Phase::Ended}) : std::vector<Phase>());
    }
}

TEST_F(Touch, APanFollowsTheFingerOutsideAndEndsWithItsSpeed)
{
    Window& window = add("Panel", {0, 0, 100, 100});
    of(window).subscriberEventDrag(recorder());
    auto& pan = static_cast<Gesture::CEGUIPanGestureRecognizer&>(
        of(window).gestures().recognizer(Gesture::GestureRecognizerType::Pan));

    press(50, 50);
    moveBy(0, 100);
    game.clock.advance(100);
    // The speed is that of the last step: 200 pixels down in 100 ms give 2000 a second. With 10
    // sideways against 200 down, the direction is Down.
    moveBy(10, 200);
    ui().injectMouseDrag(3, 0, 0, 0);
    release();
    EXPECT_THAT(phases, ElementsAre(Phase::Began, Phase::Changed, Phase::Ended));
    EXPECT_NEAR(pan.velocityInView().d_y, 2000, 1);
    EXPECT_EQ(pan.GetPanDirection(), pan.Down);
}

TEST_F(Touch, APanWhoseReleaseNeverComesEndsAllTheSame)
{
    Window& parent = add("Panel", {0, 0, 200, 200});
    of(add("Panel", {0, 0, 200, 200}, &parent)).subscriberEventDrag(recorder());
    Window& other = add("Panel", {300, 0, 400, 100});
    const int& otherPresses = count(other, Window::EventMouseButtonDown);
    // A press elsewhere, another window becoming active and a hidden parent each end the pan
    // without a release. The press must also reach its own window, hence the one press counted at
    // the end.
    const std::function<void()> interruptions[] = {[&] { press(350, 50); }, [&] { other.activate(); },
                                                   [&] { parent.hide(); }};
    for (const auto& interrupt : interruptions) {
        press(50, 50);
        moveBy(40, 0);
        interrupt();
        EXPECT_THAT(std::exchange(phases, {}), ElementsAre(Phase::Began, Phase::Ended));
    }
    EXPECT_EQ(otherPresses, 1);
}

TEST_F(Touch, AWidgetHearsOfEachStepOnceHoweverOftenItEnablesDrags)
{
    struct List : Extended<CEGUI::DefaultWindow> {
        using Extended::Extended;
        // The count is above zero after each step, so the return value is true.
        bool onMouseDrag(Recognizer*) override { return ++steps; }
        int steps = 0;
    } list("DefaultWindow", "list");
    sheet->addChild(&list);
    list.EnableDrag(true);
    list.EnableDrag(true);
    press(50, 50);
    moveBy(40, 0);
    release();
    // The two steps are the beginning and the end. A second subscription would make it four.
    EXPECT_EQ(list.steps, 2);
    // The list lives on the stack, so it must leave the sheet before the scope ends. The frame
    // after this runs while it still exists.
    sheet->removeChild(&list);
    game.step();
}

TEST_F(Touch, RightPressesAndDragMovesGoUpToTheDialog)
{
    Window& dialog = add("Panel", {100, 100, 300, 300});
    Window& text = add("Button", {0, 0, 100, 100}, &dialog);
    dialog.setProperty("DragMoveEnable", "True");
    of(dialog).d_passInputToParent = of(text).d_passInputToParent = true;
    const int& dialogPresses = count(dialog, Window::EventMouseButtonDown);
    const int& textPresses = count(text, Window::EventMouseButtonDown);

    ui().injectMousePosition(150, 150);
    ui().injectMouseButtonDown(CEGUI::RightButton);
    EXPECT_EQ(dialogPresses, 1);
    EXPECT_EQ(textPresses, 0);
    // The button passes the move up to the dialog, which lands on whole pixels: 110.5 becomes 111
    // and 99.6 becomes 100.
    of(text).onDragMove({10.5f, -0.4f});
    EXPECT_EQ(dialog.getPixelPosition(), Vector2f(111, 100));
}

TEST_F(Touch, AGuidedWindowReportsItsFirstClick)
{
    Window& window = add("Panel", {0, 0, 100, 100});
    const int& ends = count(window, EventGuideEnd);
    // The first click uses the state up, so the second tap reports nothing.
    of(window).SetGuideState(true);
    tap(10, 10);
    tap(10, 10);
    EXPECT_EQ(ends, 1);
}

} // namespace
} // namespace test
