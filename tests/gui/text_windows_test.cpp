/*
 * These tests drive the windows that show text for a purpose: tips, links and styled labels. Each
 * window is added by its type name, then touched or left to the passing of time, and judged by its
 * events, its place and the colours on the screen. Counters from count() are kept as references,
 * so they go on counting after they are fetched. Some of the windows end themselves during a test,
 * and from then on only the counters are read.
 */
#include "gui/widgets/special/link_text.h"
#include "gui/widgets/tips/component_tip.h"
#include "gui/widgets/tips/message_tip.h"
#include "tests/gui/rich_fixture.h"

namespace {

using namespace gui;
using namespace test;

struct TextWindows : RichTest {
    // The area is empty because the tip sizes itself by its kind: 320 by 31 for a message, 34 by
    // 35 for the board. Its content is a red image, so the red area shows where the tip is. The
    // cast throws if the type name yields another class.
    MessageTip& tip(TipType kind)
    {
        auto& tip = dynamic_cast<MessageTip&>(add("Rich/MessageTip", {0, 0, 0, 0}));
        tip.SetTipsType(kind);
        tip.setText("<I s='red' i='full_image'/>");
        return tip;
    }
};

TEST_F(TextWindows, AMessageTipRisesFadesAndEnds)
{
    MessageTip& message = tip(TipType::Message);
    const int& fades = count(message, MessageTip::EventStartFade);
    const int& ends = count(message, Window::EventDestructionStarted);
    EXPECT_EQ(message.getPixelSize(), Sizef(320, 31));
    message.riseLimit = 0.3f;
    game.step();
    EXPECT_FLOAT_EQ(message.getYPosition().d_scale, 0.403f);
    EXPECT_FLOAT_EQ(message.getAlpha(), 0.1f);

    game.advance(900);
    // The limit is a share of the screen's height: 0.3 of 768 is about 230 pixels.
    EXPECT_NEAR(areaOf(kRed).top(), 0.3f * 768, 2);
    EXPECT_EQ(fades, 0);
    // The fade begins between 0.9 and 1.9 seconds, and the tip ends within the next tenth. After
    // that the reference to it must not be used.
    game.advance(1000);
    EXPECT_EQ(std::pair(fades, ends), std::pair(1, 0));
    game.advance(100);
    EXPECT_EQ(std::pair(fades, ends), std::pair(1, 1));
}

TEST_F(TextWindows, ATouchEndsAMessageTipButNotTheBoard)
{
    const int& messageEnds = count(tip(TipType::Message), Window::EventDestructionStarted);
    game.step();
    // 384 is half the screen's height, so the tap lands just below the middle, inside the tip.
    tap(10, 384 + 10);
    EXPECT_EQ(messageEnds, 1);

    MessageTip& board = tip(TipType::SystemBoard);
    const int& boardEnds = count(board, Window::EventDestructionStarted);
    EXPECT_EQ(board.getPixelSize(), Sizef(34, 35));
    game.step();
    tap(10, 384 + 10);
    // Three seconds exceed the two after which a message tip ends by itself.
    game.advance(3000);
    EXPECT_EQ(boardEnds, 0);
}

TEST_F(TextWindows, AComponentTipStaysOnTheScreenUntilItsComponentIsLeftOrItsTimeIsUp)
{
    ui().setDefaultCompnenttip("Rich/CompnentTip");
    auto& tip = dynamic_cast<CompnentTip&>(*ui().getDefaultCompnenttip());
    // The hook stands in for the game: it sets the text first and the target second.
    ui().hooks.showComponentTips = [&](const RichEditboxComponent* component) {
        tip.SetTipsText("a long way");
        tip.SetTargetCompnent(component);
    };
    showing("<G t='go'/>", {980, 100, 1024, 200});
    press(985, 110);
    const Rectf area = tip.getUnclippedOuterRect().get();
    // A tip this wide would overrun the screen from x 985, so it is pushed left until it ends at
    // 1024. Its top lies 32 below the touch at 110.
    EXPECT_EQ(Vector2f(area.right(), area.top()), Vector2f(1024, 142));
    EXPECT_NEAR(area.getWidth(), tip.getFont()->getTextExtent("a long way") + 10, 1);
    release();
    EXPECT_EQ(tip.getParent(), nullptr);

    press(985, 110);
    // 9.9 seconds are within the limit and 10.1 are beyond it, though the finger still rests on
    // the component.
    game.advance(9900);
    EXPECT_TRUE(tip.isVisible());
    game.advance(200);
    EXPECT_FALSE(tip.isVisible());
}

TEST_F(TextWindows, ALinkTextIsUnderlinedAndReportsItsId)
{
    // With red in the lowest byte this is yellow; read as ARGB, like the colours in markup, it
    // would be cyan.
    constexpr uint32_t kYellow = 0xFF00FFFF;
    std::string heard;
    ui().hooks.playUISound = [&](const String& file) { heard += toUtf8(file) + ' '; };
    ui().hooks.linkTextClick = [&](int id) { heard += std::to_string(id); };
    Window& link = add("Rich/LinkText", {100, 100, 300, 150});
    // Spaces have no ink, so whatever is yellow must be the underline.
    link.setText("      ");
    EXPECT_NEAR(areaOf(kYellow).getWidth(), link.getFont()->getTextAdvance("      "), 1);

    const int& presses = count(link, "LinkTextClicked");
    // Without a UserID the tap sounds and raises the event but reports no id. The second tap adds
    // the 7.
    tap(110, 110);
    link.setProperty("UserID", "7");
    tap(110, 110);
    EXPECT_EQ(heard, "button.mp3 button.mp3 7");
    EXPECT_EQ(presses, 2);
}

TEST_F(TextWindows, ALookNamesThePropertiesThatStyleItsText)
{
    constexpr uint32_t kUsualOutline = 0xFF05131B;
    Window& label = add("Rich/Label", {100, 100, 300, 150});
    label.setText(fromUtf8("田H"));
    EXPECT_EQ(areaOf(kRed).getWidth(), 0);
    label.setProperty("Outlined", "True");
    EXPECT_GT(areaOf(kRed).getWidth(), 0);
    // The usual outline takes the place of the red one, even though Outlined is still set.
    label.setProperty("UsualOutline", "True");
    EXPECT_EQ(areaOf(kRed).getWidth(), 0);
    EXPECT_GT(areaOf(kUsualOutline).getWidth(), 0);

    EXPECT_GT(areaOf(kWhite).getWidth(), 0);
    label.setProperty("TwoTone", "True");
    EXPECT_EQ(areaOf(kWhite).getWidth(), 0);
}

} // namespace
