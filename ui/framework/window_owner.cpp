/*
 * Binds an owner's Child members to their windows, and lets an owner end itself without cutting
 * off a handler that is still running.
 */
#include "ui/framework/window_owner.h"

#include "ui/framework/child.h"

namespace ui {

void WindowOwner::bindWindows(const gui::String& layout, const gui::String& prefix)
{
    for (ChildBase* child : m_children)
        child->bind(*this, layout, prefix);
}

bool WindowOwner::lacksAllControls() const
{
    const auto hasHandler = [](const ChildBase* child) { return child->hasHandler(); };
    return std::ranges::any_of(m_children, hasHandler) &&
           std::ranges::none_of(m_children, [&](auto* child) { return hasHandler(child) && child->wasFound(); });
}

void WindowOwner::retire()
{
    endLife();
    // Once the keeper owns this object, an m_keeper left inside it would form a cycle and nothing
    // would be deleted. Moved into a local, it deletes the object when the last holder lets go; a
    // second call finds null.
    if (const auto keeper = std::move(m_keeper))
        keeper->reset(this);
}

} // namespace ui
