/*
 * Translates older event names into the library's current ones by a single lookup in a fixed
 * table. Names are matched exactly, and one that isn't in the table comes back unchanged:
 * "MouseEnter" gives the text of Window::EventMouseEntersSurface.
 */
#include "gui/window/events.h"

#include <map>

namespace gui {

const String& currentEventName(const String& name)
{
    // Built at the first call. The values are references to the library's own strings, not copies.
    // If a key were listed twice, the first entry would win without a warning.
    static const std::map<String, const String&, CEGUI::StringFastLessCompare> renamed = {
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
        {"CaratMoved", CEGUI::MultiLineEditbox::EventCaretMoved},
        {"ReadOnlyChanged", CEGUI::Editbox::EventReadOnlyModeChanged},
        {"EditboxFullEvent", CEGUI::Editbox::EventEditboxFull},
        {"TextSelectChanged", CEGUI::Editbox::EventTextSelectionChanged},
        {"VertScrollModeChanged", CEGUI::Listbox::EventVertScrollbarModeChanged},
        {"HorzScrollModeChanged", CEGUI::Listbox::EventHorzScrollbarModeChanged},
        {"TabSelectionChanged", CEGUI::TabControl::EventSelectionChanged},
        {"ThumbPosChanged", CEGUI::Thumb::EventThumbPositionChanged},
    };
    const auto found = renamed.find(name);
    // An unknown name is returned as the caller's own reference, so the result must not be kept
    // longer than the argument.
    return found == renamed.end() ? name : found->second;
}

} // namespace gui
