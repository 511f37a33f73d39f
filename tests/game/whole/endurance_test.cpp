#include "app/script/script_engine.h"
#include "game/battle/battle.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/whole/rough_play.h"
#include "tests/support/memory.h"

#include <GLES2/gl2.h>
#include <lua.hpp>

namespace {

struct Holdings {
    int windows = 0, textures = 0, scriptReferences = 0;
    size_t bytes = 0;
};

Holdings holdings()
{
    Holdings held;
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        ++held.windows;
    for (GLuint name = 1; name < 20'000; ++name)
        held.textures += glIsTexture(name);

    lua_State* state = GetScriptEngine()->getLuaState();
    for (int round = 0; round < 3; ++round) // an object lets go of its owner only when it is collected
        lua_gc(state, LUA_GCCOLLECT, 0);
    for (lua_pushnil(state); lua_next(state, LUA_REGISTRYINDEX); lua_pop(state, 1))
        held.scriptReferences += lua_type(state, -2) == LUA_TNUMBER && lua_type(state, -1) != LUA_TNUMBER;

    held.bytes = test::allocatedBytes();
    return held;
}

class Endurance : public test::RoughPlay {
protected:
    /// Waits for its pictures: those that a busy machine leaves for a later round would count as growth.
    void playOneRound()
    {
        beInWorld();
        changeMap(sample::kHills);
        finishReads();
        beginBattle();
        ASSERT_TRUE(isInBattle());
        playFor(1000);
        finishReads();
        logOut();
        forgetRole();
    }

    /// When the pictures that nobody draws any more have been let go.
    Holdings settledHoldings()
    {
        finishReads();
        const int usual = std::exchange(frameTime, 1000);
        step(650);
        frameTime = usual;
        return holdings();
    }
};

TEST_F(Endurance, TwentyRoundsHoldNoMoreThanTwo)
{
    frameTime = 250;
    playOneRound();
    playOneRound();
    const Holdings early = settledHoldings();
    for (int round = 2; round < 20; ++round)
        playOneRound();
    const Holdings late = settledHoldings();
    EXPECT_EQ(late.windows, early.windows);
    EXPECT_EQ(late.textures, early.textures);
    EXPECT_EQ(late.scriptReferences, early.scriptReferences);
    constexpr size_t kSlack = 512 << 10; // of the driver, the logs and the test's own server
    EXPECT_LT(late.bytes, early.bytes + kSlack);
}

TEST_F(Endurance, WhatScriptsCopyEachFrameIsCollectedInTime)
{
    beInWorld();
    const size_t before = test::allocatedBytes();
    size_t most = before;
    for (int frame = 0; frame < 3000; ++frame) {
        RunScriptString("for i = 1, 20 do GetMainRoleDataManager():GetMainCharacterData() end");
        most = std::max(most, test::allocatedBytes());
    }
    EXPECT_LT(most, before + (32 << 20));
}

} // namespace
