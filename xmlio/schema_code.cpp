/*
 * Turns a schema into C++ source: for each element with members, a structure with a constructor,
 * `read` and `write`. `generateCodeForNode` descends first, then wraps the element's children as
 * `Member` objects, from which `declare` and `define` assemble the text. A `Member` decides
 * between plain value, nested structure, vector and pointer, and its methods must agree on that
 * choice, since the declaration, initialiser, reading and writing of one member are generated
 * separately.
 */
#include "xmlio/schema.h"

#include <vector>

namespace slim {
namespace {

/// One member of a generated structure, and the source text that deals with it.
class Member {
public:
    // Children outrank a recorded type: an element first seen empty and later with members carries
    // "type" but is still a structure. An empty `m_simpleType` means just that, a structure. The
    // node is held by reference and must outlive the member.
    explicit Member(const XmlNode& node)
        : m_node(node), m_simpleType(node.children().empty() ? node.readAttributeAsString(ATTR_TYPE) : L"")
    {
    }

    // A structure can't contain itself by value, so a recursive member needs indirection; a
    // repeated one already has it through its vector.
    bool isPointer() const { return is(ATTR_RECURSIVE) && !is(ATTR_MULTIPLE); }

    std::wstring type() const
    {
        // Tested before the pointer case in the other methods too. An int named "item" gives
        // "std::vector<int>" if repeated, else "int".
        if (is(ATTR_MULTIPLE))
            return L"std::vector<" + valueType() + L">";
        return isPointer() ? valueType() + L"*" : valueType();
    }

    std::wstring name() const
    {
        if (is(ATTR_MULTIPLE))
            return XmlSchema::getPluralName(m_node.getName());
        return isPointer() ? L"Child" : m_node.getName();
    }

    /// Empty when the member's own constructor will do.
    std::wstring initialValue() const
    {
        // The generated destructor deletes `Child` unconditionally, so it has to be null when
        // `read` finds no such child.
        if (isPointer())
            return L"NULL";
        if (!isSimple() || is(ATTR_MULTIPLE))
            return {};
        if (const XmlAttribute* given = m_node.findAttribute(ATTR_DEFAULT))
            return m_simpleType == L"string" ? L"L\"" + given->getString() + L"\"" : given->getString();
        // `std::wstring` starts out empty by itself; the other simple types would be left
        // uninitialised.
        return std::wstring(m_simpleType == L"string" ? L"" : XmlSchema::getTypeDefaultValue(m_simpleType));
    }

    std::wstring reading() const
    {
        if (is(ATTR_ATTRIBUTE))
            return L"\tif (auto* found = node->findAttribute(" + literal() + L"))\n\t\t" + name() + L" = found->get" +
                   accessor() + L"();\n";
        // `at` is the iterator that `define` declares at the top of the generated `read`. The new
        // element that `emplace_back` returns is filled in place, by assignment or by its own
        // `read`.
        if (is(ATTR_MULTIPLE))
            return L"\tfor (auto* found = node->findFirstChild(" + literal() + L", at); found; found = " +
                   L"node->findNextChild(" + literal() + L", at))\n\t\t" + readInto(name() + L".emplace_back()");
        // The outer parentheses let `.read(found)` follow the expression directly, so allocating
        // and reading fit in one statement under the `if`.
        const std::wstring target = isPointer() ? L"(*(Child = new " + valueType() + L"))" : name();
        return L"\tif (auto* found = node->findChild(" + literal() + L"))\n\t\t" + readInto(target);
    }

    std::wstring writing() const
    {
        if (is(ATTR_MULTIPLE))
            return L"\tfor (const auto& item : " + name() + L")\n\t\t" + writeFrom(L"item");
        if (isPointer())
            return L"\tif (Child)\n\t\t" + writeFrom(L"(*Child)");
        // A value equal to its default is left out of the document; `read` then finds nothing and
        // the constructor's value stands, so the round trip holds.
        if (isSimple() && m_node.findAttribute(ATTR_DEFAULT))
            return L"\tif (" + name() + L" != " + initialValue() + L")\n\t\t" + writeFrom(name());
        return L"\t" + writeFrom(name());
    }

private:
    bool is(std::wstring_view property) const { return m_node.readAttributeAsBool(property); }
    bool isSimple() const { return !m_simpleType.empty(); }
    std::wstring literal() const { return L"L\"" + m_node.getName() + L"\""; }
    /// "Int" for getInt and setInt.
    std::wstring accessor() const
    {
        // Needs a simple type, as it reads the first letter, and that letter must be lowercase
        // ASCII: "float" gives "Float".
        return static_cast<wchar_t>(m_simpleType[0] - L'a' + L'A') + m_simpleType.substr(1);
    }

