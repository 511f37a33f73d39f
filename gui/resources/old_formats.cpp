/*
 * Rewrites documents of the library's older form in place, so that the rest of the code sees only
 * the present one. convertOldForm gives the root its version and then converts the tree below it
 * from the leaves up. Plain renames go through the tables, while image names, window paths and
 * operators change their structure. Attribute names must already have gone through
 * currentAttributeName, since everything here looks them up with a small first letter.
 */
#include "gui/resources/old_formats.h"

#include "base/wide_string.h"

#include <algorithm>
#include <span>

namespace gui {
namespace {

using Pairs = std::span<const std::pair<const char*, const char*>>;

// Used twice: the names tell which roots need a version at all, and the numbers are what an old
// document gets. The one for GUILayout has to equal the library's NativeVersion, or make in
// layouts.cpp refuses every converted layout.
constexpr std::pair<const char*, const char*> kVersions[] = {
    {"GUIScheme", "5"}, {"GUILayout", "4"}, {"Imageset", "2"}, {"Font", "3"}, {"Falagard", "7"},
};

// The old names that scripts use too are properties of their own: see gui/window/properties.cpp.
constexpr std::pair<const char*, const char*> kRenamedProperties[] = {
    {"UnifiedPosition", "Position"},
    {"UnifiedSize", "Size"},
    {"MaxEditTextLength", "MaxTextLength"},
    {"MouseButtonDownAutoRepeat", "MouseAutoRepeatEnabled"},
    {"CustomTooltipType", "TooltipType"},
    {"RiseOnClick", "RiseOnClickEnabled"},
    {"ZOrderChangeEnabled", "ZOrderingEnabled"},
    {"CaratIndex", "CaretIndex"},
    {"BlinkCarat", "BlinkCaret"},
    {"BlinkCaratTimeout", "BlinkCaretTimeout"},
};

// Both centred forms end in the same word, as the present names no longer tell the axes apart.
constexpr std::pair<const char*, const char*> kRenamedFormattings[] = {
    {"HorzCentred", "CentreAligned"},
    {"VertCentred", "CentreAligned"},
    {"HorzJustified", "Justified"},
    {"WordWrapCentred", "WordWrapCentreAligned"},
};

constexpr std::pair<const char*, const char*> kRenamedSections[] = {{"Carat", "Caret"}};

// The match is exact, capitals included. Null means that the word isn't an old one, and the
// callers use that as their test.
const char* lookUp(Pairs table, const String& key)
{
    const auto found = std::ranges::find_if(table, [&](const auto& entry) { return key == entry.first; });
    return found == table.end() ? nullptr : found->second;
}

void renameValue(XmlElement& element, const char* attribute, Pairs renamed)
{
    // A missing attribute reads as empty, which matches no entry, so none is added by accident.
    // For one that exists, add replaces the value.
    if (const char* current = lookUp(renamed, element.attribute(attribute)))
        element.attributes.add(attribute, current);
}

void renameAttribute(XmlElement& element, const char* old, const char* current)
{
    // Without this test, an element that lacks the old attribute would have the current one
    // overwritten with an empty value.
    if (!element.attributes.exists(old))
        return;
    element.attributes.add(current, element.attribute(old));
    element.attributes.remove(old);
}

/// imageset="S" image="I" becomes name="S/I".
void joinImageName(XmlElement& element)
{
    if (!element.attributes.exists("imageset"))
        return;
    element.attributes.add("name", element.attribute("imageset") + '/' + element.attribute("image"));
    element.attributes.remove("imageset");
    element.attributes.remove("image");
}

/// The name of a child's child was the two suffixes in a row; now it is a path.
void separateSuffixes(XmlElement& element, const char* attribute)
{
    String path = element.attribute(attribute);
    // "__auto_a____auto_b__" becomes "__auto_a__/__auto_b__": the joint is at 8, and the slash
    // goes in at 10. It splits the four underscores, so the same joint isn't found again and the
    // loop ends.
    for (size_t joint; (joint = path.find("____auto_")) != String::npos;) {
        path.insert(joint + 2, "/");
        element.attributes.add(attribute, path);
    }
}

/// X { DimOperator { Y } } becomes OperatorDim { X, Y }.
void liftOperator(XmlElement& dimension)
{
    const auto found = std::ranges::find(dimension.children, "DimOperator", &XmlElement::name);
    if (found == dimension.children.end())
        return;
    // The operator is taken out and erased first, or X would carry an empty copy of it along. X
    // then goes in front of Y, which matters for Subtract and Divide.
    XmlElement operation = std::move(*found);
    dimension.children.erase(found);
    operation.name = "OperatorDim";
    operation.children.insert(operation.children.begin(), std::move(dimension));
    dimension = std::move(operation);
}

// Children come first, so chains of operators are already lifted inside: X { Subtract { Y { Add {
// Z } } } } ends as Subtract { X, Add { Y, Z } }. A child that is lifted is replaced in its own
// place, which keeps the loop over the children valid.
void convert(XmlElement& element)
{
    for (XmlElement& child : element.children)
        convert(child);

    if (element.name == "Property" || element.name == "PropertyDim") {
        renameValue(element, "name", kRenamedProperties);
    } else if (element.name == "PropertyLinkDefinition" || element.name == "PropertyLinkTarget") {
        // The definition has one of these attributes and the target the other. Trying both is
        // harmless, as renameValue skips what is missing.
        renameValue(element, "targetProperty", kRenamedProperties);
        renameValue(element, "property", kRenamedProperties);
    } else if (element.name == "Image" || element.name == "ImageDim") {
        joinImageName(element);
        renameAttribute(element, "type", "component");
    } else if (element.name == "ImagerySection" || element.name == "Section") {
        renameValue(element, "name", kRenamedSections);
        renameValue(element, "section", kRenamedSections);
    } else if (element.name == "AutoWindow") {
        renameAttribute(element, "nameSuffix", "namePath");
        separateSuffixes(element, "namePath");
    }
    // Alignment words are replaced only where the name speaks of formatting, so that the same word
    // in some other value stays. `value` belongs to properties, `initialValue` to their
    // definitions.
    if (element.attribute("name").find("Formatting") != String::npos) {
        renameValue(element, "value", kRenamedFormattings);
        renameValue(element, "initialValue", kRenamedFormattings);
    }
    separateSuffixes(element, "widget");
    // Has to be last: afterwards `element` is the operator, and the dimension is its first child.
    liftOperator(element);
}

} // namespace

bool hasVersions(const String& rootName)
{
    return lookUp(kVersions, rootName) != nullptr;
}

String currentAttributeName(String name)
{
    // Only the first letter changes: "ResourceGroup" becomes "resourceGroup".
    if (!name.empty())
        name[0] = base::lowerAscii(name[0]);
    return name;
}

String currentFormattingName(const String& name)
{
    const char* current = lookUp(kRenamedFormattings, name);
    return current ? current : name;
}

void convertOldForm(XmlElement& root)
{
    // Only for a root that hasVersions accepts; for any other, lookUp gives null here.
    root.attributes.add("version", lookUp(kVersions, root.name));
    // The module that this names is gone; its renderers are registered from the start.
    std::erase_if(root.children, [](const XmlElement& child) { return child.name == "WindowRendererSet"; });
    for (XmlElement& child : root.children)
        convert(child);
}

} // namespace gui
