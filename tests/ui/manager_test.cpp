/*
 * Checks the frame loop of the interface: which managers get a turn in which phase and order, when
 * drawing stops, and how lost windows are replaced. Recording managers are put into the global
 * table and note each call, so that one step or one change of the game's state can be compared
 * with an exact list. Other tests compare whole pictures or count the windows rebuilt in a frame.
 * All of them act through step(), since the changes take effect with a frame.
 */
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "platform/app.h"
#include "tests/ui/ui_fixture.h"

namespace {

using namespace testing;
using app::Manager;

struct UiManager : test::Player {
    /// Fills a slot with a manager that only notes its turns.
    void trace(Manager manager, const std::string& name)
    {
        const auto noting = [=, this](const char* phase) {
            // The functions in a slot take different arguments, hence the auto pack. Name and
            // phase are held by value, as the functions outlive the call of trace().
            return [=, this](auto...) { notes.push_back(name + "." + phase); };
        };
        app::managers()[manager] = {.exists = [] { return true; },
                                    .active = [] { return false; },
                                    .destroy = noting("destroy"),
                                    .guiTick = noting("tick"),
                                    .drawOverGui = noting("draw"),
                                    .worldOpened = noting("opened"),
                                    .worldLeft = noting("left")};
        traced.push_back(manager);
    }

    std::vector<std::string> during(const std::function<void()>& work)
    {
        notes.clear();
        work();
        return notes;
    }

    ~UiManager() override
    {
        // The table is global and its functions point to this fixture, so the slots are emptied
        // before notes is destroyed and before the base class closes down.
        for (const Manager manager : traced)
            app::managers()[manager] = {};
    }

    std::vector<std::string> notes;
    std::vector<Manager> traced;
};

TEST_F(UiManager, GivesTheOtherManagersTheirTurns)
{
    playOnEmptyScreen();
    trace(Manager::sceneMovie, "movie");
    trace(Manager::chat, "chat");
    trace(Manager::roseEffects, "roses");
    trace(Manager::bag, "bag");
    app::hooks().drawLoadingBar.replace([this](float bar) { notes.push_back(std::to_string(static_cast<int>(bar))); });

    EXPECT_THAT(during([&] { step(); }), ElementsAre("roses.draw"));
    app::setGameState(eGameStateRunning);
    // The order of the ticks is the loop's own: movie was traced before chat but comes after it.
    EXPECT_THAT(during([&] { step(); }), ElementsAre("chat.tick", "movie.tick", "roses.draw"));
    // The bar moves in steps of 2 while the world opens; the bag has its turn between 47 and 49,
    // and the last call jumps to 100.
    EXPECT_THAT(during([] { manager().OnGameStart(); }),
                ElementsAre("33", "35", "37", "39", "41", "43", "45", "47", "bag.opened", "49", "51", "100"));
    EXPECT_THAT(during([] { manager().OnExitGameToLogin(0); }),
                ElementsAre("movie.left", "chat.destroy", "roses.destroy"));
}

TEST_F(UiManager, DrawsNothingWhileAMapLoadsAndAllAfterALostContext)
{
    playOnEmptyScreen();
    step();
    const plat::Image empty = picture();
    openExample();
    step();
    const plat::Image withDialog = picture();
    const auto looksLike = [&](const plat::Image& expected) {
        step();
        return std::ranges::equal(picture().pixels(), expected.pixels());
    };
    // Without this difference between the two pictures the comparisons below would prove nothing.
    EXPECT_FALSE(looksLike(empty));

    loseContext();
    EXPECT_TRUE(looksLike(withDialog));
    ui::hooks().isLoadingMap.replace([] { return true; });
    EXPECT_TRUE(looksLike(empty));
}

TEST_F(UiManager, ReplacesALostSheet)
{
    playOnEmptyScreen();
    gui::Window& own = ui::createWindow({"DefaultWindow"});
    gui::system().setGUISheet(&own);
    // Both pointers are taken before the first round, so the second is the root window as it was
    // before the foreign sheet was lost.
    for (gui::Window* lost : {&own, manager().GetRootWindow()}) {
        ui::destroyWindow(lost);
        step();
        ASSERT_NE(manager().GetRootWindow(), nullptr);
        EXPECT_EQ(gui::system().getGUISheet(), manager().GetRootWindow());
    }
}

TEST_F(UiManager, AnIdleLoginScreenRebuildsNoWindow)
{
    play();
    openExample();
    window("Example/code").hide(); // it has the keyboard, and a caret blinks
    window("Example/name").hide();
    advance(500);
    std::vector<std::string> rebuilt;
    // Only windows that exist now are watched, so the example has to be open already.
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        openExample().subscribe(
            *windows.getCurrentValue(), gui::Window::EventRenderingStarted,
            [&rebuilt, name = gui::toUtf8(windows.getCurrentValue()->getName())] { rebuilt.push_back(name); });
    // One more frame lets rebuilding that is still due take place; counting starts after it.
    step();
    rebuilt.clear();
    step(5);
    EXPECT_THAT(rebuilt, testing::IsEmpty());
    // The counter-check: a changed text rebuilds its own window and no other, which also proves
    // that the subscriptions work.
    window("Example/text").setText("News");
    step();
    EXPECT_THAT(rebuilt, testing::ElementsAre("Example/text"));
}

TEST_F(UiManager, TheFrameRateShowsOnRequestAlsoAfterAReset)
{
    playOnEmptyScreen();
    const auto rates = [this] {
        step();
        int shown = 0;
        // The root is fetched on every call because a reset may replace it. Only its direct
        // children count, if they are visible and their text begins with FPS:.
        const gui::Window& root = *manager().GetRootWindow();
        for (size_t i = 0; i < root.getChildCount(); ++i)
            shown += root.getChildAtIdx(i)->isVisible() && root.getChildAtIdx(i)->getText().find("FPS:") == 0;
        return shown;
    };
    EXPECT_EQ(rates(), 0);
    plat::app().show_stats(true);
    EXPECT_EQ(rates(), 1);
    manager().OnExitGameToSelectRole();
    // Exactly one: the display has neither vanished with the reset nor been added twice.
    EXPECT_EQ(rates(), 1);
}

} // namespace
