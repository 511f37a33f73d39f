/*
 * Maps names to windows, and each window to its own entry, so that removing one leaves others of
 * the same name alone. Automatic children aren't listed but are found through their parents.
 */
#include "gui/system/names.h"

#include "gui/system/system.h"

namespace gui {
namespace {

constexpr char kAutoPrefix[] = "__auto_";

} // namespace

Window* WindowNames::find(const String& name) const
{
    // Equal keys keep their order of insertion, so the last is the newest.
    if (const auto [first, end] = m_windows.equal_range(name); first != end)
        return std::prev(end)->second;

    // "Menu__auto_title" splits into "Menu" and "__auto_title"; nested ones recurse.
    const size_t suffix = name.rfind(kAutoPrefix);
    const Window* parent = suffix == String::npos ? nullptr : find(name.substr(0, suffix));
    return parent && parent->isChild(name.substr(suffix)) ? parent->getChild(name.substr(suffix)) : nullptr;
}

void WindowNames::add(Window& window)
{
    if (window.getName().find(kAutoPrefix) != 0)
        m_entries.emplace(&window, m_windows.emplace(window.getName(), &window));
}

void WindowNames::remove(const Window& window)
{
    if (const auto entry = m_entries.extract(&window))
        m_windows.erase(entry.mapped());
}

void WindowNames::rename(Window& window)
{
    // Works after the name has changed, since the entry is found by window.
    remove(window);
    add(window);
}

Window* findWindow(const String& name)
{
    return system().names().find(name);
}

} // namespace gui
