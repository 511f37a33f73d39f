/*
 * Reads XML into a tree of XmlElement that can be changed and then played back to a handler of the
 * library. The readers differ only in where the data comes from: all go through rootOf, which
 * copies the parser's nodes and brings old forms up to date. Callers therefore get elements with
 * current names, independent of the parser.
 */
#include "gui/resources/xml_document.h"

#include "gui/resources/old_formats.h"
#include "gui/resources/provider.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "xmlio/file_reader.h"

#include <sstream>

namespace gui {
namespace {

constexpr char kParseError[] = "XMLIOParser: an error occurred while parsing the XML document ";
// Bounds the recursion here, and with it that of the later walks over the tree, such as feed. The
// root has depth 0, so depth 200 still passes and 201 throws.
constexpr int kDeepestNesting = 200;

XmlElement copyOf(const XMLIO::CINode& node, bool isOldForm, int depth)
{
    if (depth > kDeepestNesting)
        throw CEGUI::FileIOException(String(kParseError) + "- its elements are nested too deeply.");
    XmlElement element{fromWide(node.name())};
    // Only attribute names are adapted here. Elements and values are left to convertOldForm, which
    // needs the names in this form.
    for (const auto [name, value] : node.attributes())
        element.attributes.add(isOldForm ? currentAttributeName(fromWide(name)) : fromWide(name), fromWide(value));
    element.children.reserve(node.GetChildrenCount());
    for (const XMLIO::CINode child : node.children()) {
        // Texts become children without a name, in their place between the elements, so that feed
        // can repeat the order. Other nodes, such as comments, are dropped.
        if (child.isElement())
            element.children.push_back(copyOf(child, isOldForm, depth + 1));
        else if (child.GetType() == XMLIO::NT_TEXT && !child.text().empty())
            element.children.push_back({.text = fromWide(child.text())});
    }
    return element;
}

std::optional<XmlElement> rootOf(const XMLIO::CFileReader& reader)
{
    const XMLIO::CINode node = reader.GetRootNode();
    if (!node)
        return std::nullopt;
    // A root of another kind is never taken for an old one, with or without a version.
    const bool isOldForm = hasVersions(fromWide(node.name())) && !node.findAttribute(L"version");
    XmlElement root = copyOf(node, isOldForm, 0);
    if (isOldForm)
        convertOldForm(root);
    return root;
}

// For callers that can't go on without a root: its absence becomes an exception here.
XmlElement requiredRoot(const XMLIO::CFileReader& reader, const String& file)
{
    std::optional<XmlElement> root = rootOf(reader);
    if (!root)
        throw CEGUI::FileIOException(kParseError + ("'" + file) + "' - check it for potential errors!.");
    return std::move(*root);
}

} // namespace

void XmlElement::feed(CEGUI::XMLHandler& handler) const
{
    // Nameless elements are texts and have no start or end to report.
    if (name.empty())
        return handler.text(text);
    handler.elementStart(name, attributes);
    for (const XmlElement& child : children)
        child.feed(handler);
    handler.elementEnd(name);
}

XmlElement readXmlFile(const String& file, const String& resourceGroup)
{
    const std::wstring path = system().resourceProvider().GetPFSFileName(file, resourceGroup);
    XMLIO::CFileReader reader;
    // Anything but zero is an error. The message has both the name asked for and the package path,
    // which shows a wrong resource group.
    if (const int error = reader.OpenFile(path))
        throw CEGUI::FileIOException("XMLIOParser: an error occurred while opening the XML document '" + file + "/" +
                                     fromWide(path) +
                                     "' - check it for potential errors!. ERRORCODE=" + std::to_string(error));
    return requiredRoot(reader, file);
}

XmlElement readXmlData(base::ByteView data)
{
    XMLIO::CFileReader reader;
    reader.OpenData(data.data(), data.size());
    return requiredRoot(reader, "");
}

std::optional<XmlElement> readXmlText(const String& text)
{
    XMLIO::CFileReader reader;
    if (reader.OpenString(toWide(text)) != 0)
        throw CEGUI::FileIOException(kParseError + text);
    // Uses rootOf directly, because a text without an element is no error here; loadLayoutText
    // answers it with null.
    return rootOf(reader);
}

int64_t getValueAsInt64(const CEGUI::XMLAttributes& attributes, const String& name, int64_t fallback)
{
    if (!attributes.exists(name))
        return fallback;
    int64_t value = 0;
    // Reading stops at the first character that doesn't fit: "12px" gives 12. "px" throws, and so
    // does a number too large for 64 bits. The fallback is only for a missing attribute, never for
    // a bad one.
    if (!(std::istringstream(attributes.getValue(name).c_str()) >> value))
        throw CEGUI::InvalidRequestException("XMLAttributes::getValueAsInteger - failed to convert attribute '" + name +
                                             "' with value '" + attributes.getValue(name) + "' to float.");
    return value;
}

} // namespace gui
