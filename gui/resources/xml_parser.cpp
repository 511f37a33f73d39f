#include "gui/resources/xml_parser.h"

#include "gui/resources/fonts.h"
#include "gui/resources/xml_document.h"
#include "gui/system/system.h"
#include "gui/system/window_types.h"
#include "gui/text/look_text_style.h"

#include <CEGUI/Font_xmlHandler.h>
#include <CEGUI/GUILayout_xmlHandler.h>
#include <CEGUI/falagard/XMLHandler.h>

#include <algorithm>
#include <set>

namespace gui {
namespace {

constexpr int kDeepestImport = 8;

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
    guarded([&] {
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

XmlElement readLayout(const String& file, const String& group)
{
    return readXmlFile(file, group.empty() ? CEGUI::WindowManager::getDefaultResourceGroup() : group);
}

void replaceUnknownType(XmlElement& window)
{
    if (canCreateWindow(window.attribute("type")))
        return;
    logError("The window '" + window.attribute("name") + "' is of the unknown type '" + window.attribute("type") +
             "'.");
    window.attributes.add("type", CEGUI::DefaultWindow::WidgetTypeName);
    std::erase_if(window.children, [](const XmlElement& child) { return child.name == "AutoWindow"; });
}

/// The library would notice too, but only after making the second window, which it then forgets.
void refuseTwins(const XmlElement& parent)
{
    std::set<String, CEGUI::StringFastLessCompare> names;
    for (const XmlElement& child : parent.children)
        if (const String name = child.attribute("name");
            child.name == "Window" && !name.empty() && !names.insert(name).second)
            throw CEGUI::InvalidRequestException("Two windows in one parent are named '" + name + "'.");
}

/// Gives the windows their prefix, and puts imported layouts in place with theirs.
void prepareLayout(XmlElement& element, const String& prefix, int imports = 0)
{
    if (element.name == "LayoutImport") {
        if (imports == kDeepestImport)
            throw CEGUI::InvalidRequestException("The layout '" + element.attribute("filename") + "' imports itself.");
        XmlElement imported = readLayout(element.attribute("filename"), element.attribute("resourceGroup"));
        prepareLayout(imported, prefix + element.attribute("prefix"), imports + 1);
        const auto root = std::ranges::find(imported.children, "Window", &XmlElement::name);
        element = root == imported.children.end() ? XmlElement() : std::move(*root);
        return;
    }
    if (element.name == "Window") {
        if (const String name = element.attribute("name"); !name.empty())
            element.attributes.add("name", prefix + name);
        replaceUnknownType(element);
    }
    for (XmlElement& child : element.children)
        prepareLayout(child, prefix, imports);
    refuseTwins(element);
}

void noteFontsOfLooks(const XmlElement& element)
{
    if (element.name == "Text" && !element.attribute("font").empty())
        system().fontsOfLooks.insert(element.attribute("font"));
    std::ranges::for_each(element.children, noteFontsOfLooks);
}

/// The library would free what the windows of that look stand on.
void keepUsedLooks(XmlElement& root)
{
    std::set<String, CEGUI::StringFastLessCompare> used;
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        used.insert((*windows)->getLookNFeel());
    std::erase_if(root.children, [&](const XmlElement& look) {
        const bool isUsed = look.name == "WidgetLook" && used.contains(look.attribute("name"));
        if (isUsed)
            logError("The look '" + look.attribute("name") + "' is in use, and stays as it is.");
        return isUsed;
    });
}

void process(XmlElement root, CEGUI::XMLHandler& handler)
{
    // Mark-up from other players comes through here too, so it is the handler that says what a document is.
    if (dynamic_cast<CEGUI::ImageManager*>(&handler)) {
        system().imagesets().define(root);
        return;
    }
    if (dynamic_cast<CEGUI::Scheme_xmlHandler*>(&handler)) {
        std::erase_if(root.children, takeSchemeEntry);
        dropEndlessTypes(root);
    } else if (dynamic_cast<CEGUI::Font_xmlHandler*>(&handler)) {
        createFont(root);
        leaveEmptyTwin(root);
    } else if (dynamic_cast<CEGUI::GUILayout_xmlHandler*>(&handler)) {
        prepareLayout(root, "");
    } else if (dynamic_cast<CEGUI::Falagard_xmlHandler*>(&handler)) {
        keepUsedLooks(root);
        noteFontsOfLooks(root);
        takeTextStyleSources(root);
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
    process(readXmlFile(file, group), handler);
}

void XMLIOParser::parseXMLString(CEGUI::XMLHandler& handler, const String& text, const String&)
{
    if (std::optional<XmlElement> root = readXmlText(text))
        process(std::move(*root), handler);
}

Window* loadLayout(const String& file, const String& namePrefix)
{
    XmlElement layout = readLayout(file, "");
    prepareLayout(layout, namePrefix);
    CEGUI::GUILayout_xmlHandler handler;
    try {
        layout.feed(handler);
    } catch (const CEGUI::Exception&) {
        handler.cleanupLoadedWindows();
        throw;
    }
    return handler.getLayoutRootWindow();
}

} // namespace gui
