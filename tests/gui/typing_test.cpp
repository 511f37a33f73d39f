/*
 * Tests which edit box gets the keyboard and what it makes of the text that arrives. Each test
 * puts boxes on the sheet, sends taps, keys or whole lines through the GUI system, and then reads
 * the box's text, the current target or the number of times the clickEditArea hook ran. Single
 * characters are added to what a box holds, while injectString hands over a finished line that
 * takes the place of the old text. Several tests count events through a reference that goes on
 * changing, so the moment at which it is read matters.
 */
#include "gui/widgets/editbox.h"
#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;

class Typing : public GuiTest {
protected:
    // The boxes are 30 pixels high, so tops that lie 30 or more apart keep them from overlapping.
    // Two boxes with the same top and parent cover each other.
    Editbox& addBox(float top, Window* parent = nullptr)
    {
        return static_cast<Editbox&>(add("Editbox", {0, top, 200, top + 30}, parent));
    }

    Window* target() const { return ui().getKeyboardTargetWindow(); }
};

TEST_F(Typing, ATappedBoxOpensTheKeyboardAndShowsItsLine)
{
    Editbox& name = addBox(0);
    // This box would win if height alone decided, so the typing below also shows that a tap picks
    // the target.
    addBox(100).setAlwaysOnTop(true);
    addBox(200).setReadOnly(true);
    name.setText("old");
    std::vector<String> opened;
    ui().hooks.clickEditArea = [&](const String& text) { opened.push_back(text); };

    // This lands on the read-only box, which must not call the hook: "old" from the second tap is
    // all that arrives.
    tap(10, 210);
    tap(10, 10);
    EXPECT_THAT(opened, testing::ElementsAre("old"));
    EXPECT_TRUE(ui().TestPointOnEditWnd(10, 10));
    EXPECT_FALSE(ui().TestPointOnEditWnd(10, 210));

    EXPECT_TRUE(ui().injectChar(fromUtf8("王小")));
    // A backspace that comes as text is accepted but deletes nothing, or the result would be 王明.
    // The key event below is what removes a character.
    EXPECT_TRUE(ui().injectChar(String("\b")));
    EXPECT_TRUE(ui().injectChar(U'明'));
    EXPECT_EQ(toUtf8(name.getText()), "王小明");
    EXPECT_TRUE(ui().injectKeyDown(CEGUI::Key::Backspace));
    EXPECT_EQ(toUtf8(name.getText()), "王小");
    // Two characters of 22 pixels, and the caret.
    EXPECT_EQ(areaOf(kWhite).right(), 46);

    name.setReadOnly(true);
    EXPECT_FALSE(ui().injectString("lost"));
    EXPECT_EQ(toUtf8(name.getText()), "王小");
}

TEST_F(Typing, InSomethingThatScrollsOnlyATapOpensTheKeyboard)
{
    int opened = 0;
    ui().hooks.clickEditArea = [&](const String&) { ++opened; };
    // With dragging enabled the box can't open the keyboard on the press, because the press may be
    // the start of a scroll.
    of(addBox(0)).EnableDrag(true);
    press(10, 10);
    // The finger ends where it began, so comparing the start with the end would take this for a
    // tap. The way between them has to count.
    moveBy(0, -40);
    moveBy(0, 40);
    ui().injectMouseSlide(3, 10, 10, 30);
    release();
    EXPECT_EQ(opened, 0);
    tap(10, 10);
    EXPECT_EQ(opened, 1);
}

TEST_F(Typing, NoKeyboardOpensForABoxThatItsOwnHandlerHasClosedOrCovered)
{
    int opened = 0;
    ui().hooks.clickEditArea = [&](const String&) { ++opened; };
    Editbox& pressed = addBox(0);
    // The box is gone between the press and the hook, so its state must be looked at again after
    // the handlers have run.
    on(pressed, Window::EventMouseButtonDown, [&] { pressed.hide(); });
    tap(10, 10);
    Editbox& tapped = addBox(0);
    of(tapped).EnableDrag(true);
    // The panel starts at 100 and the box ends at 30, so they don't overlap. It is the modal state
    // that shuts the box off.
    on(tapped, Window::EventMouseClick, [&] { of(panel({0, 100, 300, 300}, "FFFF0000")).setModal(true); });
    tap(10, 10);
    EXPECT_EQ(opened, 0);
}

TEST_F(Typing, ABoxRefusesWhatDoesNotMatchOrFit)
{
    struct Case {
        const char *pattern, *typed;
        bool accepted;
    };
    // A pattern must match the whole text. In the last case a search that is content with the
    // first alternative would stop after "a" and refuse "ab". A refused line leaves nothing
    // behind, so "12a" gives an empty box and not "12".
    const Case cases[] = {{"[1-9]?\\d*", "120", true},
                          {"[1-9]?\\d*", "12a", false},
                          {"[一-龥]*", "王", true},
                          {"[一-龥]*", "王x", false},
                          {"a|ab", "ab", true}};
    Editbox& box = addBox(0);
    const int& refusals = count(box, Editbox::EventInvalidEntryAttempted);
    for (const Case& test : cases) {
        box.setText("");
        box.setValidationString(fromUtf8(test.pattern));
        // Read after the set-up, so that the difference holds just what the typing raised.
        const int before = refusals;
        ui().injectString(fromUtf8(test.typed));
        EXPECT_EQ(toUtf8(box.getText()), test.accepted ? test.typed : "");
        EXPECT_EQ(refusals - before, test.accepted ? 0 : 1);
    }

    const int& full = count(box, Editbox::EventEditboxFull);
    // The last case left "ab" in the box, which is now exactly full.
    box.setMaxTextLength(2);
    ui().injectChar(U'c');
    EXPECT_EQ(full, 1);

    box.setValidationString("\\d*");
    ui().injectString("1234");
    // The line replaces "ab" and is cut to two characters. A line that breaks the pattern, such as
    // "1a" below, leaves the "12" alone.
    EXPECT_EQ(box.getText(), "12");
    ui().injectString("1a");
    EXPECT_EQ(box.getText(), "12");
}

