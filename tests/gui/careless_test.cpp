// What scripts do to the windows in a handler, or as they draw after one, whatever the library is busy with.

#include "gui/renderer/render_effect.h"
#include "gui/script/methods.h"
#include "gui/script/subscriptions.h"
#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "tests/every_widget/every_widget.h"
#include "tests/gui/event_names.h"
#include "tests/gui/gui_fixture.h"

#include <cstdlib>
#include <iostream>
#include <lua.hpp>

namespace {

using namespace gui;

/// As CARELESS=1-20000 in the environment. They are told one by one, so the last one ended the test. A single one, as
/// CARELESS=7-7, tells all that is done in it.
const char* const kGames = std::getenv("CARELESS");

// Lets a Lua function act in the middle of a frame, right after the geometry that carries this
// effect has been drawn.
class ScriptDrawing : public gui::RenderEffect {
public:
    explicit ScriptDrawing(ScriptHandler draw) : m_draw(std::move(draw)) {}

    void performPostRenderFunctions() override { m_draw(CEGUI::EventArgs()); }

private:
    ScriptHandler m_draw;
};

// Plays the numbered games of careless.lua on a small screen. The script acts through a few global
// functions, which find their way back to this object by the pointer in the global `test`, and
// each frame it asks for is followed by a check of the window tree.
class Careless : public test::GuiTest {
protected:
    Careless() : GuiTest(320, 240)
    {
        luaL_openlibs(m_lua);
        startScripts();
        const test::EventNames& heard = test::EventNames::install();
        // A trial run to learn which events there are: the script knows only "Shown" at first, and
        // the names fired meanwhile are gathered. The scripts then start afresh with the whole
        // set.
        playGames(1, 50);
        const std::set<std::string> names = heard.names;
        startScripts();
        give("events", names);
    }

    ~Careless() override
    {
        // The windows may still hold handlers that refer to the Lua state, so they have to go
        // before it is closed.
        stopGui();
        lua_close(m_lua);
    }

    void tellDeeds(bool on)
    {
        lua_pushboolean(m_lua, on);
        lua_setglobal(m_lua, "tells");
    }

    void playGames(int first, int last)
    {
        // Stops at the first game with a failure, so that the number printed last is the one to
        // repeat.
        for (int game = first; game <= last && !HasFailure(); ++game) {
            SCOPED_TRACE(game);
            if (kGames)
                std::cerr << game << '\n';
            lua_getglobal(m_lua, "playCarelessly");
            lua_pushinteger(m_lua, game);
            EXPECT_EQ(lua_pcall(m_lua, 1, 0, 0), 0) << lua_tostring(m_lua, -1);
            lua_settop(m_lua, 0);
            // The next game begins with the same sheet, so each one has to clear away its windows.
            EXPECT_EQ(sheet->getChildCount(), 0u);
            // Complaints in the log are allowed, and are thrown away.
            takeLog();
        }
    }

private:
    // Called twice by the constructor. The globals are set before careless.lua is loaded, so that
    // they are there even for code that runs while it loads.
    void startScripts()
    {
        startGui(m_lua);
        ui().loadScheme("TaharezLook.scheme");
        test::addMenuLooks();
        give("types", test::everyWindowType());
        give("events", std::set<std::string>{"Shown"});

        lua_pushlightuserdata(m_lua, this);
        lua_setglobal(m_lua, "test");
        lua_register(m_lua, "playFrame", [](lua_State* state) {
            testOf(state).playFrame();
            return 0;
        });
        lua_register(m_lua, "touch", [](lua_State* state) {
            testOf(state).tap(lua_tonumber(state, 1), lua_tonumber(state, 2));
            return 0;
        });
        lua_register(m_lua, "fill", [](lua_State* state) {
            test::fill(windowAt(state));
            return 0;
        });
        lua_register(m_lua, "drawAfter", [](lua_State* state) {
            // The geometry buffer takes over the effect and deletes it. The handler is made from
            // the second argument, the function to call.
            windowAt(state).getGeometryBuffer().setRenderEffect(new ScriptDrawing({state, 2}));
            return 0;
        });
        EXPECT_EQ(luaL_dofile(m_lua, (test::sourceFolder() / "tests/gui/careless.lua").c_str()), 0)
            << lua_tostring(m_lua, -1);
    }

    // Leaves the pointer on top of the stack, which doesn't disturb the arguments: they are
    // counted from the bottom.
    static Careless& testOf(lua_State* state)
    {
        lua_getglobal(state, "test");
        return *static_cast<Careless*>(lua_touserdata(state, -1));
    }

    static Window& windowAt(lua_State* state) { return gui::script::requiredObjectAt<Window>(state, 1); }

    void give(const char* name, const auto& texts)
    {
        lua_newtable(m_lua);
        for (int index = 1; const std::string& text : texts) {
            lua_pushstring(m_lua, text.c_str());
            lua_rawseti(m_lua, -2, index++);
        }
        lua_setglobal(m_lua, name);
    }

    void playFrame()
    {
        ui().injectTimePulse(0.1f);
        ui().renderGUI();
        checkOrder(*sheet);
    }

    /// Each window is drawn once, by its parent.
    static void checkOrder(Window& parent)
    {
        const std::vector<Window*> children = of(parent).children();
        // The drawing order may differ from the order of the children, but a child that is
        // missing, drawn twice or already gone from the tree fails here.
        EXPECT_THAT(internals::drawList(parent), testing::UnorderedElementsAreArray(children));
        for (Window* child : children) {
            EXPECT_EQ(child->getParent(), &parent);
            checkOrder(*child);
        }
    }

    lua_State* m_lua = luaL_newstate();
};

TEST_F(Careless, HandlersAndDrawingsAreHarmless)
{
    int first = 1, last = 200;
    if (kGames)
        std::sscanf(kGames, "%d-%d", &first, &last);
    // Without the variable the games 1 to 200 are played quietly; "7-7" makes both ends equal and
    // turns the telling on.
    tellDeeds(first == last);
    playGames(first, last);
}

} // namespace
