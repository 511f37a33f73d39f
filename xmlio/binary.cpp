/*
 * Reads binary XML into a Tree and writes the nodes of such a tree as indented text. parseBinary
 * checks the magic number and lets BinaryParser consume the rest from front to back, first the
 * dictionary and then the root node with its descendants. Damaged input raises CMemoryException,
 * which parseBinary turns into null. For the text form, EncodeToXML and encodeElement call each
 * other down the tree.
 */
#include "xmlio/binary.h"

#include "base/compact.h"
#include "base/utf8.h"
#include "xmlio/escape.h"
#include "xmlio/tree_builder.h"

namespace XMLIO::OCTETSIO {
namespace {

constexpr uint32_t kMagic = 0xEFCDAB89;

struct CMemoryException {};

class BinaryParser {
public:
    BinaryParser(base::ByteView bytes, Tree& tree) : m_rest(bytes), m_tree(tree), m_builder(tree) {}

    void parse()
    {
        // The dictionary has to be complete before the first node, since nodes refer to its
        // strings by index.
        for (uint32_t count = takeNumber(); count > 0; --count)
            readString();
        readNode();
        m_builder.finish();
    }

private:
    base::ByteView take(size_t size)
    {
        // The parser consumes its input through this method alone, so this check covers numbers
        // and strings alike.
        if (size > m_rest.size())
            throw CMemoryException();
        const base::ByteView taken = m_rest.first(size);
        m_rest = m_rest.subspan(size);
        return taken;
    }

    uint32_t takeNumber()
    {
        // The first byte tells how long the number is. With no bytes left, asking for one makes
        // take throw before anything is read.
        return base::readCompact(take(m_rest.empty() ? 1 : base::compactLength(m_rest[0])).data());
    }

    /// An index that names no string stands for the empty one.
    Tree::Range takeString()
    {
        const uint32_t index = takeNumber();
        return index < m_dictionary.size() ? m_dictionary[index] : Tree::Range();
    }

    void readString()
    {
        const base::ByteView units = take(takeNumber());
        if (units.size() % 2 != 0)
            throw CMemoryException();
        // The size counts bytes: 8 bytes are four units, so three and the ending zero. A size of 0
        // is an empty string without that zero.
        const size_t length = units.empty() ? 0 : units.size() / 2 - 1; // less the ending zero
        const size_t start = m_tree.characters.size();
        m_tree.characters += base::fromUtf16LE(units.data(), length);
        // Stored as a position and a length, because the character buffer may move while it grows.
        // The length is measured after conversion, as a surrogate pair can become a single wide
        // character.
        m_dictionary.push_back({static_cast<uint32_t>(start), static_cast<uint32_t>(m_tree.characters.size() - start)});
    }

    void readNode()
    {
        const auto type = static_cast<int>(takeNumber());
        // The name is read in a statement of its own: the order in which arguments are evaluated
        // is not fixed, and the input must be read in sequence.
        const Tree::Range name = takeString();
        m_builder.add(type, name, takeString());
        for (uint32_t count = takeNumber(); count > 0; --count) {
            const Tree::Range attributeName = takeString();
            m_builder.addAttribute(attributeName, takeString());
        }

        uint32_t children = takeNumber();
        if (children == 0)
            return;
        // Refuses a document nested too deeply, which also bounds the recursion of readNode.
        if (!m_builder.enter())
            throw CMemoryException();
        for (; children > 0; --children)
            readNode();
        m_builder.leave();
    }

    base::ByteView m_rest;
    Tree& m_tree;
    TreeBuilder m_builder;
    std::vector<Tree::Range> m_dictionary;
};

constexpr std::wstring_view kLineEnd = L"\r\n";

bool encodeElement(const CINode& element, std::wstring& out, size_t depth)
{
    out.append(L"<").append(element.name());
    for (const std::wstring& name : element.GetAttributeNames())
        StringHelper::appendAttribute(out, name, element.attribute(name));

    const bool hasChildren = element.GetChildrenCount() > 0;
    // An element takes one of three forms: closed in its own tag when it has neither children nor
    // text, on one line when it has only text, or with each child on a line of its own.
    if (!hasChildren && element.text().empty()) {
        out += L"/>";
        return true;
    }
    out += L'>';
    if (hasChildren) {
        out += kLineEnd;
        for (const CINode child : element.children()) {
            if (!EncodeToXML(child, out, depth + 1))
                return false;
        }
        // Indents what follows the children: the element's text if there is one, which then gets a
        // line to itself, else the closing tag.
        out.append(depth, L'\t');
    }
    StringHelper::appendEscapedXml(out, element.text());
    if (hasChildren && !element.text().empty())
        out.append(kLineEnd).append(depth, L'\t');
    out.append(L"</").append(element.name()).append(L">");
    return true;
}

} // namespace

bool hasBinaryMagic(base::ByteView bytes)
{
    // The size is tested first, so a shorter input isn't read past its end.
    return bytes.size() >= sizeof kMagic && base::loadLE<uint32_t>(bytes.data()) == kMagic;
}

std::unique_ptr<Tree> parseBinary(base::ByteView bytes)
{
    // Ranges hold 32-bit positions. A string yields fewer characters than it has bytes, so this
    // limit keeps the casts in readString exact.
    if (!hasBinaryMagic(bytes) || bytes.size() > UINT32_MAX)
        return nullptr;
    auto tree = std::make_unique<Tree>();
    tree->binary = true;
    try {
        BinaryParser(bytes.subspan(sizeof kMagic), *tree).parse();
    } catch (const CMemoryException&) {
        return nullptr;
    }
    return tree;
}

bool EncodeToXML(const CINode& node, std::wstring& out, size_t depth)
{
    // Output is appended before the node's type is known, so after a false result the string holds
    // an unfinished piece.
    out.append(depth, L'\t');
    if (node.GetType() == NT_TEXT)
        StringHelper::appendEscapedXml(out, node.text());
    else if (node.GetType() == NT_CDATA)
        out.append(L"<![CDATA[").append(node.text()).append(L"]]>");
    else if (node.GetType() == NT_OTHER && node.name() == L"#comment")
        out.append(L"<!--").append(node.text()).append(L"-->");
    else if (!node.isElement() || !encodeElement(node, out, depth))
        return false;
    out += kLineEnd;
    return true;
}

} // namespace XMLIO::OCTETSIO
