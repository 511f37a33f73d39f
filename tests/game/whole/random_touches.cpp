/*
 * Chooses places on the screen, mostly where a visible window is, and touches them. Each choice
 * comes from the seeded generator, so the order and number of draws are part of what a seed means.
 */
#include "tests/game/whole/random_touches.h"

namespace test {
namespace {

void collectLeaves(gui::Window& parent, std::vector<gui::Window*>& leaves)
{
    for (size_t index = 0; index < parent.getChildCount(); ++index) {
        gui::Window& child = *parent.getChildAtIdx(index);
        // A hidden window takes its whole subtree with it.
        if (!child.isVisible())
            continue;
        // A button counts several times.
        leaves.insert(leaves.end(), dynamic_cast<CEGUI::ButtonBase*>(&child) ? 4 : child.getChildCount() == 0, &child);
        collectLeaves(child, leaves);
    }
}

} // namespace

Lorivane::FPOINT RandomTouches::target()
{
    std::vector<gui::Window*> leaves;
    collectLeaves(*gui::system().getGUISheet(), leaves);
    // One of five goes anywhere even if there are windows. The empty list is asked for first, as
    // it leaves nothing to draw from.
    if (leaves.empty() || below(5) == 0)
        return anywhere();
    gui::Window& chosen = *leaves[below(leaves.size())];
    note(gui::toUtf8(chosen.getName()));
    const gui::Vector2f centre = gui::of(chosen).GetScreenPosOfCenter();
    return {centre.d_x, centre.d_y};
}

void RandomTouches::touchSomething()
{
    const Lorivane::FPOINT at = target();
    // Of 20 kinds two drag, one holds for 2500 and the other 17 are plain taps.
    const int kind = below(20);
    if (kind < 2)
        return drag(at, kind ? target() : anywhere(), 2);
    touch(plat::TouchPhase::began, at.x, at.y);
    if (kind == 2)
        pass(2500);
    touch(plat::TouchPhase::ended, at.x, at.y);
}

void RandomTouches::pass(int milliseconds)
{
    // A pass of 2500 takes five frames of 500. The usual frame time is put back for the steps that
    // follow.
    const int usual = std::exchange(frameTime, std::min(milliseconds, 500));
    playFor(milliseconds);
    frameTime = usual;
}

} // namespace test