    std::wstring valueType() const
    {
        if (!isSimple())
            return L"struct " + m_node.getName(); // the member may have the same name
        return m_simpleType == L"string" ? L"std::wstring" : m_simpleType;
    }

    std::wstring readInto(const std::wstring& target) const
    {
        return target + (isSimple() ? L" = found->content().get" + accessor() + L"();\n" : L".read(found);\n");
    }

    std::wstring writeFrom(const std::wstring& source) const
    {
        const std::wstring added =
            (is(ATTR_ATTRIBUTE) ? L"node->addAttribute(" : L"node->addChild(") + literal() + L")";
        // A simple value is set on the new entry, as in node->addChild(L"a")->setInt(a); whereas a
        // structure is handed the new node, as in a.write(node->addChild(L"a"));
        return (isSimple() ? added + L"->set" + accessor() + L"(" + source : source + L".write(" + added) + L");\n";
    }

    const XmlNode& m_node;
    std::wstring m_simpleType;
};

using Members = std::vector<Member>;

void declare(const std::wstring& name, const Members& members, std::wstring& out)
{
    out += std::wstring(80, L'/') + L"\nstruct " + name + L"\n{\n\t" + name + L"();\n";
    // The same condition guards the definition in `define`; the two must stay in step or the
    // generated code won't link.
    if (std::ranges::any_of(members, &Member::isPointer))
        out += L"\t~" + name + L"();\n";
    out += L"\tvoid read(const slim::XmlNode* node);\n\tvoid write(slim::XmlNode* node) const;\n\n";

    // The longest type sets the column of the names: next to "std::wstring" with 12 characters,
    // "int" is followed by 12 + 1 - 3 = 10 blanks.
    size_t width = 0;
    for (const Member& member : members)
        width = std::max(width, member.type().size());
    for (const Member& member : members)
        out += L"\t" + member.type() + std::wstring(width + 1 - member.type().size(), L' ') + member.name() + L";\n";
    out += L"};\n\n";
}

void define(const std::wstring& name, const Members& members, std::wstring& out)
{
    out += name + L"::" + name + L"()\n";
    // Members without an initial value are skipped, so the colon goes to the first one written,
    // not to the first member. The order is that of the declarations, which is also the order in
    // which C++ initialises.
    const wchar_t* separator = L"\t: ";
    for (const Member& member : members) {
        if (const std::wstring value = member.initialValue(); !value.empty()) {
            out += separator + member.name() + L"(" + value + L")\n";
            separator = L"\t, ";
        }
    }
    out += L"{\n}\n\n";
    if (std::ranges::any_of(members, &Member::isPointer))
        out += name + L"::~" + name + L"()\n{\n\tdelete Child;\n}\n\n";

    out += L"void " + name + L"::read(const slim::XmlNode* node)\n{\n";
    // Used only by the loops of repeated members, hence the attribute that silences the warning in
    // structures without one.
    out += L"\t[[maybe_unused]] slim::XmlNode::NodeIterator at;\n";
    for (const Member& member : members)
        out += member.reading();
    out += L"}\n\nvoid " + name + L"::write(slim::XmlNode* node) const\n{\n";
    // The generated `write` empties the node first, so writing to the same node twice doesn't
    // double its entries.
    out += L"\tnode->clearChild();\n\tnode->clearAttribute();\n";
    for (const Member& member : members)
        out += member.writing();
    out += L"}\n\n";
}

} // namespace

void XmlSchema::generateCodeForNode(const XmlNode& node, std::wstring& declarations, std::wstring& definitions)
{
    Members members;
    for (const XmlNode& child : node.children()) {
        if (child.getType() == ELEMENT) {
            // Descending before this element's own text is added puts inner structures first, as a
            // member held by value needs a complete type.
            generateCodeForNode(child, declarations, definitions);
            members.emplace_back(child);
        }
    }
    // An element without members gets no structure and appears only as a member of its parent. A
    // node that isn't an element gets none either, though the elements below it have been handled
    // by now.
    if (node.getType() == ELEMENT && !members.empty()) {
        declare(node.getName(), members, declarations);
        define(node.getName(), members, definitions);
    }
}

} // namespace slim
