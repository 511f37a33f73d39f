#include "ui/framework/child.h"

#include "gui/system/errors.h"
#include "gui/system/names.h"
#include "gui/text/strings.h"
#include "gui/window/property_access.h"

namespace ui {

ChildBase::ChildBase(WindowOwner& owner, Kind kind, std::string name, std::string event, WindowOwner::Reaction reaction)
    : m_kind(kind), m_name(std::move(name)), m_event(std::move(event)), m_reaction(std::move(reaction))
{
    owner.m_children.push_back(this);
}

ChildBase::~ChildBase()
{
    destroyWindow(m_standIn.get());
}

void ChildBase::bind(WindowOwner& owner, const gui::String& layout, const gui::String& prefix)
{
    const gui::String name = prefix + gui::fromUtf8(m_name);
    gui::Window* found = gui::findWindow(name);
    if (!found || !m_kind.fits(*found)) {
        gui::logError("The layout '" + layout + "' lacks the window '" + name + "'" +
                      (found ? " as a " + m_kind.className : "") + ".");
        // A window of another class must be dropped, since Child<T> casts to T without a check.
        found = nullptr;
    }
    m_window = found;
    if (found)
        gui::standInForMissingProperties(*found);
    if (found && m_reaction)
        owner.subscribe(*found, m_event, m_reaction);
}

gui::Window& ChildBase::window() const
{
    if (gui::Window* window = m_window.get())
        return *window;
    // Made at the first need and then reused; it is made anew if it has been destroyed itself.
    if (!m_standIn.get())
        m_standIn = &createStandIn(m_kind.className);
    return *m_standIn.get();
}

std::string numberedName(std::string_view pattern, int number)
{
    // Without a "#", find() gives npos, which min() turns into the end: with 3, "day#/take"
    // becomes "day3/take" and "day" becomes "day3".
    return std::string(pattern).replace(std::min(pattern.find('#'), pattern.size()), 1, std::to_string(number));
}

} // namespace ui
