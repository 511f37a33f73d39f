#include "gui/window/nesting.h"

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
    int levels = levelsOf(child);
    for (const Window* around = &parent; around; around = around->getParent())
        ++levels;
    return levels > kMostLevels;
}

} // namespace gui
