/*
 * Checks the loading screen by single pixels: every picture it may load is replaced by one of a
 * plain colour, so a pixel tells which picture was drawn there. The pictures have to be stored
 * before play() starts the game, and the tests then call the drawing directly with a progress in
 * percent.
 */
#include "tests/ui/ui_fixture.h"

namespace {

// Red is in the lowest byte and alpha in the highest.
constexpr uint32_t kRed = 0xFF0000FF, kGreen = 0xFF00FF00, kBlue = 0xFFFF0000, kYellow = 0xFF00FFFF;
constexpr int kBarLine = 576;

struct LoadingScreen : test::Player {
    LoadingScreen()
    {
        storage.write("/image/loading/waiting.jpg", test::plainPng(4, 4, kBlue));
        storage.write("/image/loading/dusk.png", test::plainPng(4, 4, kGreen));
        storage.write("/image/loading/progressbarlights.tga", test::plainPng(4, 4, kRed));
        storage.write("/image/loading/progressbarlighthover.tga", test::plainPng(4, 4, kYellow));
    }

    /// The first and the last column in which something is written below the bar.
    std::pair<int, int> tipExtent() const
    {
        // Neither background has any red, so a red part above 0 means writing. The search starts
        // at column 100 to leave out the glow at the left edge. If nothing is written, the result
        // is the screen's width and -1.
        const plat::Image screen = picture();
        const auto redAt = [&](int x, int y) { return screen.pixels()[(y * screen.width() + x) * 3]; };
        std::pair extent{screen.width(), -1};
        for (int x = 100; x < screen.width(); ++x)
            for (int y = kBarLine + 10; y < screen.height(); ++y)
                if (redAt(x, y) > 0)
                    extent = {std::min(extent.first, x), x};
        return extent;
    }
};

TEST_F(LoadingScreen, TheBarAndItsGlowFollowTheProgress)
{
    play();
    game().DrawLoginBar(50);
    const uint32_t background = pixel(0, 0);
    EXPECT_EQ(pixel(0, kBarLine), kRed);
    EXPECT_EQ(pixel(0, kBarLine - 6), background);
    EXPECT_EQ(pixel(411, kBarLine), kRed);
    // The glow covers columns 412 to 548, whose middle is 480, half of the 960 columns.
    EXPECT_EQ(pixel(412, kBarLine - 55), kYellow);
    EXPECT_EQ(pixel(548, kBarLine + 4), kYellow);
    EXPECT_EQ(pixel(549, kBarLine), background);

    game().DrawLoginBar(0);
    const auto [left, right] = tipExtent();
    EXPECT_GT(right - left, 200);
    EXPECT_NEAR((left + right) / 2, 480, 4);
}

TEST_F(LoadingScreen, APictureStaysForOneLoadAndNeverComesTwiceInARow)
{
    play();
    // No colour equals 0, so the first load may show either picture. A free choice between two
    // would pass all 12 loads only once in 2048 runs.
    uint32_t last = 0;
    for (int load = 0; load < 12; ++load) {
        game().DrawLoginBar(10);
        const uint32_t shown = pixel(0, 0);
        EXPECT_THAT(shown, testing::AllOf(testing::AnyOf(kBlue, kGreen), testing::Ne(last)));
        game().DrawLoginBar(90);
        EXPECT_EQ(pixel(0, 0), shown);
        game().EndDrawServantIntro();
        last = shown;
    }
}

TEST_F(LoadingScreen, WithoutItsTablesItIsOnlyTheBar)
{
    storage.remove("/config");
    play();
    game().DrawLoginBar(100);
    // At 50 the glow began 68 columns before the progress; at 100 that would be column 892, so red
    // at 900 means there is no glow.
    EXPECT_EQ(pixel(900, kBarLine), kRed);
}

} // namespace
