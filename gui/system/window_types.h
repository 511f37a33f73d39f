#pragma once

#include "gui/library.h"

#include <memory>
#include <vector>

namespace gui {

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
/// Classes that are of no use without a look are no types by themselves.
bool canCreateWindow(const String& type);

/// Whether such windows can be made, and are of the class with that type name.
bool isTypeOf(const String& type, const String& className);

/// Like the library's own, but of a window that can't be made nothing is left when this throws.
Window& createWindow(const String& type, const String& name = {});

/// Whether a type that stands for `target`, in that look, would lead back to itself: the library would follow it for
/// ever.
bool wouldBeEndless(const String& type, const String& target, const String& look = {});
/// Removes such types, and logs them.
void dropEndlessTypes();

} // namespace gui
