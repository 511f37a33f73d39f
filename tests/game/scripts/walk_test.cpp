#include "app/frame/game_state.h"
#include "app/script/script_engine.h"
#include "gui/system/window_types.h"
#include "script/binding_support.h"
#include "tests/game/fixture/in_world.h"

#include <csignal>
#include <unistd.h>

extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();

namespace {

using test::evaluate;

std::string lastCalled;
/// For one function, with all that is tried on it.
constexpr unsigned kLongestSeconds = 120;

/// Runs walk.lua over all that is bound in the world, whichever .pkg file it came from.
class EveryBinding : public test::InWorld {
protected:
    void SetUp() override
    {
        allowError("");
        enterWorld();
        lua_State* state = GetScriptEngine()->getLuaState();
        lua_register(state, "calling", [](lua_State* state) {
            lastCalled = std::string("The last call was of ") + luaL_checkstring(state, 1) + "\n";
            alarm(kLongestSeconds);
            return 0;
        });
        for (const int crash : {SIGSEGV, SIGABRT, SIGALRM})
            std::signal(crash, [](int) { _exit(write(STDERR_FILENO, lastCalled.data(), lastCalled.size()) ? 1 : 2); });
        const std::string code = "standard = {" + standardGlobals() + "} windowTypes = {" + windowTypes() +
                                 "} sanitized = " + (__lsan_disable ? "true" : "false") +
                                 " walk = dofile('" WALK_SCRIPT "')";
        ASSERT_EQ(luaL_dostring(state, code.c_str()), 0) << lua_tostring(state, -1);
    }

    void TearDown() override
    {
        alarm(0);
        InWorld::TearDown();
    }

    static std::string standardGlobals()
    {
        std::string names;
        lua_State* plain = luaL_newstate();
        luaL_openlibs(plain);
        for (lua_pushnil(plain); lua_next(plain, LUA_GLOBALSINDEX); lua_pop(plain, 1))
            names += std::string(lua_tostring(plain, -2)) + " = true, ";
        lua_close(plain);
        return names;
    }

    /// Those with a look first.
    static std::string windowTypes()
    {
        std::string names;
        const auto add = [&](auto types) {
            for (; !types.isAtEnd(); ++types)
                if (gui::canCreateWindow(types.getCurrentKey()))
                    names += "'" + gui::toUtf8(types.getCurrentKey()) + "', ";
        };
        add(CEGUI::WindowFactoryManager::getSingleton().getFalagardMappingIterator());
        add(CEGUI::WindowFactoryManager::getSingleton().getIterator());
        return names;
    }

    /// What `new` gives a script is the script's to delete, and the walk deletes nothing: that is no leak of ours.
    static std::string walk(const std::string& part)
    {
        if (__lsan_disable)
            __lsan_disable();
        std::string result = evaluate("walk." + part);
        if (__lsan_enable)
            __lsan_enable();
        return result;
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

    static int count(const std::string& what) { return std::stoi(evaluate("walk." + what)); }
};

TEST_F(EveryBinding, OfOursSurvivesWrongArguments)
{
    walkOurs([this] {
        if (!app::isInGame())
            enterWorld();
    });
    EXPECT_GT(count("withObject"), 1000);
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

} // namespace
