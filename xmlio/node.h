#pragma once

#include "xmlio/tree.h"

#include <optional>

namespace XMLIO {

struct Attribute {
    std::wstring_view name;
    std::wstring_view value;
};

/// Steps through neighbouring records of a tree and yields a `View` of each.
template <class Record, class View>
class TreeRange;

/// A handle on one node of an open document; two pointers, free to copy. It, and every view it hands out, is valid
/// until its reader closes or opens another document. A handle with no node answers empty texts and the defaults.
class CINode {
public:
    using Name = std::wstring_view;

    CINode() = default;
    CINode(const Tree& tree, const Tree::Node& node) : m_tree(&tree), m_node(&node) {}

    explicit operator bool() const { return m_node != nullptr; }
    /// A `NodeType`.
    int GetType() const { return m_node ? m_node->type : NT_OTHER; }
    bool isElement() const { return GetType() == NT_ELEMENT; }

    // Views into the document: nothing is allocated. They don't end in a zero.

    /// An element's name; in a text document also a comment's text.
    std::wstring_view name() const { return m_node ? m_tree->string(m_node->name) : Name(); }
    std::wstring_view text() const { return m_node ? m_tree->string(m_node->text) : Name(); }
    /// The text of the first text child.
    std::wstring_view subText() const;
    /// The first attribute of exactly that name.
    std::optional<std::wstring_view> findAttribute(Name name) const;
    /// Empty when there is none.
    std::wstring_view attribute(Name name) const { return findAttribute(name).value_or(Name()); }
    /// For `for (auto [name, value] : node.attributes())`: as stored, a repeated name included.
    TreeRange<Tree::Attribute, Attribute> attributes() const;
    /// For `for (CINode child : node.children())`: elements, texts and comments.
    TreeRange<Tree::Node, CINode> children() const;

    // The same as copies.

    std::wstring GetName() const { return std::wstring(name()); }
    std::wstring GetText() const { return std::wstring(text()); }
    std::wstring GetSubText() const { return std::wstring(subText()); }

    unsigned GetChildrenCount() const { return m_node ? m_node->children.count : 0; }
    CINode GetChildAt(unsigned index) const;
    /// False past the end, where `child` is left with no node.
    bool GetChildAt(unsigned index, CINode& child) const;
    void GetChildren(std::vector<CINode>& children) const;
    std::vector<CINode> GetChildren() const;

    /// A text document appends the names in document order; a binary one replaces `names`, in ascending order.
    void GetAttributeNames(std::vector<std::wstring>& names) const;
    std::vector<std::wstring> GetAttributeNames() const;
    /// For a missing attribute a text document leaves `value` alone and a binary one empties it.
    bool GetAttribute(Name name, std::wstring& value) const;
    std::wstring GetAttribute(Name name) const { return std::wstring(attribute(name)); }

    // `fallback` for a missing or empty attribute; 0 for one that doesn't start with a number.

    int GetAttributeInteger(Name name, int fallback = 0) const;
    long long GetAttributeInt64(Name name, long long fallback = 0) const;
    unsigned GetAttributeUnsignedInteger(Name name, unsigned fallback = 0) const;
    /// Read with single precision.
    double GetAttributeFloat(Name name, double fallback = 0) const;

    int GetIntAttribute(Name name, int fallback = 0) const { return GetAttributeInteger(name, fallback); }
    long long GetInt64Attribute(Name name, long long fallback = 0) const { return GetAttributeInt64(name, fallback); }
    unsigned GetUIntAttribute(Name name, unsigned fallback = 0) const
    {
        return GetAttributeUnsignedInteger(name, fallback);
    }
    double GetFloatAttribute(Name name, double fallback = 0) const { return GetAttributeFloat(name, fallback); }

private:
    const Tree* m_tree = nullptr;
    const Tree::Node* m_node = nullptr;
};

inline CINode viewOf(const Tree& tree, const Tree::Node& node)
{
    return {tree, node};
}

inline Attribute viewOf(const Tree& tree, const Tree::Attribute& attribute)
{
    return {tree.string(attribute.name), tree.string(attribute.value)};
}

template <class Record, class View>
class TreeRange {
public:
    struct Iterator {
        View operator*() const { return viewOf(*tree, *record); }
        void operator++() { ++record; }
        bool operator==(const Iterator&) const = default;

        const Tree* tree;
        const Record* record;
    };

    TreeRange() = default;
    TreeRange(const Tree& tree, std::span<const Record> records) : m_tree(&tree), m_records(records) {}

    Iterator begin() const { return {m_tree, m_records.data()}; }
    Iterator end() const { return {m_tree, m_records.data() + m_records.size()}; }
    size_t size() const { return m_records.size(); }

private:
    const Tree* m_tree = nullptr;
    std::span<const Record> m_records;
};

inline TreeRange<Tree::Attribute, Attribute> CINode::attributes() const
{
    if (!m_node)
        return {};
    return {*m_tree, m_tree->attributesOf(*m_node)};
}

inline TreeRange<Tree::Node, CINode> CINode::children() const
{
    if (!m_node)
        return {};
    return {*m_tree, m_tree->childrenOf(*m_node)};
}

} // namespace XMLIO
