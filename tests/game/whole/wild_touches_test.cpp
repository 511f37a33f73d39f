/*
 * Plays 500 random turns with each of four seeds: nearly always a touch, now and then a map
 * change, a battle, a logout or all dialogs. Entering the world before each turn makes up for
 * whatever the last one did.
 */
#include "samples/server/game/scene/scene.h"
#include "tests/game/whole/random_touches.h"

namespace {

class WildTouches : public test::RandomTouches, public testing::WithParamInterface<int> {};

TEST_P(WildTouches, LeaveAHeroWhoCanLogInAndWalk)
{
    seed(GetParam());
    for (int turn = 0; turn < 500; ++turn) {
        beInWorld();
        switch (below(150)) {
        case 0: changeMap(below(2) ? sample::kVillage : sample::kHills); break;
        case 1: beginBattle(); break;
        case 2: logOut(); break;
        case 3: openEveryDialog(); break;
        default: touchSomething();
        }
        pass(250);
    }
    note("the end");
    expectHeroToWalk();
}

INSTANTIATE_TEST_SUITE_P(Seeds, WildTouches, testing::Range(1, 5));

} // namespace
