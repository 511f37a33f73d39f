/*
 * Checks how the client starts and stops: the order in which managers are created, the loading
 * picture, a start in the background, without resources or with a broken main script, and an exit
 * asked for by a script. TracedClient puts made-up managers into the slots and during() returns
 * what they noted, so order is compared as one string. Where the steps of a start matter, a test
 * calls initGl(), step() and finishStart() itself instead of start().
 */
#include "app/frame/game_state.h"
#include "app/log/logger.h"
#include "app/settings/game_config.h"
#include "platform/app.h"
#include "tests/app/traced_client.h"

#include <gmock/gmock.h>

namespace {

using namespace testing;
using app::Manager;
using test::evaluate;

// Red is in the lowest byte and alpha in the highest, as pixel() returns them.
constexpr uint32_t kRed = 0xFF0000FF;
constexpr uint32_t kBlue = 0xFFFF0000;

TEST(Start, EndsOnTheLoginScreen)
{
    test::TracedClient client;
    client.trace(Manager::gameUi, "ui").active = false;
    client.trace(Manager::login, "login").active = false;
    client.trace(Manager::messages, "messages");
    client.trace(Manager::icons, "icons");
    // Has to follow trace(), which assigns the whole slot and would wipe an init set earlier.
    app::managers()[Manager::login].init = client.noter("login.init");
    app::hooks().showLogin = client.noter("showLogin");
    app::hooks().finishGuiSetup = client.noter("finishGuiSetup");

    EXPECT_EQ(client.during([&] { client.start(); }),
              "ui.create login.create messages.create login.init icons.create showLogin finishGuiSetup");
    EXPECT_EQ(GetGameStateManager()->getGameState(), eGameStateLogin);
    // The number comes from the main script of TracedClient, so this also shows that the script
    // has run.
    EXPECT_EQ(client.game().GetMaxDisplayPlayerNum(), 12);
    EXPECT_THAT(client.host.calls("flurryEvent(GameApplication"),
                ElementsAre("flurryEvent(GameApplication_runGameApplication, false)",
                            "flurryEvent(GameApplication_show_sdk_login_incpp, true)"));
    EXPECT_TRUE(GetGameConfigManager()->isPlayBackMusic());
}

// The host's answer must be set before start(). With any answer left at its default, the test
// above finds the music played by the client.
TEST(Start, OnePlatformHasTheScriptsHandleTheSound)
{
    test::ClientFixture client;
    client.host.answer("getPlatformID", "ydjd");
    client.start();
    EXPECT_FALSE(GetGameConfigManager()->isPlayBackMusic());
}

TEST(Start, TheLoadingPictureCoversTheScreenInItsOwnShape)
{
    // The top tenth is red. A screen of 2 : 1 cuts exactly that much off; one of 3 : 2 cuts only the sides.
    base::Bytes pixels;
    // One pixel a row, as red, green, blue and alpha bytes: rows 0 to 9 are red and 10 to 99 blue.
    for (int row = 0; row < 100; ++row)
        pixels.insert(pixels.end(), {uint8_t(row < 10 ? 255 : 0), 0, uint8_t(row < 10 ? 0 : 255), 255});
    const base::Bytes picture = plat::Image(1, 100, true, pixels).to_png();

    for (const auto& [width, top] : {std::pair{1280, kBlue}, {960, kRed}}) {
        test::ClientFixture client(width, 640);
        client.storage.write("/image/loading/waiting.jpg", picture);
        app::initGl(width, 640);
        client.step();
        // Row 8 of 640 is little more than one hundredth down the screen. At 960 wide nothing is
        // cut off the top, so it falls in the red tenth; at 1280 that tenth is gone and blue
        // begins above it.
        EXPECT_EQ(client.pixel(0, 8), top) << width;
        // The opposite corner must be covered too, with no empty border on either screen.
        EXPECT_EQ(client.pixel(width - 1, 639), kBlue) << width;
    }
}

TEST(Start, InTheBackgroundItStillEndsOnTheLoginScreen)
{
    test::TracedClient client;
    app::hooks().showLogin = client.noter("showLogin");
    app::initGl(960, 640);
    // Pausing between the two halves of the start leaves the rest of it to run in the background,
    // where it has to finish without showing a frame.
    plat::app().pause();
    EXPECT_EQ(client.during([&] { client.finishStart(); }), "showLogin");
    EXPECT_EQ(client.surface.frames_shown(), 0);
}

TEST(Start, WithoutResourcesTheHostShowsItsMessageAndMayTryAgain)
{
    test::ClientFixture client;
    const auto resources = client.storage.nativePath("/cfg"), elsewhere = client.storage.path() / "cfg";
    std::filesystem::rename(resources, elsewhere);
    EXPECT_FALSE(app::initGl(960, 640));
    // Twenty more frames must neither repeat the message nor start the game.
    client.step(20);
    EXPECT_THAT(client.host.calls("showMessageBox"), SizeIs(1));
    EXPECT_FALSE(client.game().HasStarted());

    std::filesystem::rename(elsewhere, resources);
    // The same client starts once the folder is back, so the failed attempt must not have left
    // anything that blocks a second one.
    client.start();
    EXPECT_TRUE(client.game().HasStarted());
}

TEST(Start, ABrokenMainScriptDoesNotStopIt)
{
    test::ClientFixture client;
    client.replaceMainScript("error('nothing works')");
    client.start();
    EXPECT_TRUE(client.game().HasStarted());
    EXPECT_THAT(client.log(), HasSubstr("[LUA ERROR] dofile_main.lua:1: nothing works"));
}

TEST(Exit, AScriptStopsTheGameOnceItHasReturned)
{
    test::TracedClient client;
    client.trace(Manager::login, "login").active = false;
    client.start();
    // GetServerTime() is called after Exit() within the same script, so the engine must outlive
    // the call and may only go down in the next frame.
    EXPECT_EQ(evaluate("Lorivane.GetEngine():Exit(), GetServerTime() >= 0"), "true, true");

    // The login manager is inactive but was created by the start, and it is still destroyed.
    EXPECT_EQ(client.during([] { EXPECT_FALSE(app::runFrame()); }), "login.destroy");
    EXPECT_EQ(GetScriptEngine(), nullptr);
    EXPECT_EQ(GetZVORLogger(), nullptr);

    // The host may not have noticed yet.
    client.tap(10, 10);
    plat::app().pause();
    plat::app().resume();
    client.loseContext();
    // Further frames keep reporting the end, even after touches, a pause and a lost context have
    // arrived with the engine already gone.
    EXPECT_FALSE(app::runFrame());
}

} // namespace
