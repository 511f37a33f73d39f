/*
 * Keeps a table, by look name, of the window properties that decide a text's outline and colours.
 * `takeTextStyleSources` fills it from a look's XML, and `lookTextStyleOf` later reads the current
 * values of those properties from a window. Since only names are stored, a property that changes
 * takes effect at the next call.
 */
#include "gui/text/look_text_style.h"

#include "gui/resources/xml_document.h"
#include "gui/window/property_access.h"

#include <map>

namespace gui {
namespace {

constexpr uint32_t kPlainBorder = 0xFFFFFFFF;
constexpr uint32_t kDefaultBorder = 0xFF1B1305;
constexpr uint32_t kDefaultTop = 0xFFFFF5E2;
constexpr uint32_t kDefaultBottom = 0xFFBE9857;

/// The names of properties; empty where the look names none.
struct Sources {
    String borderEnable;
    String borderColour;
    String defaultColourEnable;
    String defaultBorderEnable;
};

constexpr std::pair<const char*, String Sources::*> kElements[] = {
    {"BorderEnableProperty", &Sources::borderEnable},
    {"BorderColourProperty", &Sources::borderColour},
    {"DefaultColourEnableProperty", &Sources::defaultColourEnable},
    {"DefaultBorderEnableProperty", &Sources::defaultBorderEnable},
};

/// Only the looks that name any.
std::map<String, Sources, CEGUI::StringFastLessCompare> sourcesOfLooks;

// Matching elements are erased at this level before the search goes down into those that remain.
// The table entry is made at the first match, so a look without such elements gets none.
void takeSources(XmlElement& element, const String& look)
{
    std::erase_if(element.children, [&](const XmlElement& child) {
        for (const auto& [name, source] : kElements) {
            if (child.name == name) {
                sourcesOfLooks[look].*source = child.attribute("name");
                return true;
            }
        }
        return false;
    });
    for (XmlElement& child : element.children)
        takeSources(child, look);
}

template <class T>
T valueOf(const Window& window, const String& property, T fallback)
{
    return hasProperty(window, property) ? CEGUI::PropertyHelper<T>::fromString(window.getProperty(property))
                                         : fallback;
}

} // namespace

void takeTextStyleSources(XmlElement& look)
{
    // A look that is loaded again under the same name must not keep the sources of its previous
    // definition.
    sourcesOfLooks.erase(look.attribute("name"));
    takeSources(look, look.attribute("name"));
}

LookTextStyle lookTextStyleOf(const Window& window)
{
    const auto found = sourcesOfLooks.find(window.getLookNFeel());
    if (found == sourcesOfLooks.end())
        return {};
    const Sources& sources = found->second;
    LookTextStyle style;
    // The default border wins when both switches are on. The look's own border is opaque white if
    // the window lacks the colour property.
    if (valueOf(window, sources.defaultBorderEnable, false))
        style.border = kDefaultBorder;
    else if (valueOf(window, sources.borderEnable, false))
        style.border = valueOf(window, sources.borderColour, Colour(kPlainBorder));
    // The corners go top left, top right, bottom left, bottom right, so the colour runs from top
    // to bottom. This doesn't depend on the border.
    if (valueOf(window, sources.defaultColourEnable, false))
        style.colours = ColourRect(kDefaultTop, kDefaultTop, kDefaultBottom, kDefaultBottom);
    return style;
}

} // namespace gui
