#include "gui/resources/xml_parser.h"

#include "gui/resources/fonts.h"
#include "gui/resources/looks.h"
#include "gui/resources/xml_document.h"
#include "gui/system/error_place.h"
#include "gui/system/system.h"

#include <CEGUI/Font_xmlHandler.h>
#include <CEGUI/falagard/XMLHandler.h>

namespace gui {
namespace {

void elementUIScaleStart(const CEGUI::XMLAttributes& attributes)
{
    const int percent = attributes.getValueAsInteger(attributes.exists("Scale") ? "Scale" : "scale");
    if (percent < 1 || percent > 100)
        return;
    system().renderer().imageScale = static_cast<float>(percent) / 100;
    logError("SetUIScale:" + std::to_string(percent));
}

/// Carries out an entry of a scheme; false when it is left to the library. A faulty one spoils only itself.
bool takeSchemeEntry(const XmlElement& entry)
{
    const String file = entry.attribute("filename");
    const String group = entry.attribute("resourceGroup");
    bool isOurs = true;
    survive([&] {
        if (entry.name == "UIScale")
            elementUIScaleStart(entry.attributes);
        else if (entry.name == "Imageset")
            system().imagesets().create(file, group);
        else if (entry.name == "ImagesetFromImage")
            system().imagesets().createFromImageFile(entry.attributes.getValueAsString("name", file), file, group);
        else if (entry.name == "Font")
            createFontOrStandIn(entry);
        else
            isOurs = false;
    });
    return isOurs;
}

/// The library's handler must make a font. Of two with one name its manager keeps the first, which is ours.
void leaveEmptyTwin(XmlElement& font)
{
    font.attributes.add("type", "Pixmap");
    font.attributes.add("resourceGroup", "*");
    font.children.clear();
}

void process(XmlElement root, CEGUI::XMLHandler& handler, const String& file = {})
{
    // Mark-up from other players comes through here too, so it is the handler that says what a document is.
    if (dynamic_cast<CEGUI::ImageManager*>(&handler)) {
        system().imagesets().define(root);
        return;
    }
    if (dynamic_cast<CEGUI::Scheme_xmlHandler*>(&handler)) {
        std::erase_if(root.children, takeSchemeEntry);
    } else if (dynamic_cast<CEGUI::Font_xmlHandler*>(&handler)) {
        createFont(root);
        leaveEmptyTwin(root);
    } else if (dynamic_cast<CEGUI::Falagard_xmlHandler*>(&handler)) {
        const ErrorPlace place("file", file);
        std::vector<XmlElement> looks = std::exchange(root.children, {});
        root.feed(handler); // for its version
        return defineLooks(looks);
    }
    root.feed(handler);
}

} // namespace

XMLIOParser::XMLIOParser()
{
    d_identifierString = "CEGUI::XMLIOParser - XMLIO  based parser module for CEGUI";
}

void XMLIOParser::parseXML(CEGUI::XMLHandler& handler, const CEGUI::RawDataContainer& data, const String&)
{
    process(readXmlData({data.getDataPtr(), data.getSize()}), handler);
}

void XMLIOParser::parseXMLFile(CEGUI::XMLHandler& handler, const String& file, const String&, const String& group)
{
    process(readXmlFile(file, group), handler, file);
}

void XMLIOParser::parseXMLString(CEGUI::XMLHandler& handler, const String& text, const String&)
{
    if (std::optional<XmlElement> root = readXmlText(text))
        process(std::move(*root), handler);
}

} // namespace gui
