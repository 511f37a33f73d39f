/*
 * Implements the lookups and copying accessors of a node handle on top of the `children` and
 * `attributes` ranges. Those are empty for a handle with no node, so loops over them need no
 * check, whereas code that touches the tree directly does. Some results depend on whether the tree
 * is binary: that decides if an output argument is reset and how names are ordered. The numeric
 * getters share one path through `attribute`.
 */
#include "xmlio/node.h"

#include "base/numbers.h"

#include <algorithm>

namespace XMLIO {

std::wstring_view CINode::subText() const
{
    for (const CINode child : children()) {
        if (child.GetType() == NT_TEXT)
            return child.text();
    }
    return {};
}

std::optional<std::wstring_view> CINode::findAttribute(Name name) const
{
    for (const Attribute attribute : attributes()) {
        // For names this short a plain loop beats the call that comparing views would make.
        if (std::ranges::equal(attribute.name, name, [](wchar_t a, wchar_t b) { return a == b; }))
            return attribute.value;
    }
    return std::nullopt;
}

CINode CINode::GetChildAt(unsigned index) const
{
    // The count is 0 without a node, so this test also guards the two dereferences.
    return index < GetChildrenCount() ? CINode(*m_tree, m_tree->childrenOf(*m_node)[index]) : CINode();
}

bool CINode::GetChildAt(unsigned index, CINode& child) const
{
    // A handle with no node leaves `child` as it was, unlike an index past the end, which resets
    // it.
    if (!m_node)
        return false;
    child = GetChildAt(index);
    return static_cast<bool>(child);
}

void CINode::GetChildren(std::vector<CINode>& children) const
{
    if (m_node)
        children = GetChildren();
}

std::vector<CINode> CINode::GetChildren() const
{
    std::vector<CINode> result;
    result.reserve(GetChildrenCount());
    for (const CINode child : children())
        result.push_back(child);
    return result;
}

void CINode::GetAttributeNames(std::vector<std::wstring>& names) const
{
    const bool binary = m_node && m_tree->binary;
    if (binary)
        names.clear();
    for (const Attribute attribute : attributes())
        names.emplace_back(attribute.name);
    if (binary) {
        // `unique` drops only neighbouring duplicates, so the sort has to come first.
        std::ranges::sort(names);
        names.erase(std::ranges::unique(names).begin(), names.end());
    }
}

std::vector<std::wstring> CINode::GetAttributeNames() const
{
    std::vector<std::wstring> names;
    GetAttributeNames(names);
    return names;
}

bool CINode::GetAttribute(Name name, std::wstring& value) const
{
    const auto found = findAttribute(name);
    if (found)
        value = *found;
    else if (m_node && m_tree->binary)
        value.clear();
    return found.has_value();
}

int CINode::GetAttributeInteger(Name name, int fallback) const
{
    // Read with 64 bits and then cut to 32: "3000000000" gives -1294967296.
    return static_cast<int>(GetAttributeInt64(name, fallback));
}

long long CINode::GetAttributeInt64(Name name, long long fallback) const
{
    // `attribute` answers an empty view for a missing attribute as well, so one test covers both
    // uses of `fallback`.
    const std::wstring_view text = attribute(name);
    return text.empty() ? fallback : _wtoi64(text);
}

unsigned CINode::GetAttributeUnsignedInteger(Name name, unsigned fallback) const
{
    // Going through 64 bits keeps values above the range of int, such as "4294967295"; "-1" wraps
    // to that same number.
    return static_cast<unsigned>(GetAttributeInt64(name, fallback));
}

double CINode::GetAttributeFloat(Name name, double fallback) const
{
    const std::wstring_view text = attribute(name);
    return text.empty() ? fallback : _wtof(text);
}

} // namespace XMLIO
