/*
 * Checks that the Lua libraries hold out under strain: runaway recursion on a small stack,
 * finalizers that raise errors, and memory that runs out. The first runs a script file on a thread
 * of its own, the second uses the engine on the test's thread, and the third a bare Lua state
 * whose allocator can be made to refuse.
 */
#include "app/script/script_engine.h"
#include "script/reserve.h"
#include "tests/support/captured_log.h"

#include <gmock/gmock.h>
#include <lua.hpp>
#include <pthread.h>

namespace {

/// What the script file returns, or its error, on a thread with a stack as small as any that may run the game.
std::string runOnSmallStack(const char* file)
{
    constexpr size_t kSmallStack = 512 * 1024;
    struct Run {
        const char* file;
        std::string result;
    } run{file, {}};
    const auto body = [](void* argument) -> void* {
        auto& [file, result] = *static_cast<Run*>(argument);
        const std::unique_ptr<ScriptEngine> engine = ScriptEngine::engine();
        lua_State* state = engine->getLuaState();
        // Puts a native call between two Lua calls, so a recursion through it uses up the thread's
        // stack as well as Lua's.
        lua_register(state, "callNatively", [](lua_State* state) {
            lua_call(state, 0, 1);
            return 1;
        });
        // Success or not, the text wanted is on top of the stack: the script's result or the error
        // message.
        luaL_dofile(state, file);
        const char* text = lua_tostring(state, -1);
        // Copied while the engine lives, since the text belongs to its state.
        result = text ? text : "";
        return nullptr;
    };
    pthread_t thread;
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setstacksize(&attributes, kSmallStack);
    EXPECT_EQ(pthread_create(&thread, &attributes, body, &run), 0);
    // `run` is on this function's stack and is filled by the thread, so it may be read only after
    // the join.
    pthread_join(thread, nullptr);
    pthread_attr_destroy(&attributes);
    return run.result;
}

TEST(LuasLibraries, EndEveryRecursionInTimeOnASmallStack)
{
    testing::internal::CaptureStdout(); // `print` is one of them
    const std::string ways = runOnSmallStack(RECURSION_SCRIPT);
    testing::internal::GetCapturedStdout();
    // The blank after some names keeps them apart from longer ones, as "buffer.put " from
    // "buffer.putf".
    for (const char* way : {"_G.load ", "_G.print ", "coroutine.resume", "coroutine.wrap", "buffer.put ", "buffer.putf",
                            "finalizer", "loader", "native", "require", "string.format", "string.gsub", "table.sort"})
        EXPECT_THAT(ways, testing::HasSubstr(way));
}

TEST(LuasLibraries, SurviveFinalizersThatFail)
{
    const test::CapturedLog log;
    const std::unique_ptr<ScriptEngine> engine = ScriptEngine::engine();
    EXPECT_EQ(engine->executeString(R"(
        local kept = {}
        for i = 1, 10000 do
            kept[i % 10] = { tostring(i) }
            if i % 500 == 0 then getmetatable(newproxy(true)).__gc = function() error("no way") end end
        end
        return #kept)"),
              9);
    EXPECT_THAT(log.text(), testing::HasSubstr("no way"));
}

/// LuaJIT's allocator, but for what no longer fits.
struct Memory {
    static void* allocate(void* memory, void* block, size_t size, size_t wanted)
    {
        auto& [allocateReally, data, left] = *static_cast<Memory*>(memory);
        // Only growth can be refused; shrinking and freeing get through even with nothing left.
        if (wanted > size + left)
            return nullptr;
        // Growth makes the difference wrap around, and the sum wraps back: with 100 left, going
        // from 10 to 30 leaves 80.
        left += size - wanted;
        return allocateReally(data, block, size, wanted);
    }

    lua_Alloc allocateReally = nullptr;
    void* data = nullptr;
    size_t left = 10 << 20;
};

TEST(Scripts, GetTheirReserveWhereNothingWouldCatchARefusal)
{
    const test::CapturedLog log;
    lua_State* state = luaL_newstate();
    Memory memory;
    memory.allocateReally = lua_getallocf(state, &memory.data);
    lua_setallocf(state, Memory::allocate, &memory);
    {
        script::Reserve reserve(state);
        for (const size_t size : {100'000, 200'000}) {
            // With nothing left, the string fits only if the reserve gives way; no protected call
            // is there to catch a refusal.
            const size_t left = std::exchange(memory.left, 0);
            lua_pushlstring(state, std::string(size, 'x').data(), size);
            EXPECT_EQ(lua_objlen(state, -1), size);
            // Added and not assigned, so that memory freed in the meantime still counts.
            memory.left += left;
            reserve.renew();
        }
    }
    // The reserve is gone by now, and the state closes with the allocator it was created with.
    lua_setallocf(state, memory.allocateReally, memory.data);
    lua_close(state);
    EXPECT_THAT(log.text(), testing::HasSubstr("reserve"));
}

} // namespace
