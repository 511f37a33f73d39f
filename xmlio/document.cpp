/*
 * Keeps an XML document as a tree of nodes that can be searched, changed and written back. The
 * loads end in one path: the bytes are parsed into a compact Tree, which adopt copies node by node
 * into this one. Saving walks the nodes with writeNode and writeElement, which call each other,
 * builds the whole text in memory and then converts it to UTF-16. Searches by name go through the
 * lists in order, so among equal names the first one wins.
 */
#include "xmlio/document.h"

#include "base/numbers.h"
#include "base/utf8.h"
#include "pfs/string_helper.h"
#include "xmlio/escape.h"
#include "xmlio/node.h"
#include "xmlio/text_parser.h"

#include <fstream>
#include <sstream>

namespace slim {
namespace {

// Serves constant and changeable lists alike. The result points into the list itself, so it can be
// used to change or remove the entry.
template <class List>
auto* firstNamed(List& list, std::wstring_view name)
{
    const auto found = std::ranges::find(list, name, &XmlBase::getName);
    return found == list.end() ? nullptr : &*found;
}

void copyChildren(const XMLIO::CINode& source, XmlNode& target)
{
    for (const XMLIO::CINode child : source.children()) {
        const NodeType type = child.isElement() ? ELEMENT : child.GetType() == XMLIO::NT_TEXT ? TEXT : COMMENT;
        // addChild returns null only for types other than the three chosen above, so the result
        // can be dereferenced.
        XmlNode& copy = *target.addChild(child.name(), type);
        copy.setString(child.text());
        for (const auto [name, value] : child.attributes())
            copy.addAttribute(name, value);
        copyChildren(child, copy);
    }
}

bool adopt(const std::unique_ptr<XMLIO::Tree>& tree, XmlDocument& document)
{
    // Names and values are copied into the nodes' own strings, so the parsed tree can be dropped
    // afterwards. A null tree leaves the document as it was.
    if (tree)
        copyChildren(XMLIO::CINode(*tree, tree->document), document);
    return tree != nullptr;
}

void writeNode(const XmlNode& node, size_t depth, std::wstring& out);

void writeElement(const XmlNode& element, size_t depth, std::wstring& out)
{
    out += L'<';
    StringHelper::appendEscapedXml(out, element.getName());
    for (const XmlAttribute& attribute : element.attributes())
        StringHelper::appendAttribute(out, attribute.getName(), attribute.getString());
    if (element.isEmpty()) {
        out += L"/>";
        return;
    }

    out += L'>';
    // content() returns the element itself when there is no text child, so this is 0 for a text
    // set directly and 1 for a loaded one. If the element has no further children, the text stays
    // on the line of its tags; a text child beside another element makes two children against one,
    // and each gets its own line.
    const size_t textChildren = &element.content() == &element ? 0 : 1;
    if (element.children().size() == textChildren) {
        StringHelper::appendEscapedXml(out, element.content().getString());
    } else {
        out += L"\r\n";
        for (const XmlNode& child : element.children())
            writeNode(child, depth + 1, out);
        out.append(depth, L'\t');
    }
    out += L"</";
    StringHelper::appendEscapedXml(out, element.getName());
    out += L'>';
}

void writeNode(const XmlNode& node, size_t depth, std::wstring& out)
{
    out.append(depth, L'\t');
    // A comment is written unescaped, from its name, which is where its text is kept.
    if (node.getType() == COMMENT)
        out += L"<!--" + node.getName() + L"-->";
    else if (node.getType() == TEXT)
        StringHelper::appendEscapedXml(out, node.getString());
    else
        writeElement(node, depth, out);
    out += L"\r\n";
}

} // namespace

int _wtoi(std::wstring_view text)
{
    // The leading colons select the global function; without them this one would call itself.
    return ::_wtoi(text);
}

float _wtof(std::wstring_view text)
{
    return ::_wtof(text);
}

unsigned XmlBase::getHex() const
{
    // Reading stops at the first character that isn't a hex digit, and an optional 0x in front is
    // accepted. "FF" gives 255; a value without digits gives 0.
    return std::wcstoul(m_value.c_str(), nullptr, 16);
}

void XmlBase::setDouble(double value)
{
    m_value = PFSX::CStringHelper::Double2String(value);
}

const XmlBase& XmlNode::content() const
{
    const auto text = std::ranges::find(m_children, TEXT, &XmlNode::m_type);
    return text == m_children.end() ? *this : *text;
}

XmlNode* XmlNode::addChild(Name name, NodeType type)
{
    if (type != ELEMENT && type != COMMENT && type != TEXT)
        return nullptr;
    // The child keeps a pointer to this node as its parent. That holds because list entries stay
    // where they are and nodes can't be copied.
    XmlNode& child = m_children.emplace_back(type, this);
    child.setName(name);
    return &child;
}

size_t XmlNode::getChildCount(Name name) const
{
    return std::ranges::count(m_children, name, &XmlBase::getName);
}

XmlNode* XmlNode::findChild(Name name)
{
    return firstNamed(m_children, name);
}

const XmlNode* XmlNode::findChild(Name name) const
{
    return firstNamed(m_children, name);
}

const XmlNode* XmlNode::findFirstChild(Name name, NodeIterator& position) const
{
    // The position is the caller's cursor for findNextChild and getNextChild. When nothing is
    // found it stands at the end, where both of them return null.
    position = std::ranges::find(m_children, name, &XmlBase::getName);
    return position == m_children.end() ? nullptr : &*position;
}

const XmlNode* XmlNode::findNextChild(Name name, NodeIterator& position) const
{
    // Steps on before comparing, so the child found last isn't returned again.
    const XmlNode* child = getNextChild(position);
    while (child && child->getName() != name)
        child = getNextChild(position);
    return child;
}

const XmlNode* XmlNode::getNextChild(NodeIterator& position) const
{
    // The first test keeps a cursor at the end from being advanced, so further calls go on
    // returning null. The position must come from this node's own list.
    return position == m_children.end() || ++position == m_children.end() ? nullptr : &*position;
}

void XmlNode::removeChild(const XmlNode* child)
{
    // Compares addresses, not names, so just this one direct child goes, along with its
    // descendants. A pointer to another node removes nothing.
    m_children.remove_if([child](const XmlNode& candidate) { return &candidate == child; });
}

XmlAttribute* XmlNode::addAttribute(Name name, std::wstring_view value)
{
    // Existing names aren't looked up, so adding the same name twice keeps both entries, and a
    // search finds the older one.
    XmlAttribute& attribute = m_attributes.emplace_back();
    attribute.setName(name);
    attribute.setString(value);
    return &attribute;
}

XmlAttribute* XmlNode::findAttribute(Name name)
{
    return firstNamed(m_attributes, name);
}

const XmlAttribute* XmlNode::findAttribute(Name name) const
{
    return firstNamed(m_attributes, name);
}

void XmlNode::removeAttribute(const XmlAttribute* attribute)
{
    m_attributes.remove_if([attribute](const XmlAttribute& candidate) { return &candidate == attribute; });
}

std::wstring_view XmlNode::readAttributeAsString(Name name, std::wstring_view fallback) const
{
    const XmlAttribute* attribute = findAttribute(name);
    // The view points into the attribute's string or is the caller's fallback, so it is valid only
    // while that string lives unchanged.
    return attribute ? attribute->getString() : fallback;
}

bool XmlNode::readAttributeAsBool(Name name, bool fallback) const
{
    const XmlAttribute* attribute = findAttribute(name);
    // The fallback stands in for a missing attribute alone: one that holds "1" gives false even
    // when the fallback is true.
    return attribute ? attribute->getBool() : fallback;
}

int XmlNode::readAttributeAsInt(Name name, int fallback) const
{
    const XmlAttribute* attribute = findAttribute(name);
    return attribute ? attribute->getInt() : fallback;
}

unsigned XmlNode::readAttributeAsHex(Name name, unsigned fallback) const
{
    const XmlAttribute* attribute = findAttribute(name);
    return attribute ? attribute->getHex() : fallback;
}

float XmlNode::readAttributeAsFloat(Name name, float fallback) const
{
    // Nothing is lost on the way through double, since the attribute is parsed as a float and the
    // fallback starts as one.
    return static_cast<float>(readAttributeAsDouble(name, fallback));
}

double XmlNode::readAttributeAsDouble(Name name, double fallback) const
{
    const XmlAttribute* attribute = findAttribute(name);
    return attribute ? attribute->getFloat() : fallback;
}

bool XmlDocument::loadFromMemory(const void* data, size_t size)
{
    clearChild();
    return adopt(XMLIO::parseText(base::ByteView(static_cast<const uint8_t*>(data), size)), *this);
}

bool XmlDocument::loadFromFile(const std::string& nativePath)
{
    // Binary mode keeps the bytes as they are, which UTF-16 content needs. A file that can't be
    // opened yields no bytes, and the result is then the parser's answer to empty input.
    std::ifstream file(nativePath, std::ios::binary);
    return loadFromStream(file);
}

bool XmlDocument::loadFromStream(std::istream& input)
{
    std::ostringstream bytes;
    bytes << input.rdbuf();
    // The view avoids a second copy of the content and stays valid because the stream isn't
    // touched again.
    return loadFromMemory(bytes.view().data(), bytes.view().size());
}

bool XmlDocument::OpenString(std::wstring_view text)
{
    return adopt(XMLIO::parseText(text), *this);
}

bool XmlDocument::save(PFS::CDataBlock& block, Encode encoding) const
{
    if (encoding != UTF_16)
        return false;
    // The text starts with a byte order mark, from which a reader can tell the byte order of the
    // units.
    std::wstring text = L"\uFEFF";
    // The document node has no text form of its own, so its children are written at depth 0.
    for (const XmlNode& child : children())
        writeNode(child, 0, text);
    const std::u16string units = base::toUtf16(text);
    // Assign takes a size in bytes: 10 units make 20.
    block.Assign(units.data(), units.size() * sizeof(char16_t));
    return true;
}

bool XmlDocument::save(PFS::CBaseFile& file, Encode encoding) const
{
    PFS::CDataBlock block;
    // The text is complete in memory before the file is touched, so a refused encoding writes
    // nothing to it.
    return save(block, encoding) && writeAll(file, block.bytes());
}

} // namespace slim
