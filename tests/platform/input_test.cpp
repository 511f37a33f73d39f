/*
 * Follows input from raw events to what a layer or a text field is told. The gesture test feeds
 * touches with made-up times straight into a recogniser, so it needs neither window nor clock. The
 * keyboard test checks who receives text when several fields compete. The desktop tests push SDL
 * events into the queue and let the surface translate them on pump_events(), with a Diary or a
 * Field noting the outcome.
 */
#include "platform/input/keyboard.h"
#include "tests/platform/screen.h"

#include <SDL.h>

namespace plat {
namespace {

using testing::ElementsAre;
using enum TouchPhase;

TEST(Gestures, AreToldApart)
{
    struct Touch {
        int64_t time;
        TouchPhase phase;
        float x;
    };
    struct Case {
        const char* name;
        std::vector<Touch> touches;
        std::vector<std::string> gestures;
    };
    // The first number of a hold, drag or slide is its state: 1 at the start, 2 while it goes on,
    // 3 at the end. A drag reports its distance from where the finger came down, not from the last
    // move: 300 - 10 = 290. The flick covers 100 in 50 ms, a speed of 2000 a second, while a drag
    // that rests before its end brings no slide. A new touch during a drag ends the old one at its
    // last place.
    const Case cases[] = {
        {"a shaky tap", {{0, began, 10}, {20, moved, 15}, {90, ended, 15}}, {"click 15 7"}},
        {"three quick taps",
         {{0, began, 1}, {50, ended, 1}, {200, began, 9}, {250, ended, 9}, {400, began, 9}, {450, ended, 9}},
         {"click 1 7", "double 9 7", "click 9 7"}},
        {"slow taps", {{0, began, 1}, {50, ended, 1}, {400, began, 1}, {450, ended, 1}}, {"click 1 7", "click 1 7"}},
        {"far taps", {{0, began, 1}, {50, ended, 1}, {99, began, 90}, {150, ended, 90}}, {"click 1 7", "click 90 7"}},
        {"hold and move",
         {{0, began, 1}, {600, moved, 80}, {610, ended, 90}},
         {"hold 1 1 7", "hold 2 80 7", "hold 3 90 7"}},
        {"drag and rest",
         {{0, began, 10}, {20, moved, 40}, {40, moved, 300}, {600, ended, 300}},
         {"drag 1 40 7 30 0", "drag 2 300 7 290 0", "drag 3 300 7 290 0"}},
        {"flick",
         {{0, began, 10}, {20, moved, 40}, {50, ended, 110}},
         {"drag 1 40 7 30 0", "drag 3 110 7 100 0", "slide 3 110 7 2000"}},
        {"a cancelled tap", {{0, began, 1}, {50, cancelled, 1}, {900, moved, 90}}, {}},
        {"a lost end", {{0, began, 10}, {20, moved, 40}, {50, began, 5}}, {"drag 1 40 7 30 0", "drag 3 40 7 30 0"}},
    };
    for (const Case& c : cases) {
        GestureRecogniser recogniser;
        Diary diary;
        for (const Touch& touch : c.touches) {
            // Time passes before the touch is handled. In "hold and move" the long press is
            // therefore reported at 1, where the finger lay, before the move to 80.
            recogniser.update(diary, touch.time);
            recogniser.touch(diary, touch.phase, touch.x, 7, touch.time);
        }
        EXPECT_EQ(diary.entries, c.gestures) << c.name;
    }
}

struct Field : TextInput {
    bool canAttachWithIME() override { return true; }
    // Lets a test play a field that refuses to give up the keyboard.
    bool canDetachWithIME() override { return lets_go; }
    const char* getContentText() override { return "中"; }
    void insertText(const char* text, int length) override { received.emplace_back(text, length); }
    void deleteBackward() override { received.emplace_back("backspace"); }

    bool lets_go = true;
    std::vector<std::string> received;
};

TEST(Keyboard, HasOneReceiverAtATime)
{
    Field first;
    {
        Field second;
        ASSERT_TRUE(first.attachWithIME());
        first.lets_go = false;
        // The present receiver may refuse, and then the newcomer stays unattached.
        EXPECT_FALSE(second.attachWithIME());
        first.lets_go = true;
        EXPECT_TRUE(second.attachWithIME());
        // It lost the keyboard to the second field, so there is nothing left to detach.
        EXPECT_FALSE(first.detachWithIME());
    }
    // The second field is gone by now; its end must have detached it, or this would write to a
    // dead object.
    keyboard().type("to nobody");
    EXPECT_THAT(first.received, ElementsAre());
}

using DesktopInput = Screen;

void push(SDL_Event event)
{
    // SDL answers 1 when the event was queued; 0 means filtered and a negative number an error.
    ASSERT_EQ(SDL_PushEvent(&event), 1);
}

TEST_F(DesktopInput, KeysEditTheWholeLine)
{
    Field field;
    field.attachWithIME();
    keyboard().open(true);
    push({.text = {.type = SDL_TEXTINPUT, .text = "a文"}});
    for (SDL_Keycode key : {SDLK_BACKSPACE, SDLK_BACKSPACE, SDLK_BACKSPACE, SDLK_BACKSPACE, SDLK_RETURN})
        push({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = key}}});
    EXPECT_TRUE(surface.pump_events());
    // The line starts as the field's own text, and each change sends the whole line. A backspace
    // takes a whole character, however many bytes it has. The third one empties the line and
    // arrives as a deletion, and the fourth finds nothing to delete.
    EXPECT_THAT(field.received, ElementsAre("中a文", "中a", "中", "backspace", "\n"));
}

TEST_F(DesktopInput, MovingWithTheButtonDownDrags)
{
    Diary diary;
    app().run(&diary);
    push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 5, .y = 6}});
    push({.motion = {.type = SDL_MOUSEMOTION, .state = SDL_BUTTON_LMASK, .x = 35, .y = 7}});
    surface.pump_events();
    EXPECT_THAT(diary.entries, ElementsAre("drag 1 35 7 30 1"));
    // The diary dies before the fixture's destructor runs, so the app must let go of it here.
    app().run(nullptr);
}

TEST_F(DesktopInput, AMinimisedWindowIsInTheBackground)
{
    Diary diary;
    app().start(diary);
    // A window is also restored from being maximised.
    for (Uint8 change : {SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED})
        push({.window = {.type = SDL_WINDOWEVENT, .event = change}});
    surface.pump_events();
    EXPECT_THAT(diary.entries, ElementsAre("background", "foreground"));
    app().stop();
}

TEST_F(DesktopInput, TheLeftButtonIsAFingerAndTheWindowCanBeClosed)
{
    Diary diary;
    app().run(&diary);
    push({.motion = {.type = SDL_MOUSEMOTION, .x = 50, .y = 40}});
    push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 5, .y = 6}});
    // The right button goes up while the left is still down, which must not end the touch.
    push({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_RIGHT, .x = 9, .y = 9}});
    push({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = 5, .y = 6}});
    push({.type = SDL_QUIT});
    // False means that the window is to close; the click queued before the quit still arrives.
    EXPECT_FALSE(surface.pump_events());
    EXPECT_THAT(diary.entries, ElementsAre("click 5 6"));
    app().run(nullptr);
}

} // namespace
} // namespace plat
