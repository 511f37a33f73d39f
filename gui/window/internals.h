#pragma once

#include "gui/library.h"

/// The protected members of the library's window that our additions need. For use inside gui/ only.
namespace gui::internals {

/// Never made: naming a member through it is what grants the access.
struct Opened : Window {
    using Window::d_active;
    using Window::d_customTip;
    using Window::d_destructionStarted;
    using Window::d_drawList;
    using Window::d_falagardType;
    using Window::d_needsRedraw;
    using Window::d_oldCapture;
    using Window::d_visible;
    using Window::onCaptureLost;
    using Window::onCharacter;
    using Window::onDestructionStarted;
    using Window::onKeyDown;
    using Window::onMouseButtonDown;
    using Window::onMouseButtonUp;
    using Window::onMouseClicked;
    using Window::onMouseDoubleClicked;
    using Window::onMouseLeaves;
    using Window::onZChange_impl;
    using Window::onZChanged;
    using Window::validateWindowRenderer;
};

/// The children from the lowest to the topmost.
inline auto& drawList(Window& window)
{
    return window.*&Opened::d_drawList;
}

/// Whether `window` is `container` or lies in it.
inline bool isWithin(const Window& window, const Window* container)
{
    return container && (&window == container || window.isAncestor(container));
}

inline void fire(Window& window, const String& event, const String& eventNamespace = Window::EventNamespace)
{
    WindowEventArgs args(&window);
    window.fireEvent(event, args, eventNamespace);
}

} // namespace gui::internals
