// Lua's own libraries, mended where scripts could end the client through them.

#include "base/log.h"
#include "script/box.h"
#include "script/runtime.h"
#include "script/stack.h"

namespace script {
namespace {

/// The C function at 1 as a new value, which is called as ours are.
int bindAnew(lua_State* state)
{
    int upvalues = 0;
    while (lua_getupvalue(state, 1, upvalues + 1))
        ++upvalues;
    lua_pushcclosure(state, lua_tocfunction(state, 1), upvalues);
    lua_getfenv(state, 1);
    lua_setfenv(state, -2);
    return 1;
}

int warn(lua_State* state)
{
    const char* message = lua_tostring(state, 1);
    base::log(base::LogPriority::Warning, "main", message ? message : "A script's finalizer failed.");
    return 0;
}

constexpr std::string_view kRepairs = R"lua(
    local bindAnew, mayResume, warn = ...
    -- A script may replace the globals.
    local error, getmetatable, newproxy, pcall, rawset, setmetatable, type =
          error, getmetatable, newproxy, pcall, rawset, setmetatable, type

    -- What calls scripts back, further down the stack.
    for library, names in pairs {
        [_G] = { "collectgarbage", "dofile", "load", "loadstring", "print" },
        [package.loaders] = { 1, 2, 3, 4 },
        [string] = { "format", "gsub" },
        [table] = { "sort" },
        [debug.getmetatable(require("string.buffer").new()).__index] = { "put", "putf" },
    } do
        for _, name in ipairs(names) do library[name] = bindAnew(library[name]) end
    end

    -- So does resuming a coroutine, but that is no C function.
    local function limited(resume)
        return function(...)
            if not mayResume() then error("C stack overflow", 2) end
            return resume(...)
        end
    end
    local wrap = coroutine.wrap
    coroutine.resume = limited(coroutine.resume)
    function coroutine.wrap(...)
        if type((...)) ~= "function" then return wrap(...) end
        return limited(wrap(...))
    end

    -- LuaJIT crashes when a finalizer fails just as compiled code ends.
    local guarded = {}
    function guarded.__newindex(class, key, value)
        rawset(class, key, key == "__gc" and value and function(proxy)
            local done, message = pcall(value, proxy)
            if not done then warn(message) end
        end or value)
    end
    function _G.newproxy(...)
        if (...) ~= true then return newproxy(...) end
        local proxy = newproxy(true)
        setmetatable(getmetatable(proxy), guarded)
        return proxy
    end
)lua";

} // namespace

int mayResume(lua_State* state)
{
    // Each puts a place in front of an error that passes through it: many thousands would take minutes.
    constexpr size_t kMostCoroutines = 1000;
    // Where on the stack coroutines were resumed. One that was no higher than a new one has yielded or ended.
    static thread_local std::vector<uintptr_t> resumed;

    const auto here = reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
    while (!resumed.empty() && resumed.back() <= here)
        resumed.pop_back();
    const bool may = !isStackShort() && resumed.size() < kMostCoroutines;
    if (may)
        resumed.push_back(here);
    lua_pushboolean(state, may);
    return 1;
}

void openLibraries(lua_State* state)
{
    luaL_openlibs(state);
    luaL_loadbuffer(state, kRepairs.data(), kRepairs.size(), "=libraries");
    for (const lua_CFunction function : {bindAnew, mayResume, warn})
        lua_pushcfunction(state, function);
    lua_call(state, 3, 0);
}

} // namespace script
