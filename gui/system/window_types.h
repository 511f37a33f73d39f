#pragma once

#include "gui/library.h"

#include <memory>
#include <vector>

namespace gui {

struct XmlElement;

/// The factories of all window types and window renderers. It outlives the library's system, which only borrows them.
class WindowTypes {
public:
    /// Before the first window is made: a window is destroyed by the factory that has its type at that time.
    void registerAll();

private:
    template <class... Windows>
    void addWindows();
    template <class... LibraryWindows>
    void extendWindows();
    template <class Renderer>
    void addRenderer(const String& name);

    std::vector<std::unique_ptr<CEGUI::WindowFactory>> m_windows;
    std::vector<std::unique_ptr<CEGUI::WindowRendererFactory>> m_renderers;
};

/// Whether the type exists and, if a scheme maps it, so do the class, the renderer and the look that it stands for.
bool canCreateWindow(const String& type);

/// Whether a type that is made to stand for `target` would lead back to itself: the library would follow it for ever.
bool wouldStandForItself(const String& type, const String& target);
/// Removes such types from a scheme, and logs them.
void dropEndlessTypes(XmlElement& scheme);

} // namespace gui
