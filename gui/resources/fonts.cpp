/*
 * Makes fonts from XML descriptions and hands them to the library's FontManager, which owns them
 * from then on. A scheme's entry goes through createFontOrStandIn, which reads the font file and
 * calls createFont; that picks a FreeType or a picture font by the type. Where this fails, the
 * standard font is registered under the wanted name. The remaining functions work on fonts that
 * are already registered.
 */
#include "gui/resources/fonts.h"

#include "gui/resources/xml_document.h"
#include "gui/system/system.h"
#include "gui/text/free_type_font.h"
#include "gui/window/internals.h"

#include <CEGUI/Font_xmlHandler.h>

namespace gui {
namespace {

constexpr float kDefaultPointSize = 12;
/// As a picture font's resource group: its file name is the name of an imageset.
constexpr char kLoadedImageset[] = "*";

using internals::OpenedFontManager;

/// The manager has no public way for a font that it didn't make.
CEGUI::Font& addToManager(std::unique_ptr<CEGUI::Font> font)
{
    const String name = font->getName();
    // When the name is taken, XREA_RETURN makes the manager delete the new font and return the one
    // it has.
    return (CEGUI::FontManager::getSingleton().*&OpenedFontManager::doExistingObjectAction)(name, font.release(),
                                                                                            CEGUI::XREA_RETURN);
}

void logCreation(const XmlElement& font)
{
    const String group = font.attribute("resourceGroup");
    CEGUI::Logger& log = CEGUI::Logger::getSingleton();
    log.logEvent("---- CEGUI font name: " + font.attribute("name"));
    log.logEvent("----       Font type: FreeType");
    log.logEvent("----     Source file: " + font.attribute("filename") +
                 " in resource group: " + (group.empty() ? "(Default)" : group));
    // The "12" repeats kDefaultPointSize as text, so the two must change together.
    log.logEvent("---- Real point size: " + font.attributes.getValueAsString("size", "12"));
}

std::unique_ptr<CEGUI::Font> createFreeTypeFont(const XmlElement& description)
{
    logCreation(description);
    const CEGUI::XMLAttributes& attributes = description.attributes;
    // Scaling starts from the defaults, disabled and 640 by 480: a description with only
    // nativeHorzRes="800" gets 800 by 480.
    auto font = std::make_unique<FreeTypeFont>(description.attribute("name"), description.attribute("filename"),
                                               attributes.getValueAsFloat("size", kDefaultPointSize),
                                               attributes.getValueAsBool("antiAlias", true),
                                               DisplayScaling().changedBy(attributes));
    survive([&] { font->SetNumberFont(description.attribute("numberFont")); }); // its own digits will do
    return font;
}

/// The library makes it, but on an imageset of ours: by itself it finds only one that is named like the font.
std::unique_ptr<CEGUI::Font> createPictureFont(XmlElement description)
{
    // The description is a copy, so it can be rewritten here: the file name becomes the name of
    // the imageset just made, and the group "*" tells the library to load none itself.
    if (const String group = description.attribute("resourceGroup"); group != kLoadedImageset) {
        const Imageset& glyphs = system().imagesets().create(description.attribute("filename"), group);
        description.attributes.add("filename", glyphs.getName());
        description.attributes.add("resourceGroup", kLoadedImageset);
    }
    CEGUI::Font_xmlHandler handler;
    description.feed(handler);
    // Fetching the object passes on its ownership; the handler deletes only a font that was never
    // fetched.
    return std::unique_ptr<CEGUI::Font>(&handler.getObject());
}

void addStandIn(const String& name)
{
    addToManager(
        std::make_unique<FreeTypeFont>(name, FreeTypeFont::kStandardFile, kDefaultPointSize, true, DisplayScaling()));
}

// Skips fonts of other classes, such as picture fonts. Each call is guarded by itself, so that one
// failing font doesn't keep the rest from their turn.
template <class Action>
void forEachFont(Action action)
{
    for (auto fonts = CEGUI::FontManager::getSingleton().getIterator(); !fonts.isAtEnd(); ++fonts)
        if (auto* font = dynamic_cast<FreeTypeFont*>(fonts.getCurrentValue()))
            survive([&] { action(*font); });
}

} // namespace

CEGUI::Font& createFont(const XmlElement& description)
{
    const auto& manager = CEGUI::FontManager::getSingleton();
    // Looked up before anything is made, so a second description with the same name is ignored,
    // whatever it says.
    if (const String name = description.attribute("name"); manager.isDefined(name))
        return manager.get(name);
    return addToManager(description.attribute("type") == "FreeType" ? createFreeTypeFont(description)
                                                                    : createPictureFont(description));
}

void createFontOrStandIn(const XmlElement& entry)
{
    const String file = entry.attribute("filename");
    const String group = entry.attribute("resourceGroup");
    // A first guess in case the file can't be read: without a "name", "title.font" gives "title",
    // and a file name without a dot is taken whole.
    String name = entry.attributes.getValueAsString("name", file.substr(0, file.rfind('.')));
    survive([&] {
        const XmlElement description =
            readXmlFile(file, group.empty() ? CEGUI::Font::getDefaultResourceGroup() : group);
        name = description.attribute("name");
        createFont(description);
    });
    if (!CEGUI::FontManager::getSingleton().isDefined(name))
        addStandIn(name);
}

void standInForUndeclaredFonts()
{
    // Taking the list out leaves an empty one behind, so a name is dealt with once, and names
    // added meanwhile can't disturb the loop.
    for (const String& name : std::exchange(system().fontsOfLooks, {})) {
        if (CEGUI::FontManager::getSingleton().isDefined(name))
            continue;
        logError("There is no font '" + name + "'.");
        survive([&] { addStandIn(name); });
        CEGUI::System::getSingleton().invalidateAllCachedRendering();
    }
}

void retireFont(const String& name)
{
    auto& fonts = CEGUI::FontManager::getSingleton().*&OpenedFontManager::d_objects;
    // Only the key of the map's node changes, to "retired 1", "retired 2" and so on. The font
    // itself is neither moved nor copied, so pointers to it stay valid. An unknown name does
    // nothing.
    if (auto font = fonts.extract(name)) {
        static int retired = 0;
        font.key() = "retired " + std::to_string(++retired);
        fonts.insert(std::move(font));
    }
}

void freeAllFont()
{
    forEachFont([](FreeTypeFont& font) { font.free(); });
}

void updateAllFont()
{
    forEachFont([](FreeTypeFont& font) { font.updateFont(); });
    // Comes after the loop, so that what is drawn anew uses the renewed fonts.
    CEGUI::System::getSingleton().invalidateAllCachedRendering();
}

} // namespace gui
