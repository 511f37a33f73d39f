#include "app/frame/game_state.h"
#include "app/script/calls.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/whole/rough_play.h"

namespace {

using test::evaluate;

/// Everything of the scripts that native code calls leaves the world, by each type of exit.
class Leaving : public test::RoughPlay, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        beInWorld();
        RunScriptString(test::readFile(LEAVING_SCRIPT));
        RunScriptString("leaving.type = " + std::to_string(GetParam()));
        CallScriptFunction("leaving.wrapFunctions", names);
    }

    static bool hasLeft() { return evaluate("leaving.from") != "nil"; }

    /// Plays the stage until nothing in it leaves any more.
    void leaveFromAllOf(const std::string& stage, const std::function<void()>& prepare,
                        const std::function<void()>& play)
    {
        for (;; ++count) {
            prepare();
            RunScriptString("leaving.from, leaving.armed = nil, true");
            play();
            RunScriptString("leaving.armed = false");
            if (!hasLeft())
                return;
            note(stage + ", left from " + evaluate("leaving.from"));
            SCOPED_TRACE(evaluate("leaving.from"));
            if (stage != "leaving") // what is shown in the middle of that goes with the world
                expectToBeOut();
            expectHeroToWalk();
        }
    }

    void expectToBeOut()
    {
        step(2);
        EXPECT_EQ(evaluate("leaving.foundWorld, leaving.isOver()"), "true, true");
        EXPECT_THAT(tips(), testing::Contains("left from " + evaluate("leaving.from")));
        tapOn(evaluate("leaving.box:GetWindow():getName()") + "/OK");
        EXPECT_EQ(evaluate("leaving.answered"), evaluate("leaving.from"));
    }

    const std::string names = test::readFile(test::buildFolder() / "tests/game/whole/script_calls.txt");
    int count = 0;
};

TEST_P(Leaving, FromAnythingThatIsCalledEndsAtAWorkingLogin)
{
    leaveFromAllOf(
        "leaving", [this] { beInWorld(); }, [this] { logOut(); });
    leaveFromAllOf(
        "entering", [this] { logOut(); },
        [this] {
            logIn();
            waitUntil([] { return hasLeft() || app::isInGame(); });
            playUntil(hasLeft, 3000);
        });
    leaveFromAllOf(
        "fighting",
        [this] {
            beInWorld();
            CallScriptFunction("leaving.subscribe", names);
        },
        [this] {
            server.forEachPlayer(sample::startFight);
            playUntil(hasLeft, 30'000);
        });
    EXPECT_GT(count, 30);
}

INSTANTIATE_TEST_SUITE_P(ByEachType, Leaving, testing::Range<int>(0, eExitToLoginMax));

} // namespace
