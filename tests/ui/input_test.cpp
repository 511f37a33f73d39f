/*
 * Sends touches and typed characters into the user interface and checks who gets them: a window, a
 * carried item, an edit box or the world behind. Every test starts on an empty screen with the
 * example dialog open. Whole gestures go through helpers such as tapAt and drag, single messages
 * through send, which also tells whether the GUI took them. Typed text usually gathers in an input
 * line first and reaches its box when the editing ends, so many checks depend on the order of
 * typing, tapping and reading.
 */
#include "platform/input/keyboard.h"
#include "tests/ui/ui_fixture.h"
#include "ui/kit/number_pad.h"

namespace {

using namespace testing;
using namespace Lorivane;
using plat::keyboard;
using test::ExampleDialog;

// The window that shows a text while it is typed. Until the editing ends, the box still has its
// old one.
constexpr char kInputLine[] = "chatinsimpleshow/main";

struct Input : test::Player {
    Input()
    {
        playOnEmptyScreen();
        openExample();
    }

    // Gives the manager one message, and returns true if the GUI took it, in which case the world
    // must not react.
    static bool send(unsigned message, gui::Vector2f at, unsigned phase = 0)
    {
        return manager().OnWindowsMessage(app::Touch::decode(phase, message, at.d_x, at.d_y));
    }

    /// Whether the GUI took the press, the release and the click of one tap.
    static std::array<bool, 3> takesTap(gui::Vector2f at)
    {
        // The elements of a braced list are evaluated from left to right, so the messages go out
        // in the order of a real tap.
        return {send(MessageTouchBegan, at), send(MessageTouchEnded, at), send(MessageClick, at)};
    }

