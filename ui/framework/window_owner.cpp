#include "ui/framework/window_owner.h"

#include "ui/framework/child.h"

namespace ui {

void WindowOwner::bindWindows(const gui::String& layout, const gui::String& prefix)
{
    for (ChildBase* child : m_children)
        child->bind(*this, layout, prefix);
}

void WindowOwner::retire()
{
    endLife();
    if (const auto keeper = std::move(m_keeper))
        keeper->reset(this);
}

} // namespace ui
