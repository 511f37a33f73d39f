/*
 * Checks the short messages that rise on the screen and the announcement board, from the text they
 * are given to the moment they go. The fixture diverts the message and system channels into one
 * list, so a test can compare what was shown with what was passed on to the chat. Time is advanced
 * by hand, which makes lifetimes and positions exact enough to check.
 */
#include "app/frame/hooks.h"
#include "app/frame/managers.h"
#include "gui/widgets/tips/message_tip.h"
#include "tests/ui/ui_fixture.h"
#include "ui/tips/tips.h"

#include <ctime>
#include <ranges>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Tips : public test::Player {
protected:
    void SetUp() override
    {
        playOnEmptyScreen();
        ui::hooks().addToMessageChannel.replace([this](const std::wstring& text) { chat.push_back(text); });
        ui::hooks().addToSystemChannel.replace([this](const std::wstring& text, bool) { chat.push_back(text); });
    }

    void enterScene(int level)
    {
        // The scene has to exist and its movie part has to be there but idle; the role's level
        // then decides what the board shows.
        for (const app::Manager part : {app::Manager::scene, app::Manager::sceneMovie})
            app::managers()[part] = {.exists = [] { return true; }, .active = [] { return false; }};
        app::hooks().playedRole.replace([level] { return app::PlayedRole{L"", level}; });
    }

    std::vector<std::wstring> chat;
};

TEST_F(Tips, TheyRiseOneAboveTheOtherAndGo)
{
    ShowTip(140404);
    ShowMessage(L"\"Tom\" & <Jerry>", TipEcho::none);
    ShowText(1136);
    ShowMessage(L"");
    EXPECT_THAT(tips(),
                ElementsAre("That name is taken.", "\"Tom\" & <Jerry>", "The connection to the server was lost."));
    // The message sent with TipEcho::none shows as a tip but does not reach the chat, and the
    // empty one does neither.
    EXPECT_THAT(chat, ElementsAre(LR"(<T t="That name is taken." c="FFFFFFFF"></T>)", testing::_));

    frameTime = 20;
    advance(900);
    savePicture("tips");
    float foot = 0.41f * 640;
    // The newest tip stands with its foot at 0.41 of the screen's height, 262.4 of 640, and each
    // older one rests on the one after it. Left and right add up to 960 when a tip is centred.
    for (const gui::MessageTip* tip : tipWindows() | std::views::reverse) {
        const gui::Rectf area = tip->getUnclippedOuterRect().get();
        EXPECT_NEAR(area.bottom(), foot, 1);
        EXPECT_NEAR(area.left() + area.right(), 960, 1);
        foot = area.top();
    }
    tapAt(gui::of(tipWindows()[0]).GetScreenPosOfCenter());
    EXPECT_EQ(tips().size(), 2);
    advance(1000);
    EXPECT_THAT(tips(), IsEmpty());
}

TEST_F(Tips, ManyAtOnceTakeNoLongerEach)
{
    // Of the processor, from the first to the frame after the last has gone.
    const auto timeFor = [this](int count) {
        const std::clock_t start = std::clock();
        for (int tip = 0; tip < count; ++tip)
            ShowMessage(L"You have received a herb.", TipEcho::none);
        step();
        // One huge frame outlasts the life of the tips, so the loop measures the work per tip and
        // not the waiting.
        frameTime = 10'000;
        while (!tipWindows().empty())
            step();
        step();
        frameTime = 50;
        return std::clock() - start;
    };
    // The first run is thrown away, so that one-time costs do not count towards `few`.
    timeFor(100);
    const std::clock_t few = timeFor(400);
    // Four times as many tips may take up to eight times as long. Work growing with the square of
    // the count would take sixteen times as long and fail.
    EXPECT_LT(timeFor(1600), 8 * few);
}

TEST_F(Tips, ParametersCannotBreakOutOfMarkup)
{
    // The named value `n` does not use up a number, so the third value is parameter2. Outside
    // markup the values go in unchanged.
    EXPECT_EQ(FillText(L"$parameter2$ has $n$ of $parameter1$", {L"a&b", {L"n", 3}, L"\"c\""}), L"\"c\" has 3 of a&b");
    // Inside an attribute the quotes and angle brackets are escaped, while the same characters
    // between elements stay markup. The apostrophe must not be taken for the end of the attribute.
    EXPECT_EQ(FillText(LR"(<T t="It's $parameter1$"></T>$parameter2$)", {L"\"><B>", L"<B></B>"}),
              LR"(<T t="It's &quot;&gt;&lt;B&gt;"></T><B></B>)");
    EXPECT_EQ(FillText(L"5$", {}), L"5$");

    ShowMessage(FillText(L"$parameter1$ calls", {LR"(<T t="Tom"></T>)"}));
    EXPECT_THAT(tips(), ElementsAre(R"(<T t="Tom"></T> calls)"));
}

TEST_F(Tips, TheBoardShowsTheLastAnnouncementInItsLight)
{
    enterScene(11);
    const auto isLit = [&] {
        const plat::Image before = picture();
        step(2);
        // The light is moving, so a picture that changes between steps means that it is on.
        return !std::ranges::equal(before.pixels(), picture().pixels());
    };
    manager().AddSystemBoard(L"First");
    advance(3500);
    manager().AddSystemBoard(L"The lantern festival begins at eight.");
    finishReads();
    // 5500 after the first announcement and 2000 after the second, the second still stands. It has
    // a time of its own, which is over by 4100.
    advance(2000);
    savePicture("system_board");
    EXPECT_THAT(tips(), ElementsAre("The lantern festival begins at eight."));
    EXPECT_THAT(chat, ElementsAre(L"First", L"The lantern festival begins at eight."));
    EXPECT_EQ(tipWindows()[0]->getYPosition().d_scale, 0.14f);
    EXPECT_TRUE(isLit());
    advance(2100);
    EXPECT_THAT(tips(), IsEmpty());
    EXPECT_FALSE(isLit());
}

TEST_F(Tips, TheBoardSparesBeginnersAndWaitsForNoMap)
{
    enterScene(10);
    manager().AddSystemBoard(L"beginner");
    enterScene(11);
    ui::hooks().isLoadingMap.replace([] { return true; });
    manager().AddSystemBoard(L"loading");
    EXPECT_THAT(tips(), IsEmpty());
    // The last argument gets the text onto the board even while a map is loading. At level 10 a
    // text goes to the chat alone, and during loading the unforced one reaches neither.
    manager().AddSystemBoard(L"forced", false, true);
    EXPECT_THAT(tips(), ElementsAre("forced"));
    EXPECT_THAT(chat, ElementsAre(L"beginner"));
}

} // namespace