    const gui::Vector2f outside{20, 600};
};

TEST_F(Input, ATapReachesAWindowOnceAndTheWorldOnlyBesideIt)
{
    int releases = 0;
    // Each tap sends a release and a click as separate messages, yet the window may see only one
    // release.
    openExample().subscribe(window("Example/text"), gui::Window::EventMouseButtonUp,
                            [&](const gui::MouseEventArgs& up) { releases += up.button == CEGUI::LeftButton; });
    tapOn("Example/text");
    EXPECT_EQ(releases, 1);

    EXPECT_THAT(takesTap(centreOf("Example/text")), Each(true));
    EXPECT_THAT(takesTap(outside), Each(false));
    // A modal dialog takes taps beside it as well, but a finger that merely moves there is still
    // left to the world.
    gui::of(window("Example")).setModal(true);
    EXPECT_THAT(takesTap(outside), Each(true));
    EXPECT_FALSE(send(MessageTouchMoved, outside + gui::Vector2f(5, 0)));
}

TEST_F(Input, ADialogFollowsTheFingerOnItsTitleUnlessTheGuideBlocks)
{
    const gui::Vector2f place = centreOf("Example"), title = centreOf("Example__auto_titlebar__");
    drag({title.d_x, title.d_y}, {title.d_x + 100, title.d_y + 50});
    EXPECT_EQ(centreOf("Example") - place, gui::Vector2f(100, 50));

    // The title now lies 100 further right and 50 lower, where the next press has to go. While the
    // guide blocks, the move is still taken but the dialog stays.
    ui::hooks().isGuideBlocking.replace([] { return true; });
    send(MessageTouchBegan, title + gui::Vector2f(100, 50));
    EXPECT_TRUE(send(MessageTouchMoved, outside));
    EXPECT_EQ(centreOf("Example") - place, gui::Vector2f(100, 50));
}

TEST_F(Input, OnlyTheNumberPadClosesOnAPressOnItsGrandchild)
{
    gui::Window& inner = window("Example/agree");
    // The check box becomes a child of the text and thereby a grandchild of the dialog, lying
    // where the tap will land.
    window("Example/text").addChild(&inner);
    inner.setPosition(gui::pixels({0, 0}));
    const gui::Vector2f grandchild = centreOf("Example/text");

    // Even as a tooltip dialog the example stays open after a press on its grandchild.
    ui::hooks().tooltipDialogs = {ExampleDialog::GetSingleton};
    tapAt(grandchild);
    EXPECT_TRUE(shows("Example"));

    ui::hooks().tooltipDialogs.clear();
    CNumInputDlg::GetSingletonDialog();
    tapOn("numberinput/btn5");
    EXPECT_TRUE(shows("numberinput"));
    // The same place is tapped as before, but now the check box lies on the button, so the press
    // meets a grandchild of the pad.
    window("numberinput/btn5").addChild(&inner);
    tapOn("numberinput/btn5");
    EXPECT_FALSE(shows("numberinput"));
}

TEST_F(Input, ACarriedItemFollowsALongPressAndIsOfferedUpWhereItEnds)
{
    int offers = 0;
    ui::hooks().draggedItemCell.replace([] { return &window("Example/text"); });
    ui::hooks().destroyDraggedItem.replace([&] { return ++offers > 0; });
    EXPECT_TRUE(send(MessageLongPress, {100, 60}, 2));
    // The corner of the carried window stays 10 to the left of the finger and 10 above it.
    EXPECT_EQ(window("Example/text").getPosition(), gui::pixels({90, 50}));
    EXPECT_EQ(offers, 0);
    EXPECT_TRUE(send(MessageLongPress, outside, 3));
    EXPECT_EQ(offers, 1);
}

TEST_F(Input, ACarriedItemIsHandedOnceToTheCellUnderTheFinger)
{
    const auto cellAt = [](float x, const char* type) -> gui::Window& {
        gui::Window& cell = ui::createWindow({type}, "");
        manager().AddWndToRootWindow(&cell);
        cell.setArea(gui::pixels({x, 500}), {{0, 77}, {0, 77}});
        return cell;
    };
    gui::Window& source = cellAt(100, "TaharezLook/ItemCell");
    gui::of(source).EnableLongPress(true);
    float x = 200;
    for (const char* type : {"TaharezLook/ItemCell", "TaharezLook/ItemCellGeneral"}) {
        // The cover is made last and lies on the cell, so it gets the press. handOver hides it and
        // passes the item on to the cell below.
        gui::Window &cell = cellAt(x, type), &cover = cellAt(x, "TaharezLook/ItemCell");
        const gui::Vector2f at = gui::of(cell).GetScreenPosOfCenter();
        int clicks = 0;
        openExample().subscribe(cell, "TableClick", [&] { ++clicks; });
        const auto handOver = [&] {
            cover.hide();
            EXPECT_TRUE(manager().FloatItemOnMouseButtonDown());
        };
        openExample().subscribe(cover, gui::Window::EventMouseButtonDown, handOver);
        tapAt(at);
        EXPECT_EQ(clicks, 1) << type << " as a finger goes down";

        // Scoped to this round: the handler refers to the cover and the counter of the round and
        // must not be called in the next.
        const CEGUI::Event::ScopedConnection drop = source.subscribeEvent("LongPressEnd", handOver);
        touch(plat::TouchPhase::began, 140, 540);
        // Long enough for the press to become a long one on the source cell before the finger
        // moves on.
        advance(2500);
        touch(plat::TouchPhase::moved, at.d_x, at.d_y);
        touch(plat::TouchPhase::ended, at.d_x, at.d_y);
        // Leaves time for a second click to arrive late, which would show in the count.
        advance(500);
        EXPECT_EQ(clicks, 2) << type << " as the finger is lifted that has brought it";

        handOver();
        advance(500);
        EXPECT_EQ(clicks, 3) << type << " without a finger";
        x += 100;
    }
}

TEST_F(Input, TypingGoesThroughTheInputLineIntoTheBox)
{
    window("Example/name").setText("An");
    tapOn("Example/name");
    ASSERT_TRUE(keyboard().is_open());
    keyboard().type("n中");
    // Removes the whole Chinese character, not one of its bytes. The line break typed next becomes
    // a space, as the box has a single line.
    keyboard().backspace();
    keyboard().type("文\nof old");
    EXPECT_EQ(textOf(kInputLine), "Ann文 of old");
    EXPECT_EQ(textOf("Example/name"), "An");

    // Neither a tap on the line itself nor one on its box or on the next loses what was typed.
    for (const char* touched : {kInputLine, "Example/name", "Example/code"}) {
        // The first two rounds keep typing into the name, and the third adds its mark before the
        // tap moves on to the code. So the name ends with three marks, and the "42" goes to the
        // code.
        keyboard().type("!");
        tapOn(touched);
    }
    EXPECT_EQ(textOf("Example/name"), "Ann文 of old!!!");
    keyboard().type("42");

    // A press anywhere else only closes the keyboard.
    tapOn("Example/choice1");
    EXPECT_EQ(textOf("Example/code"), "42");
    EXPECT_FALSE(keyboard().is_open() || shows(kInputLine));
    EXPECT_THAT(ExampleDialog::choices, IsEmpty());

    typeInto("Example/name", "");
    EXPECT_EQ(textOf("Example/name"), "");
    // With the keyboard closed, the same tap does choose. The button called choice1 has the index
    // 0.
    tapOn("Example/choice1");
    EXPECT_THAT(ExampleDialog::choices, ElementsAre(0));
}

TEST_F(Input, ABoxOfSeveralLinesKeepsThem)
{
    gui::Window& notice = ui::createWindow({"TaharezLook/MultiLineEditbox"}, "notice");
    manager().AddWndToRootWindow(&notice);
    notice.setArea(gui::pixels({0, 300}), {{0, 300}, {0, 150}});
    notice.setText("Welcome!\nMeet at dusk.");
    step();
    tapOn("notice");
    keyboard().type("\nBring tea.\n");
    savePicture("typed_lines");
    // Opening and leaving the box again and again must neither add a line break nor swallow the
    // last one.
    for (int times = 0; times < 3; ++times) {
        keyboard().enter();
        EXPECT_EQ(gui::toUtf8(gui::of(notice).editedText()), "Welcome!\nMeet at dusk.\nBring tea.\n");
        tapOn("notice");
    }
}

TEST_F(Input, ASecretIsTypedAnewAndNeverShownInTheClear)
{
    openExample().code->setTextMasked(true);
    openExample().code->setText("old");
    tapOn("Example/name");
    tapOn("Example/code");
    // Breaks at either end are dropped and the one inside becomes a space. The "er" joins
    // directly, which gives "brand newer", and nothing of "old" is left.
    keyboard().type("\nbrand\nnew\r\n"); // pasted
    keyboard().type("er");
    openExample().code->SelectAll();
    EXPECT_EQ(openExample().code->getSelectionLength(), 0u);
    EXPECT_FALSE(shows(kInputLine));
    EXPECT_EQ(textOf("Example/code"), "brand newer");
    EXPECT_EQ(textOf("Example/name"), "");
}

TEST_F(Input, WithoutAnInputLineTheBoxTakesTheTextItself)
{
    // The missing layout is reported as an error, which this test expects.
    allowError("chatinsimpleshow.layout");
    storage.remove("/ui/layouts/chatinsimpleshow.layout");
    window("Example/name").setText("a rather long text");
    tapOn("Example/name");
    // Replaces the whole line at once, so the long text has to vanish from the box in one go.
    keyboard().set_line("");
    EXPECT_EQ(textOf("Example/name"), "");
    keyboard().type("Ann");
    EXPECT_EQ(textOf("Example/name"), "Ann");
    const float bottom = centreOf("Example/name").d_y + window("Example/name").getPixelSize().d_height / 2;
    // The bottom of the box as a share of the screen height of 640, measured from below: a box
    // ending at 480 would give 0.25.
    EXPECT_FLOAT_EQ(manager().GetCurEditBoxBottom(), (640 - bottom) / 640);
}

TEST_F(Input, TheKeyboardGoesWithItsBoxWhichHasItsTextByThen)
{
    gui::Window& stranger = ui::createWindow({"TaharezLook/Editbox"}, "stranger");
    manager().AddWndToRootWindow(&stranger);
    openExample().code->setTextMasked(true);
    std::string textAtTheEnd;
    openExample().subscribe(window("Example"), gui::Window::EventHidden,
                            [&] { textAtTheEnd = textOf("Example/name") + textOf("Example/code"); });
    for (const auto& [box, end] : {std::pair("Example/name", "Ann"), {"Example/code", "Annsecret"}}) {
        tapOn(box);
        // Skips as many characters as the dialog had at its last end. The first round types "Ann",
        // the second only "secret", since "Ann" is still in the name.
        keyboard().type(end + textAtTheEnd.size());
        // Hiding runs the handler above, which must already find the typed text in the box.
        window("Example").hide();
        EXPECT_EQ(textAtTheEnd, end);
        EXPECT_FALSE(keyboard().is_open() || shows(kInputLine));
        window("Example").show();
    }
    tapOn("Example/name");
    // The box goes while the keyboard is open. What is typed afterwards must not land in the only
    // box left, the stranger.
    ExampleDialog::OnExit();
    step();
    keyboard().type("late");
    EXPECT_FALSE(keyboard().is_open() || shows(kInputLine));
    EXPECT_EQ(textOf("stranger"), "");
}

TEST_F(Input, TheDelegateSetsAWholeTextOrItsPlaceholder)
{
    gui::system().SetKeyBordTagetWnd(&window("Example/name"));
    CCEGUIIMEDelegate delegate;
    delegate.setPlaceHolder("Name");
    delegate.setString("中文a");
    EXPECT_EQ(textOf("Example/name"), "中文a");
    // Counts characters, not the seven bytes that the text takes in UTF-8.
    EXPECT_EQ(delegate.getCharCount(), 3);
    // A null text counts as empty. The box then shows the placeholder, which is not part of the
    // count.
    delegate.setString(nullptr);
    EXPECT_EQ(textOf("Example/name"), "Name");
    EXPECT_EQ(delegate.getCharCount(), 0);
}

} // namespace
