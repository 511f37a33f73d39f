#include "app/frame/game_state.h"
#include "app/script/script_engine.h"
#include "script/binding_support.h"
#include "tests/every_widget/every_widget.h"
#include "tests/game/fixture/bindings.h"
#include "tests/game/fixture/in_world.h"
#include "tests/game/fixture/watch.h"

extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();
namespace {

using test::evaluate;

std::string& lastCalled = *new std::string; // a leak is reported when all else is destroyed

/// A script that calls bound functions. One that ends the process or doesn't return is reported by name.
class Walk : public test::InWorld {
protected:
    // So small a display costs no time.
    Walk() : InWorld(96, 64) { allowError(""); }

    void TearDown() override
    {
        test::stopWatching();
        InWorld::TearDown();
    }

    static void load(const std::string& script)
    {
        test::openBindings();
        lua_State* state = GetScriptEngine()->getLuaState();
        lua_register(state, "calling", [](lua_State* state) {
            constexpr int kLongestSeconds = 120; // for one function, with all that is tried on it
            lastCalled = luaL_checkstring(state, 1);
            test::watch("calling " + lastCalled, kLongestSeconds);
            return 0;
        });
        const std::string code = "walk = " + test::dofile("scripts/" + script);
        ASSERT_EQ(luaL_dostring(state, code.c_str()), 0) << lua_tostring(state, -1);
    }

    /// What `new` gives a script is the script's to delete, and the walk deletes nothing: that is no leak of ours.
    static std::string walk(const std::string& call)
    {
        if (__lsan_disable)
            __lsan_disable();
        std::string result = evaluate("walk." + call);
        if (__lsan_enable)
            __lsan_enable();
        return result;
    }

    static int count(const std::string& what) { return std::stoi(evaluate("walk." + what)); }
};

/// All .pkg files.
std::string descriptions()
{
    std::string text;
    for (const char* layer : {"app", "gui", "ui", "game"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(test::sourceFolder() / layer))
            if (entry.path().extension() == ".pkg")
                text += test::readFile(entry.path());
    return text;
}

/// All that is bound in the world, whichever .pkg file it came from.
class EveryBinding : public Walk {
protected:
    void SetUp() override
    {
        enterWorld();
        load("walk.lua");
    }

    void walkOurs(const std::function<void()>& afterEach)
    {
        std::string more = "true";
        for (int number = 1; more == "true"; ++number) {
            more = walk("ours(" + std::to_string(number) + ")");
            if (number % 8 == 0) // the frames are most of the time
                step();
            afterEach();
        }
        ASSERT_EQ(more, "false") << lastCalled;
        EXPECT_GT(count("functions"), 2000);
    }
};

TEST_F(EveryBinding, OfOursSurvivesWrongArguments)
{
    walkOurs([this] {
        if (!app::isInGame())
            enterWorld();
    });
    EXPECT_GT(count("withObject"), 1000);
    EXPECT_EQ(walk("unobtainable([[" + descriptions() + "]])"), "");
}

/// A script may go on when it has left the world, by each type of exit.
class EveryBindingAfterwards : public EveryBinding, public testing::WithParamInterface<int> {};

TEST_P(EveryBindingAfterwards, SurvivesWithoutAWorld)
{
    game().ExitGame(enumExitType(GetParam()));
    playFor(100);
    walkOurs([] {});
}

INSTANTIATE_TEST_SUITE_P(Exits, EveryBindingAfterwards, testing::Range<int>(0, eExitToLoginMax));

TEST_F(EveryBinding, OfWindowsSurvivesWrongArguments)
{
    ASSERT_EQ(walk("windows()"), "") << lastCalled;
    EXPECT_GT(count("withObject"), 600);
}

/// All widgets, with objects in the wrong place.
class EveryWidget : public Walk {
protected:
    void SetUp() override
    {
        playOnEmptyScreen();
        lua_register(GetScriptEngine()->getLuaState(), "drawAndTap", drawAndTap);
        test::addMenuLooks();
        load("places.lua");
    }

    static int drawAndTap(lua_State*)
    {
        gui::System& gui = gui::system();
        gui.injectTimePulse(0.3f);
        gui.renderGUI();
        for (const gui::Vector2f& point : {gui::Vector2f(60, 12), gui::Vector2f(300, 300)}) {
            gui.injectMousePosition(point.d_x, point.d_y);
            gui.injectMouseButtonDown(CEGUI::LeftButton);
            gui.injectMouseButtonUp(CEGUI::LeftButton);
        }
        return 0;
    }
};

constexpr int kParts = 4;

struct EveryWidgetInPart : EveryWidget, testing::WithParamInterface<int> {};

TEST_P(EveryWidgetInPart, SurvivesObjectsInTheWrongPlace)
{
    ASSERT_EQ(walk("widgets(" + std::to_string(GetParam()) + ", " + std::to_string(kParts) + ")"), "") << lastCalled;
    EXPECT_GT(count("answered"), 2000);
}

INSTANTIATE_TEST_SUITE_P(Parts, EveryWidgetInPart, testing::Range(1, kParts + 1));

TEST_F(EveryWidget, StandsOnWhatSurvivesThemToo)
{
    ASSERT_EQ(walk("library()"), "") << lastCalled;
    EXPECT_GT(count("answered"), 500);
}

} // namespace
