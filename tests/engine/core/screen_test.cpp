/*
 * Checks how screen pixels and logical units are converted, first on a bare CResolutionAdapter and
 * then through a running engine that draws, taps and receives gestures.
 */
#include "tests/fixture/engine_fixture.h"

#include <gmock/gmock.h>

using namespace Lorivane;

// The height is brought to between 640 and 800 and the width then held to 1280, which wins:
// 800x480 grows by 4/3 to 1067x640, while 2340x1080 shrinks to 1280x591, below 640. An upright
// screen is measured as if turned, and an empty one gets 960x640.
TEST(Screen, TheLogicalSizeKeepsTheShapeWithinItsBounds)
{
    const std::pair<CPOINT, CPOINT> cases[] = {{{800, 480}, {1067, 640}},   {{960, 640}, {960, 640}},
                                               {{1280, 800}, {1280, 800}},  {{1920, 1080}, {1280, 720}},
                                               {{2048, 1536}, {1067, 800}}, {{0, 0}, {960, 640}},
                                               {{2340, 1080}, {1280, 591}}, {{1080, 2340}, {1280, 591}}};
    for (const auto& [screen, logic] : cases) {
        CResolutionAdapter adapter;
        adapter.fit(screen.x, screen.y);
        EXPECT_EQ(CPOINT(adapter.get_logic_w(), adapter.get_logic_h()), logic) << screen.x;
    }
}

TEST(Screen, OnceItIsTurnedThePictureFillsItWhicheverWayItWasHeldBefore)
{
    CResolutionAdapter adapter;
    for (const auto& [first, second] :
         {std::pair(CPOINT(1080, 2340), CPOINT(2340, 1080)), {{2340, 1080}, {1080, 2340}}}) {
        adapter.fit(first.x, first.y);
        for (const CPOINT screen : {second, first, second}) {
            adapter.resize(screen.x, screen.y);
            const CPOINT shown(adapter.get_display_w(), adapter.get_display_h());
            // Held upright, the picture keeps the shape of 1280x591 across a width of 1080: 1080 *
            // 591 / 1280 = 498.7, rounded to 499.
            EXPECT_EQ(shown, screen.x > screen.y ? screen : CPOINT(1080, 499));
        }
    }
}

TEST(Screen, DrawingAndTouchesMeetInLogicalUnits)
{
    constexpr uint32_t kRed = 0xFF0000FF, kBlack = 0xFF000000;
    test::EngineFixture game(1920, 1080);
    game.start();

    const PictureHandle red = game.renderer().LoadPictureFromMem(test::plainPng(4, 4, kRed));
    game.app.draw = [&] { game.renderer().DrawPicture(red, {100, 50, 110, 60}); };
    std::vector<unsigned> codes;
    game.app.input = [&](unsigned, unsigned code, int x, int y) {
        EXPECT_EQ(CPOINT(x, y), CPOINT(100, 50));
        codes.push_back(code);
        return 0;
    };
    // The factor is 1920 / 1280 = 1.5, so 151 and 76 become 100.7 and 50.7, cut to 100 and 50. The
    // picture covers 150 to 165 by 75 to 90 with the far edges left out, hence red at (164, 89)
    // and black at (165, 90).
    game.tap(151, 76);

    EXPECT_THAT(codes, testing::ElementsAre(MessageTouchBegan, MessageTouchEnded, MessageClick));
    EXPECT_THAT((std::array{game.pixel(150, 75), game.pixel(164, 89)}), testing::Each(kRed));
    EXPECT_THAT((std::array{game.pixel(149, 75), game.pixel(150, 74), game.pixel(165, 90)}), testing::Each(kBlack));
}

TEST(Screen, GesturesBecomeMessages)
{
    using enum plat::GestureState;
    using Message = std::tuple<unsigned, unsigned, int, int>;
    test::EngineFixture game;
    game.start();
    std::vector<Message> messages;
    game.app.input = [&](auto... message) { return messages.emplace_back(message...), 0; };

    plat::Layer& layer = *game.engine().GetEngineLayer();
    const float xs[] = {1.9f, 7}, ys[] = {2, 7};
    // The two long presses give one message, at the first point with 1.9 cut to 1. A drag reports
    // its first point while it changes and its second when it ends.
    layer.long_press(0, xs, ys, began);
    layer.long_press(2, xs, ys, began);
    layer.touch(plat::TouchPhase::moved, 3, 4);
    layer.double_click(5, 6);
    layer.slide(ended, 7, 8, 500);
    layer.drag(changed, 1, 2, 3, 4);
    layer.drag(ended, 1, 2, 3, 4);
    layer.touch(plat::TouchPhase::cancelled, 8, 9);
    layer.drag(ended, 1, 2, 3, 4); // the end of a touch that the phone has taken away

    EXPECT_EQ(messages,
              (std::vector<Message>{
                  {1, 5, 1, 2}, {0, 4, 3, 4}, {0, 7, 5, 6}, {3, 8, 7, 8}, {2, 9, 1, 2}, {3, 9, 3, 4}, {0, 10, 8, 9}}));
}
