/*
 * Tests the rich text box as a reader sees it: markup goes in through showing, and the laid out
 * pieces, their sizes, the drawn colours and the events on links and buttons are checked. Unless a
 * test gives another area the box covers 100 to 400 across and 100 to 300 down, which explains
 * most of the coordinates. Content that is appended by hand takes its place after Refresh, and
 * what a link does is seen through the hooks of the interface.
 */
#include "tests/gui/rich_fixture.h"

namespace {

using namespace gui;
using namespace test;
using testing::ElementsAre;
using testing::StartsWith;

using RichBox = RichTest;

constexpr char kRedSquare[] = "<I s='red' i='full_image'/>";

TEST_F(RichBox, TextWrapsAsTheFontMeasuresItAndJoinsAgainInAWiderBox)
{
    const std::string text = times(30, "word 文字 ");
    RichEditbox& box = showing("<T t='" + text + "'/>");
    const CEGUI::Font& font = *box.getFont();
    String rest = fromUtf8(text);
    for (const ComponentPtr& piece : box.document().components()) {
        // Works out each line independently: as many characters of the rest as fit into 300
        // pixels. The piece has to hold just these, and they are then cut from the rest, which
        // must be empty at the end.
        const String line = rest.substr(0, font.getCharAtPixel(rest, 300));
        EXPECT_EQ(piece->GeneratePureText(), line);
        EXPECT_EQ(piece->getPixelSize(), Sizef(font.getTextExtent(line), font.getFontHeight() + 1));
        rest.erase(0, line.size());
    }
    EXPECT_EQ(rest, "");
    EXPECT_EQ(linesOf(box), box.document().components().size());

    box.setWordWrapping(false);
    EXPECT_EQ(box.document().components().size(), 1u);
}

TEST_F(RichBox, WhatCannotBeCutMovesToTheNextLineOrIsDropped)
{
    RichEditbox& box = showing(times(3, kRedSquare) + "<L t='far too long a link'/>", {0, 0, 50, 100});
    // Two squares of 20 fit into a width of 50 and the third goes to a second line, so the content
    // is 40 wide and twice 21 high. The link is wider than a whole line and adds nothing.
    EXPECT_EQ(box.GetExtendSize(), Sizef(40, 42));
    EXPECT_EQ(box.GetLineSize(1), Sizef(20, 21));
    EXPECT_EQ(box.GetFirstLinkTextCpn(), nullptr);
}

TEST_F(RichBox, ABoxWithoutWidthKeepsItsContentForLaterAndOnlySoManyLines)
{
    RichEditbox& box = showing("<T t='abc'/><L t='link'/>", {0, 0, 0, 100});
    // Without width each letter of the text gets a line of its own and the link a fourth. The
    // content itself is not cut up for good, as the wider box below shows.
    EXPECT_EQ(linesOf(box), 4u);
    box.setWidth({0, 300});
    EXPECT_EQ(markupOf(box), R"(<T t="abc" c="FFFFFFFF"></T><L t="link"></L>)");

    RichEditbox& flooded = showing("", {0, 0, 0, 100});
    flooded.d_maxLineCount = 100;
    flooded.AppendText(times(200'000, "x") + times(50'000, "#5") + "end");
    flooded.Refresh();
    // At one piece a line the limit of 100 leaves the three letters of the end and the 97 emotions
    // before them.
    EXPECT_EQ(textOf(flooded), times(97, "#5") + "end");
}

TEST_F(RichBox, AChatDropsItsOldestLinesAndDrawsOnlyThoseInView)
{
    RichEditbox& box = showing("");
    box.d_maxLineCount = 3000;
    for (int line = 0; line <= 3000; ++line) {
        box.AppendText("line " + std::to_string(line));
        box.AppendBreak();
        box.Refresh();
    }
    EXPECT_THAT(markupOf(box), StartsWith(R"(<T t="line 1" )"));
    // The point lies just above the lower edge of the box, so the view has followed the newest
    // line.
    EXPECT_EQ(box.GetComponentByPos({105, 295})->GeneratePureText(), "line 3000");
    game.step();
    // A few thousand lines of text would need far more vertices than this if those out of view
    // were drawn too.
    EXPECT_LT(box.getGeometryBuffer().getVertexCount(), 1000u);
    box.HandleTop();
    EXPECT_EQ(box.GetComponentByPos({105, 105})->GeneratePureText(), "line 1");

    game.step();
    const int& redraws = count(box, Window::EventRenderingStarted);
    game.advance(2000);
    EXPECT_EQ(redraws, 0);
}

TEST_F(RichBox, ALockedBoxHoldsBackWhatComes)
{
    RichEditbox& box = showing(times(20, "<T t='a'/><B/>"));
    box.HandleTop();
    box.SetLockState(true);
    box.Clear();
    // While the box is locked the new image is kept among the components but not laid out, and the
    // scroll position stays at the top.
    const RichEditboxComponent* late = box.AppendImage(green);
    box.Refresh();
    EXPECT_TRUE(box.HasComponent(late) && !box.HasComponentInFormated(late));
    EXPECT_EQ(box.getVertScrollbar()->getScrollPosition(), 0);
    box.SetLockState(false);
    // Unlocking lays out what was held back and scrolls to it, so the image ends at the lower edge
    // of the box.
    EXPECT_NEAR(areaOf(kGreen).bottom(), 300, 1);
}

TEST_F(RichBox, AVisibleScrollBarTakesRoomFromTheText)
{
    RichEditbox& box = showing(times(5, kRedSquare), {0, 0, 100, 30});
    box.SetForceHideVerscroll(false);
    EXPECT_FALSE(box.getVertScrollbar()->isVisible());
    box.setProperty("ForceVertScrollbar", "True");
    EXPECT_TRUE(box.getVertScrollbar()->isVisible());
    // Five squares of 20 just fill the width of 100. With the scroll bar only four fit, so the
    // fifth goes to a second line.
    EXPECT_EQ(box.GetExtendSize(), Sizef(80, 42));
}

TEST_F(RichBox, CentredContentIsHitWhereItIsDrawn)
{
    RichEditbox& box = showing("");
    box.SetLineSpace(0);
    box.SetHoriAutoCenter(true);
    box.SetVertAutoCenter(true);
    box.AppendButtonImage(red, 0, 3);
    box.Refresh();
    // The middle of the box is 250, 200, and half the square of 20 lies on each side of it.
    EXPECT_EQ(areaOf(kRed), Rectf(240, 190, 260, 210));

    std::vector<int> pressed;
    ui().hooks.buttonImageClick = [&](int index) { pressed.push_back(index); };
    // Each point is 5 pixels outside another edge of the square.
    for (const Vector2f& beside : {Vector2f(265, 200), Vector2f(235, 200), Vector2f(250, 185), Vector2f(250, 215)})
        tap(beside.d_x, beside.d_y);
    EXPECT_THAT(pressed, testing::IsEmpty());
    tap(250, 200);
    EXPECT_THAT(pressed, ElementsAre(3));

    // What doesn't fit shows its beginning.
    box.setHeight({0, 15});
    EXPECT_EQ(areaOf(kRed), Rectf(240, 100, 260, 115));
}

TEST_F(RichBox, EachLinkTellsTheGameWhatItPointsAt)
{
    std::string heard;
    // Writes each value followed by a space, texts in quotes, so that one string can be compared
    // for hooks of any signature.
    const auto hear = [&](const auto&... values) { ((heard += testing::PrintToString(values) + ' '), ...); };
    Hooks& hooks = ui().hooks;
    hooks.goTo = [&](const GoToTarget& t) { hear(t.mapId, t.x, t.y, t.npcId, t.walkMode, t.goDirectly, t.npcKey); };
    hooks.tipsLinkClick = [&](const String& text, const TipsTarget& t, const Colour& colour) {
        // Keeps only the lowest byte of the colour, so FF000007 is heard as 7.
        hear(text, t.roleId, t.key, colour.getARGB() & 0xFF);
    };
    hooks.nameLinkClick = [&](int64_t id, const String& name) { hear(id, name); };
    hooks.familyRecruitClick = [&](const FamilyRecruit& family) { hear(family.id, family.aim); };
    hooks.webLink = [&](const String& address) { hear(address); };

    const std::pair<const char*, const char*> cases[] = {
        {"<G t='go' m='1' x='2' y='3' npcid='4' j='5' npckey='5000000000'/>", "1 2 3 4 5 true 5000000000 "},
        {"<G t='go' goto='2'/>", "0 0 0 0 0 false 0 "},
        {"<P t='axe' roleid='8' key='9' c='FF000007'/>", "\"axe\" 8 9 7 "},
        {"<N roleid='8' RoleName='Ann'/>", "8 \"Ann\" "},
        {"<F id='6' name='Oak' aim='grow'/>", "6 \"grow\" "},
        {"<Http t='web' address='there'/>", "\"there\" "},
    };
    for (const auto& [markup, expected] : cases) {
        RichEditbox& box = showing(markup);
        tap(105, 110);
        // Takes what was heard and empties the string for the next case.
        EXPECT_EQ(std::exchange(heard, {}), expected);
        destroy(box);
    }
}

TEST_F(RichBox, ALinkMayClearOrDestroyItsBox)
{
    RichEditbox& box = showing("<N RoleName='Ann'/>");
    // The handler removes the very link whose click is being handled, and further down even the
    // box around it. Both have to outlast the call.
    ui().hooks.nameLinkClick = [&](int64_t, const String&) { box.Clear(); };
    tap(105, 110);
    EXPECT_EQ(markupOf(box), "");

    on(*box.AppendLinkText("close", Colour(1, 1, 1)), "LeftButtonClick", [&] { destroy(box); });
    box.Refresh();
    tap(105, 110);
    EXPECT_EQ(sheet->getChildCount(), 0u);
}

TEST_F(RichBox, AnOptionIsPickedAnywhereOnItsLineButNotByAFingerThatScrolls)
{
    RichEditbox& box = showing("");
    box.EnableClickSelectLine(true);
    const int& clicks = count(*box.AppendLinkText("yes", Colour(1, 1, 1)), "LeftButtonClick");
    box.Refresh();

    // Far to the right of the short text but on its line, so a plain link would not be hit here.
    press(350, 110);
    // A finger that slips by this little still taps. The 60 pixels further down count as
    // scrolling, and then the release must not pick anything.
    moveBy(2, 1);
    release();
    EXPECT_EQ(clicks, 1);

    game.advance(1000);
    press(350, 110);
    moveBy(-60, 0);
    release();
    EXPECT_EQ(clicks, 1);
}

TEST_F(RichBox, APressOnPlainTextMayPassThrough)
{
    RichEditbox& box = showing("<T t='plain'/><B/><L t='link'/>");
    box.d_pressPassThrough = true;
    // press tells whether the interface took the touch. Plain text lets it through, while the link
    // on the second line still takes it.
    EXPECT_FALSE(press(105, 105));
    release();
    EXPECT_TRUE(press(105, 105 + box.GetLineSize(0).d_height));
}

TEST_F(RichBox, AnItemStandsOnACellAndHasItsTipsUnderTheFinger)
{
    std::vector<int> asked;
    ui().hooks.rewardItemTips = [&](int item, float, float) { asked.push_back(item); };
    ui().cellImage = green;
    RichEditbox& box = showing("");
    box.AppendImage(red, 77, 1)->margins = {20, 20, 20, 20};
    box.Refresh();
    EXPECT_NEAR(areaOf(kGreen).getWidth(), 33, 1);
    tap(130, 130);
    // The margins of 20 put the item under the tap at 130, 130. The press asks for item 77 and the
    // release for 0, which ends the tips.
    EXPECT_THAT(asked, ElementsAre(77, 0));
}

TEST_F(RichBox, OnlyEmotionsInViewMoveAndOnlyANewFrameIsDrawn)
{
    std::set<int> asked;
    RichEditbox& box = showing("<E e='1'/>" + times(30, "<T t='a'/><B/>") + "<E e='2'/>");
    // The lines between push the first emotion out of view, since the box shows its end. Only the
    // second may be asked for its frame.
    ui().hooks.emotionFrameChange.replace([&](int id, float seconds) {
        asked.insert(id);
        return seconds < 1 ? red : green;
    });
    EXPECT_EQ(areaOf(kRed).getSize(), Sizef(20, 20));
    const int& redraws = count(box, Window::EventRenderingStarted);
    game.advance(2000);
    EXPECT_EQ(areaOf(kGreen).getSize(), Sizef(20, 20));
    // The frame changes once, at one second, so two seconds of time may cost a single redraw.
    EXPECT_EQ(redraws, 1);
    EXPECT_THAT(asked, ElementsAre(2));
}

TEST_F(RichBox, AVoiceButtonGrowsWithItsLengthAndWavesWhileItPlays)
{
    for (const auto& [set, file, prefix] :
         {std::tuple("component15", "red.png", "voice_"), std::tuple("MainControl56", "green.png", "huxian")}) {
        std::string images;
        for (const char number : {'1', '2', '3'})
            images += std::string("<Image Name='") + prefix + number + "' XPos='5' YPos='5' Width='10' Height='10'/>";
        ui().imagesets().define(*readXmlText(std::string("<Imageset Name='") + set + "' Imagefile='" + file + "'>" +
                                             images + "</Imageset>"));
    }
    RichEditboxVoiceButtonComponent* button = nullptr;
    // The button is made while its markup is read, so the hook has to be in place before showing
    // is called.
    ui().hooks.voiceButtonCreated = [&](RichEditboxVoiceButtonComponent& made) { button = &made; };
    // The click alone doesn't start the wave; that is left to the hook, as the game decides when
    // the voice plays.
    ui().hooks.voiceButtonClick = [](RichEditboxVoiceButtonComponent& clicked) { clicked.startAni(); };
    showing("<VB url='u' seconds='5'/>");
    EXPECT_EQ(areaOf(kRed).getWidth(), 30 + 65);
    EXPECT_EQ(areaOf(kGreen).getWidth(), 30);

    tap(105, areaOf(kRed).top() + 5); // lets 0.4 seconds pass
    EXPECT_EQ(areaOf(kGreen).getWidth(), 20);
    button->stopAni();
    // Stopping has to return to the full wave and not leave the frame at which it was stopped.
    EXPECT_EQ(areaOf(kGreen).getWidth(), 30);
}

} // namespace
