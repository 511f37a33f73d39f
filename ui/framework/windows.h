#pragma once

#include "gui/library.h"

#include "base/life.h"

#include <string_view>

namespace ui {

/// A pointer to a window that anybody may destroy.
class WindowRef {
public:
    WindowRef(gui::Window* window = nullptr);

    /// Null from the moment the window's destruction begins.
    gui::Window* get() const;

private:
    gui::Window* m_window;
    base::LifeToken m_life;
};

/// Does nothing for null, or for a window that is on its way out already.
void destroyWindow(gui::Window* window);

/// A window of the first of these types that the skin has, else a plain one. Without a name it gets a unique one.
gui::Window& createWindow(std::initializer_list<const char*> types, const gui::String& name = {});
/// A window of that class that lies on no sheet, for code that cannot do without one. The caller destroys it.
gui::Window& createStandIn(const gui::String& className);

/// Its top left corner, wherever it hangs.
void moveTo(gui::Window& window, gui::Vector2f onScreen);

/// Sets the text unless the window has it already: the library would lay it out and draw it anew.
void setText(gui::Window& window, const gui::String& markup);
/// Shows the text as it is, whatever tags it holds. For all that players wrote.
void setPlainText(gui::Window& window, std::wstring_view text);

} // namespace ui
