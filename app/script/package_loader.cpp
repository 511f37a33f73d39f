#include "app/script/package_loader.h"

#include "app/log/logger.h"
#include "app/script/script_engine.h"
#include "base/utf8.h"
#include "pfs/file.h"

#include <lua.hpp>

#include <algorithm>

namespace app {
namespace {

/// Answers the module's compiled chunk, or why there is none.
int loader_PFS(lua_State* state)
{
    auto& engine = *static_cast<ScriptEngine*>(lua_touserdata(state, lua_upvalueindex(1)));
    std::string fileName = luaL_checkstring(state, 1);
    std::ranges::replace(fileName, '.', '/');
    fileName += ".lua";

    const std::string code = readScript(engine, fileName);
    if (code.empty()) {
        const std::string explanation = "can not get file data of " + fileName;
        logError(explanation);
        lua_pushfstring(state, "\n\t%s", explanation.c_str());
    } else if (luaL_loadbuffer(state, code.data(), code.size(), fileName.c_str()) != 0) {
        const std::string message = lua_tostring(state, -1);
        logError("[LUA ERROR] " + message);
        // The message begins with a bracket, which the dialog would take for mark-up.
        engine.showError("\\" + message);
    }
    return 1;
}

} // namespace

void addPackageLoader(ScriptEngine& engine)
{
    // Behind package.preload, and before the loaders that search the device's own files.
    constexpr int kPosition = 2;
    lua_State* state = engine.getLuaState();
    lua_getglobal(state, "package");
    lua_getfield(state, -1, "loaders");
    for (int index = static_cast<int>(lua_objlen(state, -1)); index >= kPosition; --index) {
        lua_rawgeti(state, -1, index);
        lua_rawseti(state, -2, index + 1);
    }
    lua_pushlightuserdata(state, &engine);
    lua_pushcclosure(state, loader_PFS, 1);
    lua_rawseti(state, -2, kPosition);
    lua_pop(state, 2);
}

std::string readScript(const ScriptEngine& engine, const std::string& fileName)
{
    // The package file system looks names up in lower case.
    for (const std::string& folder : engine.searchPaths()) {
        if (const auto file = PFS::readFile(base::toWide(folder + fileName)))
            return std::string(base::textOf(file->bytes()));
    }
    return {};
}

} // namespace app
