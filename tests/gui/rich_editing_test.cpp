/*
 * Tests typing in the rich text box: the caret, selections, the length limit, and emotions and
 * links that go in and out as a whole. Keys and characters are injected into the interface, which
 * passes them to the box because the fixture makes it the keyboard target. Most results are read
 * as plain text with the caret marked in it. One test applies random edits both to the box and to
 * a list of parts and compares the two after each keyboard edit.
 */
#include "tests/gui/rich_fixture.h"

#include <numeric>
#include <random>

namespace {

using namespace gui;
using namespace test;
using CEGUI::Key;

struct RichEditing : RichTest {
    RichEditbox& box = editable();

    RichEditing() { ui().SetKeyBordTagetWnd(&box); }

    void type(const std::string& text)
    {
        // Goes by whole characters and not by bytes, so 文 is typed once although it takes three
        // bytes.
        for (const CEGUI::utf32 character : fromUtf8(text))
            ui().injectChar(character);
    }

    void key(Key::Scan scan, int presses = 1)
    {
        // Sends key downs without a key up between them, as a key that is held does.
        while (presses-- > 0)
            ui().injectKeyDown(scan);
    }

    /// With "|" at the caret.
    std::string shown() const
    {
        // Joins the text before and after the caret. SIZE_MAX lies past any text and so stands for
        // its end.
        return toUtf8(box.GenerateAreaPureText({}, box.getCaratPos()) + '|' +
                      box.GenerateAreaPureText(box.getCaratPos(), box.document().placeAt(SIZE_MAX)));
    }
};

TEST_F(RichEditing, TypedCodesBecomeEmotionsOnceTheyCannotGrow)
{
    type("a#4");
    // More digits may still follow #4, so it stays text until the 2 makes it #42. The #5 further
    // on becomes an emotion at once.
    EXPECT_EQ(box.GetEmotionNum(), 0);
    type("2文#5");
    EXPECT_EQ(box.GetEmotionNum(), 2);
    EXPECT_EQ(shown(), "a#42文#5|");
    EXPECT_EQ(box.GetCharCount(), 4u);

    key(Key::ArrowLeft, 3);
    type("#7");
    EXPECT_EQ(shown(), "a#7|#42文#5");

    box.SetCaratEnd();
    type("#4");
    int emotionsWhenAccepted = 0;
    on(box, "TextAccepted", [&] { emotionsWhenAccepted += box.GetEmotionNum(); });
    key(Key::Return, 2); // the key is still held
    // Return turns the pending #4 into the fourth emotion before the event is sent. The handler
    // adds up, so a second event from the held key would give 8.
    EXPECT_EQ(emotionsWhenAccepted, 4);
}

TEST_F(RichEditing, LinksAndEmotionsGoInAndOutWhole)
{
    type("abcd");
    key(Key::ArrowLeft, 2);
    box.InsertNameLinkInCarat(1, "Ann");
    box.InserEmotionInCarat(9);
    EXPECT_EQ(shown(), "abAnn#9|cd");
    EXPECT_EQ(box.GetTipsLinkCount(), 1);
    // Backspace takes the whole emotion, the arrow steps over the whole link, and Delete then
    // removes that link in one go.
    key(Key::Backspace);
    key(Key::ArrowLeft);
    key(Key::Delete);
    EXPECT_EQ(shown(), "ab|cd");

    box.Clear();
    box.InserEmotionInCarat(9);
    box.setCaratPos(0, 0);
    box.InsertTipsLinkInCarat("[axe2]", "", {.type = 1, .key = 1}, Colour(1, 0, 0));
    EXPECT_EQ(box.InsertTipsLinkInCarat("axe", "", {.type = 1}, Colour(1, 0, 0)), nullptr);
    EXPECT_EQ(shown(), "[axe2]|#9");
    EXPECT_EQ(box.GetTipsNameIndex("axe"), 1);
}

TEST_F(RichEditing, ASelectionIsReplacedAndNothingBesideIt)
{
    struct Case {
        CaratPos start, end;
        const char* left;
    };
    // A place is a piece and an offset in it: abc is 0, the emotion 1 and def 2. From {0, 1} to
    // {2, 2} thus leaves a and f. The last case has its start past the end and behind its end, and
    // still everything after the a is selected.
    const Case cases[] = {{{0, 1}, {2, 2}, "a|f"},
                          {{0, 1}, {0, 2}, "a|c#9def"},
                          {{1, 1}, {2, 1}, "abc#9|ef"},
                          {{0, 2}, {1, 0}, "ab|#9def"},
                          {{9, 9}, {0, 1}, "a|"}};
    for (const auto& [start, end, left] : cases) {
        // Replaces whatever the case before has left in the box.
        ui().injectString("abc#9def");
        box.setSelection(start, end);
        key(Key::Backspace);
        EXPECT_EQ(shown(), left);
    }
    ui().injectString("abc");
    box.setSelection({0, 1}, {0, 2});
    type("x");
    // The typed letter joins the text on both sides, so one piece remains and not three.
    EXPECT_EQ(markupOf(box), R"(<T t="axc" c="FFFFFFFF"></T>)");
}

TEST_F(RichEditing, AFullBoxRefusesAllButPlainInsertedText)
{
    const int& refusals = count(box, "EditboxFullEvent");
    box.setProperty("MaxTextLength", "5");
    type("abc");
    EXPECT_EQ(box.InsertNameLinkInCarat(1, "Ann"), nullptr);
    type("def");
    EXPECT_EQ(box.InserEmotionInCarat(1), nullptr);
    box.InsertText("!");
    EXPECT_EQ(shown(), "abcde!|");
    // The limit of 5 refuses the link of three letters after abc, the f of def, and the emotion.
    // InsertText goes past the limit and is not counted as a refusal.
    EXPECT_EQ(refusals, 3);

    box.setReadOnly(true);
    type("x");
    box.InsertText("x");
    box.handleBackspace();
    EXPECT_EQ(textOf(box), "abcde!");
}

TEST_F(RichEditing, TheCaretFollowsTheTextAcrossLinesAndTheFingerSelects)
{
    // A blinking caret could be out of sight in the frame that is measured.
    box.setProperty("BlinkCaret", "False");
    ui().textBrushImage = green;
    const float width = box.getFont()->getTextAdvance("0");
    const size_t inALine = 300 / width;
    type(times(inALine + 2, "0"));
    EXPECT_EQ(box.getCaratPos(), (CaratPos{1, 2}));
    EXPECT_NEAR(areaOf(kBlue).left(), 100 + 2 * width, 1);

    press(100 + 2.4f * width, 105);
    moveBy(4.2f * width, 0);
    release();
    EXPECT_EQ(box.getSelectionStartPos(), (CaratPos{0, 2}));
    // The finger goes down at 2.4 characters and lifts at 6.6. Rounded to the nearest gap these
    // are 2 and 7, so five are selected.
    EXPECT_EQ(box.getSelectionLength(), 5u);
    const uint32_t kFaintGreen = 0xFF005A00; // the letters in it are white
    EXPECT_NEAR(areaOf(kFaintGreen).getWidth(), 5 * width, 3);
}

TEST_F(RichEditing, TheKeyboardsLineChangesOnlyWhatWasTyped)
{
    // Each character, link and face is one part.
    std::vector<std::string> parts;
    std::mt19937 random(1);
    const auto below = [&](size_t limit) { return random() % limit; };
    const auto line = [&] { return std::accumulate(parts.begin(), parts.end(), std::string()); };
    const auto replace = [&](size_t from, size_t to, std::vector<std::string> typed) {
        parts.erase(parts.begin() + from, parts.begin() + to);
        parts.insert(parts.begin() + from, typed.begin(), typed.end());
    };
    for (int step = 0; step < 2000; ++step) {
        // Starting afresh from time to time keeps the line short and tries the empty box again.
        if (step % 40 == 0) {
            box.Clear();
            parts.clear();
        }
        const std::string before = line();
        // The range may be empty and never goes past the last part.
        const size_t from = below(parts.size() + 1), to = std::min(parts.size(), from + below(3));
        const std::vector<std::string> typed(below(3), std::array{"2", "文", " "}[below(3)]);
        std::string keyboard = before + std::accumulate(typed.begin(), typed.end(), std::string());
        // The phone takes away a single character, say the bracket of [axe], but the box has to
        // drop the whole link, as the list of parts does. The max keeps an empty line from
        // wrapping below zero.
        if (typed.empty()) // Backspace
            keyboard = toUtf8(fromUtf8(before).substr(0, std::max<size_t>(fromUtf8(before).size(), 1) - 1));
        switch (below(3)) {
        case 0: // the game puts something in
            box.setCaratPos(box.document().placeAt(from));
            if (typed.empty())
                box.InserEmotionInCarat(4);
            else
                box.InsertTipsLinkInCarat("[axe]", "", {.type = 1, .key = 1}, Colour(1, 0, 0));
            replace(from, from, {typed.empty() ? "#4" : "[axe]"});
            // The game's own insertions don't go through the keyboard. They are checked by the
            // next keyboard edit, whose line already contains them.
            continue;
        case 1: // the phone's own cursor stands anywhere
            replace(from, to, typed);
            keyboard = line();
            break;
        // The bool counts as 1, so one part is removed from the end when nothing was typed and
        // there is a part left.
        default: replace(parts.size() - (typed.empty() && !parts.empty()), parts.size(), typed);
        }
        // The box gets only the old and the new line and has to find the change itself. A 2 typed
        // after the emotion #4 must stay a separate character and not turn it into #42.
        ui().injectLine(fromUtf8(before), fromUtf8(keyboard));
        ASSERT_EQ(textOf(box), line()) << step << ": " << before << " -> " << keyboard;
        // Parts longer than one byte are the emotions and links, apart from 文, which is one
        // character of three bytes.
        ASSERT_EQ(box.GetEmotionNum() + box.GetTipsLinkCount(),
                  std::ranges::count_if(parts, [](const std::string& part) { return part.size() > 1 && part != "文"; }))
            << step << ": " << before << " -> " << keyboard;
    }
}

TEST_F(RichEditing, ALongInputLineKeepsItsCaretInView)
{
    box.setWordWrapping(false);
    box.setProperty("BlinkCaret", "False");
    type(times(60, "0"));
    // The text is wider than the box, so it has to scroll until the caret touches the right edge
    // at 400.
    EXPECT_NEAR(areaOf(kBlue).right(), 400, 1);
    tap(399, 290);
    EXPECT_TRUE(box.isCaratOnEnd());
    key(Key::ArrowLeft, 50);
    // Fifty steps back lie left of what was in view, so the text scrolls the other way and the
    // caret stops exactly at the left edge.
    EXPECT_EQ(areaOf(kBlue).left(), 100);
}

} // namespace
