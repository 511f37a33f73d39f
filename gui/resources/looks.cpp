/*
 * Checks the looks of a document and passes the good ones to the library's Falagard handler. Each
 * look goes through define by itself: it is turned down if windows use it, then stripped of faulty
 * elements, tested for circular inheritance, searched for fonts, and at last fed to a handler of
 * its own. The order matters, because the later steps rely on a look that has been cleaned, and
 * once it is fed the library has it.
 */
#include "gui/resources/looks.h"

#include "gui/resources/element_rules.h"
#include "gui/system/error_place.h"
#include "gui/system/system.h"
#include "gui/system/window_types.h"
#include "gui/text/look_text_style.h"

#include <CEGUI/falagard/XMLHandler.h>

#include <algorithm>

namespace gui {
namespace {

// A star refers to a group of elements in kLookGroups, so `*Colours` allows any of four elements,
// while a plain `Colours` is the element of that name. A word after `=` limits an attribute's
// value: `Flag`, for one, is a list in the same table. OperatorDim belongs to Dimensions itself,
// so calculations can be nested.
constexpr ElementRule kLookElements[] = {
    {"WidgetLook", "name! inherits",
     "EventLinkDefinition PropertyDefinition PropertyLinkDefinition Property NamedArea Child ImagerySection "
     "StateImagery AnimationDefinition"},

    {"Property", "name! value", ""},
    {"PropertyDefinition", "name! type initialValue layoutOnWrite=Flag redrawOnWrite=Flag help fireEvent", ""},
    {"PropertyLinkDefinition",
     "name! type widget targetProperty initialValue layoutOnWrite=Flag redrawOnWrite=Flag help fireEvent",
     "PropertyLinkTarget"},
    {"PropertyLinkTarget", "widget property", ""},
    {"EventLinkDefinition", "name! widget event", "EventLinkTarget"},
    {"EventLinkTarget", "widget event", ""},

    {"Child", "type! nameSuffix renderer look autoWindow=Flag",
     "EventAction Area VertAlignment HorzAlignment Property"},
    {"EventAction", "event! action!=Action", ""},
    {"VertAlignment", "type!=Format", ""},
    {"HorzAlignment", "type!=Format", ""},

    {"StateImagery", "name! clipped=Flag", "Layer"},
    {"Layer", "priority=Number", "Section"},
    {"Section", "section! look controlProperty controlValue controlWidget", "*Colours"},

    {"ImagerySection", "name!", "FrameComponent ImageryComponent TextComponent *Colours"},
    {"FrameComponent", "", "Area Image ImageProperty *Colours *Formats"},
    {"ImageryComponent", "", "Area Image ImageProperty *Colours *Formats"},
    {"TextComponent", "", "Area Text TextProperty FontProperty *Colours *Formats"},
    {"Image", "name! component=Part", ""},
    {"ImageProperty", "name! component=Part", ""},
    {"Text", "string font", ""},
    {"TextProperty", "name!", ""},
    {"FontProperty", "name!", ""},
    {"Colour", "colour!", ""},
    {"Colours", "topLeft! topRight! bottomLeft! bottomRight!", ""},
    {"ColourProperty", "name!", ""},
    {"ColourRectProperty", "name!", ""},
    {"VertFormat", "type=Format component=Part", ""},
    {"HorzFormat", "type=Format component=Part", ""},
    {"VertFormatProperty", "name! component=Part", ""},
    {"HorzFormatProperty", "name! component=Part", ""},

    {"NamedArea", "name!", "Area"},
    {"Area", "", "Dim AreaProperty NamedAreaSource"},
    {"AreaProperty", "name!", ""},
    {"NamedAreaSource", "name! look", ""},
    {"Dim", "type!=Edge", "*Dimensions", 1, 1},
    {"UnifiedDim", "type!=Edge scale=Number offset=Number", ""},
    {"AbsoluteDim", "value=Number", ""},
    {"ImageDim", "name! dimension!=Edge", ""},
    {"ImagePropertyDim", "name! dimension!=Edge", ""},
    {"WidgetDim", "widget dimension!=Edge", ""},
    {"FontDim", "type!=Metric widget font string padding=Number", ""},
    {"PropertyDim", "name! widget type=Size", ""},
    {"OperatorDim", "op!=Operator", "*Dimensions", 2, 2},

    {"AnimationDefinition", "name! duration!=Number replayMode autoStart=Flag", "Affector Subscription"},
    {"Affector", "property! interpolator! applicationMethod", "KeyFrame"},
    {"KeyFrame", "position!=Number value progression sourceProperty", ""},
    {"Subscription", "event! action!", ""},
};

// The first three groups are lists of elements, used with a star. The rest are lists of values,
// used after `=`. Format serves both axes, for child windows as well as for images and text.
constexpr WordGroup kLookGroups[] = {
    {"Dimensions", "UnifiedDim AbsoluteDim ImageDim ImagePropertyDim WidgetDim FontDim PropertyDim OperatorDim"},
    {"Colours", "Colour Colours ColourProperty ColourRectProperty"},
    {"Formats", "VertFormat VertFormatProperty HorzFormat HorzFormatProperty"},

    {"Edge", "LeftEdge TopEdge RightEdge BottomEdge XPosition YPosition Width Height XOffset YOffset"},
    {"Size", "Width Height"},
    {"Metric", "LineSpacing Baseline HorzExtent"},
    {"Operator", "Noop Add Subtract Multiply Divide"},
    {"Part", "Background TopLeftCorner TopRightCorner BottomLeftCorner BottomRightCorner LeftEdge RightEdge TopEdge "
             "BottomEdge"},
    {"Format", "LeftAligned CentreAligned RightAligned TopAligned BottomAligned Stretched Tiled Justified "
               "WordWrapLeftAligned WordWrapRightAligned WordWrapCentreAligned WordWrapJustified"},
    {"Action", "Redraw Layout"},
    {"Flag", "true false True False 1 0"},
};

void noteFonts(const XmlElement& element)
{
    // Only a font named outright in a Text element counts; one that comes from a property isn't
    // known before there is a window.
    if (element.name == "Text" && !element.attribute("font").empty())
        system().fontsOfLooks.insert(element.attribute("font"));
    std::ranges::for_each(element.children, noteFonts);
}

/// Whoever asked such a look for anything would never get an answer.
bool inheritsFromItself(const XmlElement& look)
{
    const auto& looks = CEGUI::WidgetLookManager::getSingleton();
    const String name = look.attribute("name");
    String next = look.attribute("inherits");
    // Follows the looks that are already defined, until it meets `name` or a look that doesn't
    // exist, such as the empty one at the end of a chain. If A inherits from B before B exists, A
    // passes. When B then comes and inherits from A, the walk goes from A to B and finds the ring,
    // so the later look is refused. As each look is tested before it is defined, those defined
    // here form no ring in which the walk could get caught.
    while (next != name && looks.isWidgetLookAvailable(next))
        next = looks.getWidgetLook(next).getInheritedWidgetLookName();
    return next == name;
}

/// The library would free what the windows of that look stand on.
bool isInUse(const String& look)
{
    // A look that is new can't have windows yet, which spares most definitions the walk over all
    // windows.
    if (!CEGUI::WidgetLookManager::getSingleton().isWidgetLookAvailable(look))
        return false;
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        if ((*windows)->getLookNFeel() == look)
            return true;
    return false;
}

void define(XmlElement& look)
{
    const String name = look.attribute("name");
    const ErrorPlace place("look", name);
    // Asked before anything is changed or recorded, so a refused look leaves no trace but the
    // message.
    if (isInUse(name))
        return logError("The look is in use, and stays as it is.");
    // Comes before removeFaults, which therefore judges the look as this step leaves it.
    takeTextStyleSources(look);
    // False gives up the whole look. Otherwise it goes on without the elements that were removed.
    if (!removeFaults(look, {kLookElements, kLookGroups}))
        return;
    // Has to come before the feeding, after which the ring would already be in the library.
    if (inheritsFromItself(look))
        return logError("The look inherits from itself.");
    // Runs on the cleaned look, so that fonts in removed elements aren't noted.
    noteFonts(look);

    // One handler for each look: after a failure it would go on in the middle of the last one.
    CEGUI::Falagard_xmlHandler handler(CEGUI::WidgetLookManager::getSingletonPtr());
    survive([&] { look.feed(handler); });
}

} // namespace

// Changes the elements it is given, so the caller shouldn't count on them afterwards. Looks are
// defined in the document's order, and a refused one doesn't stop those after it.
void defineLooks(std::vector<XmlElement>& looks)
{
    for (XmlElement& look : looks) {
        // An element without a name is text between the looks, and is passed over without a
        // message.
        if (look.name == "WidgetLook")
            define(look);
        else if (!look.name.empty())
            logError("<" + look.name + "> is no look.");
    }
    // Runs after the loop, when each look has been defined or turned down, and so meets them all
    // together.
    dropEndlessTypes();
}

} // namespace gui
