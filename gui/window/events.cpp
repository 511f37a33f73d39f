#include "gui/window/events.h"

namespace gui {

const String& currentEventName(const String& name)
{
    static const std::pair<const char*, const String&> renamed[] = {
        {"WindowUpdate", Window::EventUpdated},
        {"MouseEnter", Window::EventMouseEntersSurface},
        {"MouseLeave", Window::EventMouseLeavesSurface},
        {"CaptureGained", Window::EventInputCaptureGained},
        {"CaptureLost", Window::EventInputCaptureLost},
        {"AddedChild", Window::EventChildAdded},
        {"RemovedChild", Window::EventChildRemoved},
        {"ZChanged", Window::EventZOrderChanged},
        {"CheckStateChanged", CEGUI::ToggleButton::EventSelectStateChanged},
        {"ItemSelectionChanged", CEGUI::Listbox::EventSelectionChanged},
        {"ListItemsChanged", CEGUI::Listbox::EventListContentsChanged},
        {"ScrollPosChanged", CEGUI::Scrollbar::EventScrollPositionChanged},
        {"TextCaratMoved", CEGUI::Editbox::EventCaretMoved},
    };
    for (const auto& [old, current] : renamed)
        if (name == old)
            return current;
    return name;
}

} // namespace gui
