/*
 * Runs the whole client for tests: it composes the program on construction, starts it on a test
 * surface, steps its frames, and plays the host's part when the context is lost or the application
 * is paused. Files and scripts have to be changed before `start`, and destruction shuts the client
 * down. `evaluate` looks into the running client through its Lua state.
 */
#include "tests/client/client_fixture.h"

#include "app/entry.h"
#include "tests/support/patience.h"

#include <lua.hpp>

#include <thread>

namespace test {
namespace {

constexpr char kMainScript[] = "/video/dofile_main.lua";

} // namespace

ClientFixture::ClientFixture(int width, int height, void (*compose)())
    : EngineFixture(width, height),
      host({.storageFolder = storage.path(), .screenWidth = width, .screenHeight = height, .declinesFirstLogin = true})
{
    compose();
}

ClientFixture::~ClientFixture()
{
    app::shutDown();
}

void ClientFixture::replaceMainScript(std::string_view code) const
{
    storage.write(kMainScript, code);
}

void ClientFixture::extendMainScript(std::string_view code) const
{
    // Builds on the script as it stands, so repeated calls add up. The line break keeps the code
    // out of a comment on the last line.
    replaceMainScript(storage.read(kMainScript) + "\n" + std::string(code));
}

void ClientFixture::start()
{
    if (!app::initGl(surface.width(), surface.height()))
        throw std::runtime_error("the client did not start");
    finishStart();
}

bool ClientFixture::waitUntil(const std::function<bool()>& done)
{
    using namespace std::chrono;
    // The limit is real time, whatever the game's clock says, and `done` is asked before the first
    // step.
    for (const auto end = steady_clock::now() + kPatience; !done(); std::this_thread::sleep_for(1ms)) {
        if (steady_clock::now() > end)
            return false;
        advance(1);
    }
    return true;
}

void ClientFixture::leave(enumExitType type) const
{
    game().ExitGame(type);
    game().OnFrameStart();
}

void ClientFixture::loseContext()
{
    surface.recreate_context();
    app::initGl(surface.width(), surface.height());
}

void ClientFixture::putIntoPocket()
{
    // Paused while the context is still there; `takeOut` goes the other way round and brings it
    // back before resuming.
    plat::app().pause();
    surface.detach_context();
}

void ClientFixture::takeOut(bool contextLost)
{
    contextLost ? loseContext() : surface.attach_context();
    plat::app().resume();
}

std::string ClientFixture::log() const
{
    return readFile(storage.path() / "zvor_ct.log");
}

std::string evaluate(std::string_view expressions)
{
    // The raw text ends in an open `join(`, which the expressions and the last parenthesis
    // complete.
    const std::string code = R"(
        local function join(...)
            local texts = {}
            for i = 1, select("#", ...) do texts[i] = tostring((select(i, ...))) end
            return table.concat(texts, ", ")
        end
        return join()" + std::string(expressions) +
                             ")";
    lua_State* state = GetScriptEngine()->getLuaState();
    // Loading and calling each leave one value on failure, as success does, so a single pop
    // balances the stack.
    const bool failed = luaL_loadstring(state, code.c_str()) != 0 || lua_pcall(state, 0, 1, 0) != 0;
    std::string text = (failed ? "error: " : "") + std::string(lua_tostring(state, -1));
    lua_pop(state, 1);
    return text;
}

} // namespace test
