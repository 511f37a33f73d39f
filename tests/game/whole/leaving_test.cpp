/*
 * Makes scripts leave the world while native code is calling them, and checks that the client can
 * be played again afterwards. The Lua table leaving does the exit while it is armed and keeps the
 * place in leaving.from, which the C++ side reads to learn whether it happened. Four stages run in
 * turn, and each repeats its preparation and play until a pass goes through without an exit.
 */
#include "app/frame/game_state.h"
#include "app/script/calls.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/fixture/bindings.h"
#include "tests/game/whole/rough_play.h"

namespace {

using test::evaluate;

/// Everything of the scripts that native code calls leaves the world, by each type of exit.
class Leaving : public test::RoughPlay, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        beInWorld();
        RunScriptString("called = " + test::dofile("whole/called_scripts.lua") + test::dofile("whole/leaving.lua"));
        const std::string names = test::readFile(test::buildFolder() / "tests/game/whole/script_calls.txt");
        // The names stand in long brackets, so line breaks and quotes in them need no escaping.
        ASSERT_EQ(evaluate("leaving.begin(" + std::to_string(GetParam()) + ", [[" + names + "]])"), "");
    }

    static bool hasLeft() { return evaluate("leaving.from") != "nil"; }

    /// Plays the stage until nothing in it leaves any more.
    void leaveFromAllOf(const std::string& stage, const std::function<void()>& prepare,
                        const std::function<void()>& play)
    {
        // The count runs on through the stages, and the pass without an exit, which ends a stage,
        // adds nothing to it.
        for (;; ++count) {
            prepare();
            // Armed only after the preparation and disarmed before the checks, so that the exits
            // come from the play itself.
            RunScriptString("leaving.from, leaving.armed = nil, true");
            play();
            RunScriptString("leaving.armed = false");
            if (!hasLeft())
                return;
            note(stage + ", left from " + evaluate("leaving.from"));
            SCOPED_TRACE(evaluate("leaving.from"));
            if (stage != "leaving") // what is shown in the middle of that goes with the world
                expectToBeOut();
            if (stage == "entering" || stage == "fighting") // later the dialogs lie over it
                expectBoxToWork();
            expectHeroToWalk();
        }
    }

    void expectToBeOut()
    {
        step(2);
        EXPECT_EQ(evaluate("leaving.foundWorld, leaving.isOver()"), "true, true");
        EXPECT_THAT(tips(), testing::Contains("left from " + evaluate("leaving.from")));
    }

    void expectBoxToWork()
    {
        tapOn(evaluate("leaving.box:GetWindow():getName()") + "/OK");
        EXPECT_EQ(evaluate("leaving.answered"), evaluate("leaving.from"));
    }

    void enter()
    {
        logIn();
        waitUntil([] { return hasLeft() || app::isInGame(); });
        // Being in the game isn't the end yet: what is called in the next 3000 ms gets its turn
        // too.
        playUntil(hasLeft, 3000);
    }

    void riseAndFight()
    {
        kestal::gsp::attr::SRefreshRoleData level;
        level.datas = {{kestal::gsp::attr::AttrType::LEVEL, 25}};
        receive(level);
        // The exit can come at each step from here on, and then there is no world to fight in,
        // hence the repeated question.
        if (hasLeft())
            return;
        server.forEachPlayer(sample::startFight);
        playUntil([] { return hasLeft() || isInBattle(); });
        if (!hasLeft())
            GetBattleManager()->BeginAutoOperate();
        playUntil([] { return hasLeft() || !isInBattle(); }, 60'000);
    }

    void receiveNextWildMessages()
    {
        // The list is a member, so the next pass goes on where this one stopped. The message that
        // caused an exit is still popped before the condition is asked again, so it isn't sent
        // twice.
        for (; !m_messages.empty() && !hasLeft(); m_messages.pop_back()) {
            const Message& message = m_messages.back();
            if (message.type == kestal::gsp::SReturnLogin::PROTOCOL_TYPE)
                continue;
            server.send(message.type, message.payload);
            exchange();
        }
    }

    std::vector<Message> m_messages = wildMessages();
    int count = 0;
};

TEST_P(Leaving, FromAnythingThatIsCalledEndsAtAWorkingLogin)
{
    const auto beReady = [this] {
        beInWorld();
        EXPECT_EQ(evaluate("leaving.subscribe()"), "");
    };
    leaveFromAllOf(
        "leaving", [this] { beInWorld(); }, [this] { logOut(); });
    leaveFromAllOf(
        "entering", [this] { logOut(); }, [this] { enter(); });
    leaveFromAllOf("fighting", beReady, [this] { riseAndFight(); });

    RunScriptString("leaving.isShared = true"); // there are too many
    const auto openAll = [&] {
        beReady();
        openEveryDialog();
        server.setMute(true);
    };
    leaveFromAllOf("receiving", openAll, [this] { receiveNextWildMessages(); });
    // If nothing ever left, the loops would end at once and the checks in them would not run.
    EXPECT_GT(count, 50);
}

// Range leaves out its end, so the types from 0 to eExitToLoginMax - 1 are played.
INSTANTIATE_TEST_SUITE_P(ByEachType, Leaving, testing::Range<int>(0, eExitToLoginMax));

} // namespace
