#include "samples/server/game/scene/scene.h"
#include "tests/game/whole/rough_play.h"

#include <random>

namespace {

class WildTouches : public test::RoughPlay, public testing::WithParamInterface<int> {
protected:
    int below(size_t limit) { return m_random() % limit; }
    Lorivane::FPOINT anywhere() { return {static_cast<float>(below(960)), static_cast<float>(below(640))}; }

    /// Mostly the middle of a window: blind taps would seldom hit a button.
    Lorivane::FPOINT target()
    {
        std::vector<gui::Window*> leaves;
        collectLeaves(*gui::system().getGUISheet(), leaves);
        if (leaves.empty() || below(5) == 0)
            return anywhere();
        gui::Window& chosen = *leaves[below(leaves.size())];
        note(gui::toUtf8(chosen.getName()));
        const gui::Vector2f centre = gui::of(chosen).GetScreenPosOfCenter();
        return {centre.d_x, centre.d_y};
    }

    void touchSomething()
    {
        const Lorivane::FPOINT at = target();
        const int kind = below(20);
        if (kind < 2)
            return drag(at, kind ? target() : anywhere(), 2);
        touch(plat::TouchPhase::began, at.x, at.y);
        if (kind == 2)
            pass(2500);
        touch(plat::TouchPhase::ended, at.x, at.y);
    }

    /// In few frames.
    void pass(int milliseconds)
    {
        const int usual = std::exchange(frameTime, std::min(milliseconds, 500));
        playFor(milliseconds);
        frameTime = usual;
    }

private:
    static void collectLeaves(gui::Window& parent, std::vector<gui::Window*>& leaves)
    {
        for (size_t index = 0; index < parent.getChildCount(); ++index) {
            gui::Window& child = *parent.getChildAtIdx(index);
            if (!child.isVisible())
                continue;
            // A button counts several times.
            leaves.insert(leaves.end(), dynamic_cast<CEGUI::ButtonBase*>(&child) ? 4 : child.getChildCount() == 0,
                          &child);
            collectLeaves(child, leaves);
        }
    }

    std::mt19937 m_random{static_cast<unsigned>(GetParam())};
};

TEST_P(WildTouches, LeaveAHeroWhoCanLogInAndWalk)
{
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