TEST_F(Typing, ABoxTakesATypedLineInItsOwnForm)
{
    struct Case {
        const char *pattern, *before, *line, *taken;
        bool shieldsSpace = false;
    };
    // A line break becomes one space, and a full-width digit becomes a plain one. Shielding
    // removes spaces, the ideographic one too, but spares the part that the box already held: "Ann
    // of" keeps its space while " the Hill" becomes "theHill".
    const Case cases[] = {{".*", "", "one\r\ntwo", "one two"},
                          {"\\d*", "", " ５0", "50"},
                          {"\\d*", "7", "7x", "7"},
                          {".*", "", "  \u3000", "", true},
                          {".*", "Ann of", "Ann of the Hill", "Ann oftheHill", true}};
    Editbox& box = addBox(0);
    for (const auto& [pattern, before, line, taken, shieldsSpace] : cases) {
        // Lets the starting text in whatever the previous case's pattern was.
        box.setValidationString(".*");
        box.setText(before);
        box.setValidationString(pattern);
        box.SetShieldSpace(shieldsSpace);
        ui().injectString(fromUtf8(line));
        EXPECT_EQ(toUtf8(box.getText()), taken);
    }
}

TEST_F(Typing, AScriptThatFillsAnEmptyBoxDoesNotMixInItsOwnText)
{
    Editbox& count = addBox(0);
    // Setting the text raises this event again, and the check for an empty text ends the
    // recursion. If a typed line first emptied the box, the handler would slip its "1" in beside
    // the "5".
    on(count, Window::EventTextChanged, [&] {
        if (count.getText().empty())
            count.setText("1");
    });
    count.setText("");
    ui().injectString("5");
    EXPECT_EQ(count.getText(), "5");
}

TEST_F(Typing, TheTargetIsTheTopmostBoxThatCanBeUsed)
{
    EXPECT_FALSE(ui().injectString("nowhere"));
    Editbox& lower = addBox(0);
    Window& dialog = add("Panel", {0, 100, 300, 300});
    Editbox& upper = addBox(0, &dialog);
    EXPECT_EQ(target(), &upper);

    dialog.hide();
    EXPECT_EQ(target(), &lower);
    dialog.show();
    EXPECT_EQ(target(), &upper);
    upper.disable();
    EXPECT_EQ(target(), &lower);
    upper.enable();
    destroy(dialog);
    EXPECT_EQ(target(), &lower);
    // The box still exists here, but outside the sheet it can't be a target.
    sheet->removeChild(&lower);
    EXPECT_EQ(target(), nullptr);
}

TEST_F(Typing, AModalWindowKeepsTheKeyboardFromOthersAndFromTheDefault)
{
    Editbox& chat = addBox(0);
    chat.setAlwaysOnTop(true);
    ui().setDefaultKeyboardTarget(&chat);
    Window& box = add("Panel", {0, 100, 300, 300});
    of(box).setModal(true);
    // Neither being on top nor being the default helps a box outside the modal window, even when
    // that window has no box to offer.
    EXPECT_EQ(target(), nullptr);
    Editbox& inside = addBox(0, &box);
    EXPECT_EQ(target(), &inside);

    // A box that lets the mouse through can still be the default target.
    chat.setMousePassThroughEnabled(true);
    box.hide();
    EXPECT_EQ(target(), &chat);
    destroy(chat);
    // The default must be forgotten along with its window, or this would return a dead pointer.
    EXPECT_EQ(target(), nullptr);
}

TEST_F(Typing, TabOrderWrapsAroundAndSkipsUnusableBoxes)
{
    Editbox* boxes[] = {&addBox(0), &addBox(40), &addBox(80)};
    for (int order = 0; Editbox * box : boxes)
        box->tabOrderId = ++order;
    boxes[1]->hide();
    // Order 2 is hidden, so 1 leads to 3, and 3 leads back to 1.
    EXPECT_EQ(of(sheet).GetNextEditBox(1), boxes[2]);
    EXPECT_EQ(of(sheet).GetNextEditBox(3), boxes[0]);
}

TEST_F(Typing, AKeyboardThatFailsToOpenEndsNothing)
{
    addBox(0);
    ui().hooks.clickEditArea = [](const String&) { throw std::runtime_error("no keyboard"); };
    EXPECT_TRUE(press(10, 10));
    ui().injectLongPress(CEGUI::LeftButton, 1);
    release();
    ui().injectMouseSlide(3, 10, 10, 30);
    // The expression must match the whole log, so exactly three failures were noted and nothing
    // else.
    EXPECT_THAT(takeLog(), testing::MatchesRegex("([^\n]*no keyboard\n){3}"));
}

} // namespace
} // namespace test
