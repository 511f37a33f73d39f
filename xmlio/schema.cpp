/*
 * Infers a schema by walking a sample document and growing a parallel tree, with one schema
 * element for each distinct name under a parent. Elements of the same name are merged into one
 * schema element, which gathers the members of them all. What was learned is stored as attributes
 * on the schema elements, and the code generator reads it from there. The static helpers guess
 * types and supply the words used in generated code.
 */
#include "xmlio/schema.h"

#include <set>

namespace slim {
namespace {

bool hasMembers(const XmlNode& node)
{
    return !node.attributes().empty() || std::ranges::count(node.children(), ELEMENT, &XmlNode::getType) > 0;
}

bool namesAnAncestor(const XmlNode* node, const std::wstring& name)
{
    // Starts with `node` itself, so an element directly inside one of its own name counts as
    // recursive too.
    return node && (node->getName() == name || namesAnAncestor(node->getParent(), name));
}

XmlNode* addMember(XmlNode& schema, const XmlNode& sample)
{
    const bool recursive = namesAnAncestor(&schema, sample.getName());
    XmlNode* member = schema.addChild(sample.getName());
    // A recursive member gets neither a type nor members of its own; its structure is the
    // ancestor's.
    if (recursive)
        member->addAttribute(ATTR_RECURSIVE, true);
    else if (!hasMembers(sample))
        member->addAttribute(ATTR_TYPE, XmlSchema::guessType(sample.content().getString()));
    return member;
}

bool parseNodeStruct(XmlNode& schema, const XmlNode& sample)
{
    for (const XmlAttribute& attribute : sample.attributes()) {
        // Already known from an earlier element merged into this schema element; the first value
        // seen has set the type.
        if (schema.findChild(attribute.getName()))
            continue;
        XmlNode* member = schema.addChild(attribute.getName());
        member->addAttribute(ATTR_TYPE, XmlSchema::guessType(attribute.getString()));
        member->addAttribute(ATTR_ATTRIBUTE, true);
    }

    // Fresh for each parent: two lists with one "item" each don't make "item" multiple, but one
    // list with two does.
    std::set<std::wstring_view> seen;
    for (const XmlNode& child : sample.children()) {
        if (child.getType() != ELEMENT)
            continue;
        XmlNode* member = schema.findChild(child.getName());
        // The attributes of `sample` were added above, so a child that shares a name with one of
        // them is caught here.
        if (!member)
            member = addMember(schema, child);
        else if (member->findAttribute(ATTR_ATTRIBUTE))
            return false;

        // The insertion stands first so that it runs for each child; the second test only avoids
        // adding the mark twice.
        if (!seen.insert(child.getName()).second && !member->findAttribute(ATTR_MULTIPLE))
            member->addAttribute(ATTR_MULTIPLE, true);
        // Stopping at recursive members keeps the schema from growing as deep as the sample is
        // nested.
        if (!member->findAttribute(ATTR_RECURSIVE) && hasMembers(child) && !parseNodeStruct(*member, child))
            return false;
    }
    return true;
}

} // namespace

bool XmlSchema::constructFromXml(const XmlDocument* sample)
{
    // Drops an earlier result. After a failure the part built so far remains.
    clearChild();
    addChild(L"xml data schema", COMMENT);
    return sample && parseNodeStruct(*this, *sample);
}

std::wstring_view XmlSchema::guessType(std::wstring_view text)
{
    if (text == L"true" || text == L"false")
        return L"bool";
    if (text.empty())
        return L"string";
    // Only what is inside the parentheses is judged: "(12)" is read as "12" and gives "int".
    // Without a closing one npos - 1 takes the rest.
    if (text.starts_with(L'('))
        text = text.substr(1, text.find(L')') - 1);
    const auto points = std::ranges::count(text, L'.');
    // Repeated signs rule out a number: "1.2.3" and "2024-01-02" are strings, while "-1.5" is a
    // float.
    if (text.find_first_not_of(L"0123456789-.") != text.npos || points > 1 || std::ranges::count(text, L'-') > 1)
        return L"string";
    return points > 0 ? L"float" : L"int";
}

std::wstring_view XmlSchema::getTypeDefaultValue(std::wstring_view type)
{
    // The values are C++ source text, so the default of a string includes its own prefix and
    // quotes.
    constexpr std::pair<std::wstring_view, std::wstring_view> kDefaults[] = {
        {L"string", L"L\"\""}, {L"bool", L"false"}, {L"int", L"0"}, {L"float", L"0.0f"}};
    for (const auto& [name, value] : kDefaults) {
        if (name == type)
            return value;
    }
    return L"deadbeef";
}

std::wstring XmlSchema::getPluralName(const std::wstring& name)
{
    const auto isOneOf = [](wchar_t c, std::wstring_view set) { return set.find(c) != set.npos; };
    if (name.empty())
        return name;
    const bool isLong = name.size() > 2;
    // "city" becomes "cities", but "day" only "days". The length test leaves two-letter names to
    // the plain rules below.
    if (isLong && name.back() == L'y' && !isOneOf(name[name.size() - 2], L"aeiou"))
        return name.substr(0, name.size() - 1) + L"ies";
    // "box" becomes "boxes", "dish" becomes "dishes" and "go" becomes "goes".
    const bool hisses = isOneOf(name.back(), L"osx") || (isLong && (name.ends_with(L"ch") || name.ends_with(L"sh")));
    return name + (hisses ? L"es" : L"s");
}

} // namespace slim
