#include "gui/resources/fonts.h"

#include "gui/resources/xml_document.h"
#include "gui/system/errors.h"
#include "gui/text/free_type_font.h"

namespace gui {
namespace {

constexpr float DEFAULT_POINT_SIZE = 12;

/// The manager has no public way to add a font that it didn't make.
struct OpenedFontManager : CEGUI::FontManager {
    using FontManager::doExistingObjectAction;
};

void logCreation(const XmlElement& font)
{
    const String group = font.attribute("resourceGroup");
    CEGUI::Logger& log = CEGUI::Logger::getSingleton();
    log.logEvent("---- CEGUI font name: " + font.attribute("name"));
    log.logEvent("----       Font type: FreeType");
    log.logEvent("----     Source file: " + font.attribute("filename") +
                 " in resource group: " + (group.empty() ? "(Default)" : group));
    log.logEvent("---- Real point size: " + font.attributes.getValueAsString("size", "12"));
}

template <class Action>
void forEachFont(Action action)
{
    for (auto fonts = CEGUI::FontManager::getSingleton().getIterator(); !fonts.isAtEnd(); ++fonts)
        if (auto* font = dynamic_cast<FreeTypeFont*>(fonts.getCurrentValue()))
            guarded([&] { action(*font); });
}

} // namespace

CEGUI::Font* createFreeTypeFont(const String& file, const String& group)
{
    const XmlElement description = readXmlFile(file, group.empty() ? CEGUI::Font::getDefaultResourceGroup() : group);
    if (description.attribute("type") != "FreeType")
        return nullptr;
    auto& manager = CEGUI::FontManager::getSingleton();
    const String name = description.attribute("name");
    if (manager.isDefined(name))
        return &manager.get(name);

    logCreation(description);
    const CEGUI::XMLAttributes& attributes = description.attributes;
    auto font = std::make_unique<FreeTypeFont>(
        name, description.attribute("filename"), attributes.getValueAsFloat("size", DEFAULT_POINT_SIZE),
        attributes.getValueAsBool("antiAlias", true), DisplayScaling().changedBy(attributes));
    guarded([&] { font->SetNumberFont(description.attribute("numberFont")); }); // its own digits will do
    return &(manager.*&OpenedFontManager::doExistingObjectAction)(name, font.release(), CEGUI::XREA_RETURN);
}

void freeAllFont()
{
    forEachFont([](FreeTypeFont& font) { font.free(); });
}

void updateAllFont()
{
    forEachFont([](FreeTypeFont& font) { font.updateFont(); });
    CEGUI::System::getSingleton().invalidateAllCachedRendering();
}

} // namespace gui
