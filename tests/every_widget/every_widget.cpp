/*
 * Collects the names of window types that CEGUI can create, and registers bare looks for menu and
 * item list types. Both functions work on CEGUI's global managers, which must exist first. The
 * list is read afresh at each call, so looks added beforehand can appear in it.
 */
#include "tests/every_widget/every_widget.h"

#include "gui/library.h"
#include "gui/system/window_types.h"
#include "gui/text/strings.h"

namespace test {

std::vector<std::string> everyWindowType()
{
    std::vector<std::string> names;
    // Takes the iterator by value and advances its own copy; keys that canCreateWindow refuses are
    // left out.
    const auto add = [&](auto types) {
        for (; !types.isAtEnd(); ++types)
            if (gui::canCreateWindow(types.getCurrentKey()))
                names.push_back(gui::toUtf8(types.getCurrentKey()));
    };
    add(CEGUI::WindowFactoryManager::getSingleton().getFalagardMappingIterator());
    add(CEGUI::WindowFactoryManager::getSingleton().getIterator());
    return names;
}

void addMenuLooks()
{
    struct Look {
        std::string type;
        std::vector<std::string> areas, states, children;
    };
    const Look looks[] = {
        {"Menubar", {"ItemRenderArea"}, {"Enabled", "Disabled"}, {}},
        {"PopupMenu", {"ItemRenderArea"}, {"Enabled", "Disabled"}, {}},
        {"MenuItem",
         {"ContentSize", "HasPopupContentSize"},
         {"EnabledNormal", "EnabledHover", "EnabledPushed", "EnabledPopupOpen", "DisabledNormal", "DisabledHover",
          "DisabledPushed", "DisabledPopupOpen", "PopupClosedIcon", "PopupOpenIcon"},
         {}},
        {"ItemEntry", {"ContentSize"}, {"Enabled", "Disabled", "SelectedEnabled", "SelectedDisabled"}, {}},
        {"ItemListbox",
         {"ItemRenderArea", "ItemRenderAreaHScroll", "ItemRenderAreaVScroll", "ItemRenderAreaHVScroll"},
         {"Enabled", "Disabled"},
         {"HorizontalScrollbar' nameSuffix='__auto_hscrollbar__",
          "VerticalScrollbar' nameSuffix='__auto_vscrollbar__"}},
    };
    // Starts at the top left corner, as wide as the window and 40 pixels high. Named areas and
    // child windows share it.
    const std::string area = "<Area><Dim type='LeftEdge'><AbsoluteDim value='0'/></Dim>"
                             "<Dim type='TopEdge'><AbsoluteDim value='0'/></Dim>"
                             "<Dim type='Width'><UnifiedDim scale='1' type='Width'/></Dim>"
                             "<Dim type='Height'><AbsoluteDim value='40'/></Dim></Area>";
    std::string text;
    for (const Look& look : looks) {
        const std::string name = "Menus/" + look.type;
        text += "<WidgetLook name='" + name + "'>";
        for (const std::string& named : look.areas)
            text += "<NamedArea name='" + named + "'>" + area + "</NamedArea>";
        // A child's text ends the type attribute itself and opens the next:
        // type='TaharezLook/HorizontalScrollbar' nameSuffix='__auto_hscrollbar__'. The quotes
        // missing from the table are supplied here.
        for (const std::string& child : look.children)
            text += "<Child type='TaharezLook/" + child + "'>" + area + "</Child>";
        // An empty imagery defines the state without drawing anything.
        for (const std::string& state : look.states)
            text += "<StateImagery name='" + state + "'/>";
        text += "</WidgetLook>";
        // For Menubar this maps Menus/Menubar to CEGUI/Menubar, with the look of the same name and
        // the renderer Falagard/Menubar.
        CEGUI::WindowFactoryManager::getSingleton().addFalagardWindowMapping(name, "CEGUI/" + look.type, name,
                                                                             "Falagard/" + look.type);
    }
    CEGUI::WidgetLookManager::getSingleton().parseLookNFeelSpecificationFromString("<Falagard version='7'>" + text +
                                                                                   "</Falagard>");
}

} // namespace test
