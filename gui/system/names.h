#pragma once

#include "gui/library.h"

#include <map>
#include <unordered_map>

namespace gui {

/// Finds windows by their names alone, slashes and all. The library knows a name only among siblings.
class WindowNames {
public:
    /// Of two windows of one name, the newer. An automatic child goes by its parent's name followed by its own.
    Window* find(const String& name) const;

    void add(Window& window);
    void remove(const Window& window);
    void rename(Window& window);

private:
    using Table = std::multimap<String, Window*, CEGUI::StringFastLessCompare>;

    Table m_windows;
    std::unordered_map<const Window*, Table::iterator> m_entries;
};

/// Null when there is no window of that name.
Window* findWindow(const String& name);

/// Null also when the window is of another class.
template <class T>
T* findWindow(const String& name)
{
    return dynamic_cast<T*>(findWindow(name));
}

} // namespace gui
