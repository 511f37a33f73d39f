/*
 * Follows dialogs from opening to their end, with ExampleDialog as the specimen. Its static
 * members carry the set-up and the results: kind is filled before the dialog opens, onChoice runs
 * in its button handler, choices collects what it was told and objects counts the living. Since
 * they are static, they can still be read after the dialog is gone. Later tests cover effects,
 * modality, sounds, damaged skin files and failing handlers.
 */
#include "app/script/calls.h"
#include "platform/audio.h"
#include "tests/ui/ui_fixture.h"
#include "ui/framework/distance_timer.h"

namespace {

using namespace testing;
using test::ExampleDialog;

struct Dialogs : test::Player {
    // The distance is the same for whatever object is asked about, and it holds until the hook is
    // replaced again.
    static void walkAwayAt(int distance)
    {
        ui::hooks().distanceFromMainCharacter.replace([=](int64_t, enumSceneObjType) { return distance; });
    }
};

TEST_F(Dialogs, EndWithTheirWindowsHoweverTheyEnd)
{
    using Action = std::function<void(ExampleDialog&)>;
    // Runs the action from inside the dialog's own button handler, so the dialog or its window
    // goes while the click is still being delivered.
    const auto inItsOwnHandler = [this](Action action) {
        return [=, this](ExampleDialog&) {
            ExampleDialog::onChoice = action;
            tapOn("Example/choice1");
        };
    };
    const Action close = [](ExampleDialog& dialog) { dialog.OnClose(); };
    const Action destroyWindow = [](ExampleDialog& dialog) { ui::destroyWindow(dialog.GetWindow()); };
    const Action toLogin = [this](ExampleDialog&) { game().ExitGame(eExitToLoginTypeLogout); };

    struct Ending {
        const char* name;
        int flags;
        Action end;
    };
    // The flags give a row the property its ending needs. The last four end the dialog within its
    // own handler, the hardest moment for it.
    const Ending endings[] = {
        {"its button", 0, [this](auto&) { tapOn("Example/close"); }},
        {"its frame's button", 0, [this](auto&) { tapOn("Example__auto_closebutton__"); }},
        {"the right button", CDialog::MOVABLE,
         [](auto&) {
             // The button events carry no position, so the pointer has to be moved first.
             gui::system().setPointerPosition(centreOf("Example/text") - gui::Vector2f(175, 0));
             gui::system().injectMouseButtonDown(CEGUI::RightButton);
             gui::system().injectMouseButtonUp(CEGUI::RightButton);
         }},
        {"a toggle", 0, [](auto&) { ExampleDialog::ToggleOpenHide(); }},
        {"a script", 0,
         [](auto&) {
             RunScriptString(
                 "GetGameUIManager():getDialog(CEGUI.WindowManager:getSingleton():getWindow('Example')):OnClose()");
         }},
        {"its time", CDialog::TIMED_CLOSE, [this](auto&) { advance(1100); }},
        {"a battle", CDialog::CLOSE_BEFORE_BATTLE, [](auto&) { manager().CloseDialogBeforeBattle(); }},
        {"a new map", CDialog::CLOSE_BEFORE_MAP_CHANGE, [](auto&) { manager().CloseDialogBeforeMapChange(); }},
        {"distance", 0,
         [this](auto&) {
             // The limit is set to 300 below, and 299 still counts as near. The 1600 ms let the
             // timer come round by itself.
             walkAwayAt(300);
             advance(1600);
         }},
        {"a press outside", 0,
         [this](auto&) {
             ui::hooks().tooltipDialogs = {ExampleDialog::GetSingleton};
             tapAt({5, 5});
             // Left in place, the hook would let the taps of later rows close their dialogs from
             // outside.
             ui::hooks().tooltipDialogs.clear();
         }},
        {"its window's end", 0, destroyWindow},
        {"the return to the role list", 0, [](auto&) { manager().OnExitGameToSelectRole(); }},
        {"a reset while it lies nowhere", CDialog::UNATTACHED, [](auto&) { manager().OnExitGameApp(); }},
        {"the return to the login", 0, [this](auto&) { leave(); }},
        {"closing in its handler", 0, inItsOwnHandler(close)},
        {"dying in its handler", 0, inItsOwnHandler([](ExampleDialog& dialog) { dialog.DestroyDialog(); })},
        {"its window's end in its handler", 0, inItsOwnHandler(destroyWindow)},
        {"a reset in its handler", 0, inItsOwnHandler(toLogin)},
    };

    playOnEmptyScreen();
    // Outlives the dialogs of all rows, so a listener that was not removed would still be called.
    CBroadcastEvent news;
    for (const Ending& ending : endings) {
        SCOPED_TRACE(ending.name);
        // Has to be set before the dialog opens. The life of 1000 ms matters in the row with
        // TIMED_CLOSE alone, so the longer wait for "distance" cannot end the dialog by time.
        ExampleDialog::kind = {.flags = ending.flags, .lifeTimeMs = 1000};
        ExampleDialog& dialog = openExample();
        // The event, the callback and the distance timer are three ways to reach the dialog from
        // outside. They are used again after its end, when they must do nothing.
        dialog.listen(news, [&] { dialog.choose(7); });
        const auto lateAnswer = dialog.callback(&ExampleDialog::choose);
        // Near enough before the timer is set, or the dialog could end before its row's own
        // reason.
        walkAwayAt(299);
        CCheckDisTimer::getInstance().Schedule(1, {}, &dialog, 300);
        step();
        // Read while the window exists, for a tap on the empty place later.
        const gui::Vector2f button = centreOf("Example/choice2");

        // The reference is dead after this, so what follows looks at static members and windows by
        // name.
        ending.end(dialog);
        EXPECT_EQ(ExampleDialog::GetSingleton(), nullptr);
        EXPECT_EQ(ExampleDialog::objects, 0);
        EXPECT_EQ(gui::findWindow("Example"), nullptr);

        // The rows that end in a handler have tapped a button, so the list may not be empty here.
        ExampleDialog::choices.clear();
        news.Bingo();
        lateAnswer(8);
        walkAwayAt(300);
        CCheckDisTimer::getInstance().OnTimer();
        tapAt(button);
        EXPECT_THAT(ExampleDialog::choices, IsEmpty());
        // Brings the next row to the same start. Some rows have reset the manager already, so it
        // must bear a second time.
        manager().OnExitGameToSelectRole();
    }
    EXPECT_EQ(guiLog(), "");
}

TEST_F(Dialogs, StayUntilTheirOwnReasonComes)
{
    playOnEmptyScreen();
    ExampleDialog::kind = {.flags = CDialog::TIMED_CLOSE | CDialog::MOVABLE, .lifeTimeMs = 3000};
    ExampleDialog& dialog = openExample();
    // Each reason stops just short: 299 of 300 in distance, 1700 of 3000 ms in time, no flag for
    // battle or map, and taps inside the dialog rather than beside it.
    walkAwayAt(299);
    CCheckDisTimer::getInstance().Schedule(1, {}, &dialog, 300);
    CEvent<int> news;
    dialog.listen(news, &ExampleDialog::choose);
    ui::hooks().tooltipDialogs = {ExampleDialog::GetSingleton};

    manager().CloseDialogBeforeBattle();
    manager().CloseDialogBeforeMapChange();
    news(5);
    tapOn("Example/choice2");
    tapOn("Example/choice1");
    advance(1700);
    // 5 came by the event, 1 from choice2 and 0 from choice1.
    EXPECT_THAT(ExampleDialog::choices, ElementsAre(5, 1, 0));
    EXPECT_TRUE(shows("Example"));
}

TEST_F(Dialogs, OneThatOpensAnotherAsItEndsCannotOutlastAReset)
{
    struct Clinging : CSingletonDialog<Clinging> {
        Clinging() : CSingletonDialog("loginquickdialog.layout") {}
        // Opens a new dialog while the reset is clearing the old ones, so one pass over the
        // dialogs known at its start would leave this one alive.
        ~Clinging() override { ExampleDialog::GetSingletonDialog(); }
    };
    playOnEmptyScreen();
    Clinging::GetSingletonDialog();
    manager().OnExitGameToSelectRole();
    EXPECT_EQ(ExampleDialog::objects, 0);
}

TEST_F(Dialogs, OneInsideAnotherWindowIsItsOwnersAndOutlivesItsWindow)
{
    struct Cell : CDialog {
        Cell() : CDialog("Example.layout", CLOSE_BEFORE_BATTLE) {}
        Child<> text{this, "Example/text"};
        Button close{this, "Example/close", &Cell::OnClose};
    };
    playOnEmptyScreen();
    // Lives on the stack, so the manager must not delete it. It closes neither before a battle,
    // despite its flag, nor with the reset, which takes just its window.
    Cell cell;
    // The second argument goes in front of the window names, so that several copies of one layout
    // can stand side by side.
    cell.OnCreate(manager().GetRootWindow(), "7");
    cell.text->setText("seventh");
    EXPECT_EQ(textOf("7Example/text"), "seventh");
    manager().CloseDialogBeforeBattle();
    EXPECT_TRUE(cell.IsVisible());

    manager().OnExitGameToSelectRole();
    step();
    EXPECT_EQ(cell.GetWindow(), nullptr);
    // The child has lost its window too, and reading it gives an empty text instead of failing.
    EXPECT_EQ(cell.text->getText(), "");

    // Created again, it reacts again.
    cell.OnCreate(manager().GetRootWindow(), "8");
    tapOn("8Example/close");
    EXPECT_EQ(cell.GetWindow(), nullptr);
}

TEST_F(Dialogs, ACloseEffectRunsOnceAndLeavesTheWindowWhereItWas)
{
    giveExample("CloseEffectType", "Left");
    playOnEmptyScreen();
    // Closing now hides the dialog and keeps the object, so opening it again returns the same one.
    ExampleDialog::kind.hideOnly = true;
    ExampleDialog& dialog = openExample();
    const gui::Vector2f place = centreOf("Example");

    dialog.OnClose();
    advance(200);
    // Must not start the effect anew. It was still visible after 200 ms, so a restart here would
    // leave it visible after the next 150.
    dialog.OnClose();
    EXPECT_TRUE(dialog.IsVisible());
    EXPECT_LT(centreOf("Example").d_x, place.d_x);
    advance(150);
    EXPECT_FALSE(dialog.IsVisible());
    EXPECT_EQ(&openExample(), &dialog);
    EXPECT_EQ(centreOf("Example"), place);

    // Asked for again on its way out, it stays.
    dialog.OnClose();
    // Opened again halfway out. The 500 ms after it outlast the rest of the effect, which must not
    // hide the dialog any more.
    advance(200);
    openExample();
    advance(500);
    EXPECT_TRUE(dialog.IsVisible());
    EXPECT_EQ(centreOf("Example"), place);
}

TEST_F(Dialogs, AModalOneIsModalWheneverItShows)
{
    giveExample("ModalState", "True");
    play();
    ExampleDialog& dialog = openExample();
    const gui::Vector2f beside = centreOf("loginquicksimple/LoginBtn1") + gui::Vector2f(0, 25);
    // Over the login button but beside the dialog. The tap is swallowed while the dialog is modal
    // and works once it has closed.
    tapAt(beside);
    EXPECT_FALSE(shows("SelectServers"));
    dialog.SetVisible(false);
    // A hidden window that stayed the modal target would block the whole screen.
    EXPECT_EQ(gui::system().getModalTarget(), nullptr);
    dialog.SetVisible(true);
    EXPECT_EQ(gui::system().getModalTarget(), dialog.GetWindow());
    dialog.OnClose();
    tapAt(beside);
    EXPECT_TRUE(shows("SelectServers"));
}

TEST_F(Dialogs, AModalOneWithAnEffectIsNotSeenBeforeItSlidesIn)
{
    giveExample("ModalState", "True");
    giveExample("CreateEffectType", "Left");
    playOnEmptyScreen();
    ExampleDialog& dialog = openExample();
    // The first round covers opening, the second showing again after hiding.
    for (int time = 0; time < 2; ++time) {
        const gui::Vector2f centre = centreOf("Example");
        for (int frame = 0; frame < 2; ++frame) {
            // Two frames stay transparent while the window already stands at its final place. In
            // the third it is visible and has moved left, where the slide starts.
            EXPECT_EQ(dialog.GetWindow()->getEffectiveAlpha(), 0);
            advance(30);
        }
        advance(30);
        EXPECT_EQ(dialog.GetWindow()->getEffectiveAlpha(), 1);
        EXPECT_LT(centreOf("Example").d_x, centre.d_x);
        advance(700);
        EXPECT_EQ(centreOf("Example"), centre);
        dialog.SetVisible(false);
        dialog.SetVisible(true);
    }
}

TEST_F(Dialogs, TheirSoundsPlayOnlyInTheWorld)
{
    storage.write("/sound/ui/open.ogg", "x");
    storage.write("/sound/ui/close.ogg", "x");
    giveExample("SoundResource", "open.ogg");
    giveExample("CloseSoundResource", "close.ogg");
    playOnEmptyScreen();
    // A reference to the live record, so it also shows the sounds played later.
    const auto& heard = plat::recording_audio().record().effects;
    openExample().OnClose();
    EXPECT_THAT(heard, IsEmpty());
    RunScriptString("function ShowHide.OnGameStart() end"); // the features' main screen wants a world
    manager().OnGameStart();
    openExample().OnClose();
    EXPECT_THAT(heard, ElementsAre(EndsWith("open.ogg"), EndsWith("close.ogg")));
}

TEST_F(Dialogs, WhatIsMissingIsLoggedByNameAndTheRestWorks)
{
    for (const char* words : {"lost.", "lacks the", "lacks its look"})
        allowError(words);
    struct Damage {
        const char* file;
        const char* old;
        const char* replacement;
        const char* logged;
    };
    // Each row breaks one thing by replacing a word in a file: a child's name, its type, its look,
    // a picture, an image's name and a font. The last column is what the log must name.
    const Damage damages[] = {
        {"/ui/layouts/example.layout", "Example/text", "Example/other", "lacks the window 'Example/text'."},
        {"/ui/layouts/example.layout", "TaharezLook/Editbox", "TaharezLook/Button",
         "'Example/name' as a CEGUI/Editbox"},
        {"/ui/layouts/example.layout", "TaharezLook/Checkbox", "TaharezLook/Nothing", "TaharezLook/Nothing"},
        {"/ui/imagesets/component.imageset", "component.png", "lost.png", "lost.png"},
        {"/ui/imagesets/basecontrol.imageset", "cell", "other", "BaseControl/cell"},
        {"/ui/fonts/simhei-12.font", "simhei.ttf", "lost.ttf", "lost.ttf"},
    };
    // Comes before the screen is set up, which reads these files.
    for (const Damage& damage : damages)
        replaceInFile(damage.file, damage.old, damage.replacement);
    playOnEmptyScreen();
    ExampleDialog& dialog = openExample();
    // These two children lost their type or look above, and using them must still do no harm.
    dialog.name->setText("unseen");
    dialog.agree->setSelected(true);
    tapOn("Example/choice2");

    EXPECT_THAT(ExampleDialog::choices, ElementsAre(1));
    EXPECT_NE(window("Example/close").getFont(), nullptr);
    for (const Damage& damage : damages)
        EXPECT_THAT(guiLog(), HasSubstr(damage.logged));
}

TEST_F(Dialogs, OneWithoutItsLayoutNeverShowsAndStillEnds)
{
    allowError("Lost.layout");
    playOnEmptyScreen();
    ExampleDialog::kind.layout = "Lost.layout";
    // Opened twice, since asking again for a dialog without a window must not show or break
    // anything either.
    openExample();
    EXPECT_FALSE(openExample().IsVisible());
    EXPECT_THAT(guiLog(), HasSubstr("Lost.layout"));
    ExampleDialog::OnExit();
    EXPECT_EQ(ExampleDialog::objects, 0);
}

TEST_F(Dialogs, TheGameStartsAndEndsWithoutAnySkin)
{
    allowError("/ui/");
    allowError("could not be loaded");
    allowError("The skin lacks");
    storage.remove("/ui");
    play();
    // There is no window to hit, but the input still has to pass through.
    tapAt({480, 500});
    game().ExitGame(eExitToLoginTypeLogout);
    step();
    EXPECT_THAT(guiLog(), AllOf(HasSubstr("TaharezLook.scheme"), HasSubstr("loginquicksimple.layout")));
    EXPECT_THAT(log(), Not(HasSubstr("uncaught")));
}

TEST_F(Dialogs, AFailingHandlerEndsNeitherTheFrameNorTheDialog)
{
    allowError("[boom]");
    allowError("'nobody'");
    playOnEmptyScreen();
    openExample();
    // There is no such child, so the call throws inside the click.
    ExampleDialog::onChoice = [](ExampleDialog& dialog) { dialog.GetWindow()->getChild("nobody"); };
    const auto framesBefore = surface.frames_shown();
    tapOn("Example/choice1");
    // A tap takes 12 frames. An exception that broke out of one would leave fewer.
    EXPECT_EQ(surface.frames_shown() - framesBefore, 12);
    EXPECT_THAT(guiLog(), HasSubstr("nobody"));

    RunScriptString(R"(CEGUI.WindowManager:getSingleton():getWindow("Example/agree")
                           :subscribeEvent("MouseClick", function() error("[boom]") end))");
    tapOn("Example/agree");
    // A bracket starts a tag in the gui's text, so the error window has to show it escaped.
    EXPECT_THAT(textOf("LuaError/text"), HasSubstr("\\[boom]"));
    tapOn("LuaError__auto_closebutton__");
    tapOn("Example/close");
    EXPECT_FALSE(shows("LuaError") || shows("Example"));
    EXPECT_THAT(log(), Not(HasSubstr("uncaught")));
}

} // namespace
