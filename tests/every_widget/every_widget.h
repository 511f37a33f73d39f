#pragma once

#include "gui/library.h"

#include <string>
#include <vector>

namespace test {

/// All window types that can be made, those with a look first.
std::vector<std::string> everyWindowType();

/// The sample game has no looks for menus and lists of windows. These have all that they need, and show nothing.
void addMenuLooks();

/// In pixels of its parent, which may be null.
gui::Window& newWindow(const std::string& type, gui::Window* parent, const gui::Rectf& area);
/// Gives a list its items, a tab control its pages and so on, more than fit in. Menus need the looks above.
void fill(gui::Window& widget);
void empty(gui::Window& widget);

} // namespace test
