/*
 * Measures how deep a tree of windows would become and names the first rule that forbids putting
 * one window into another, so the order of the checks decides which reason is given.
 */
#include "gui/window/nesting.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/parts.h"
#include "gui/window/window_extras.h"

#include <algorithm>

namespace gui {
namespace {

int levelsOf(const Window& window)
{
    int within = 0;
    for (size_t index = 0; index < window.getChildCount(); ++index)
        within = std::max(within, levelsOf(*window.getChildAtIdx(index)));
    return within + 1;
}

} // namespace

bool wouldLieTooDeep(const Window& parent, const Window& child)
{
    // Counts the child's tree, then the windows from `parent` up to the root: a child with one
    // level of children has 2, and below a parent with two ancestors the sum is 5.
    int levels = levelsOf(child);
    for (const Window* around = &parent; around; around = around->getParent())
        ++levels;
    return levels > kMostLevels;
}

const char* reasonAgainst(const Window& parent, const Window& child)
{
    if (isPart(child))
        return "it is a part of its parent";
    if (internals::isWithin(parent, &child)) // a ring of windows would never be drawn to its end
        return "a window cannot be put into itself";
    if (&child == system().getGUISheet())
        return "the GUI sheet cannot be put into a window";
    if (wouldLieTooDeep(parent, child))
        return "too many windows would lie within each other";
    return isDying(child) ? "it is being destroyed" : nullptr;
}

} // namespace gui
