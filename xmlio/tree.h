#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace XMLIO {

/// What `CINode::GetType` answers. A binary document may store further numbers.
enum NodeType : int { NT_OTHER = -1, NT_ELEMENT = 0, NT_TEXT = 1, NT_CDATA = 2 };

/// A parsed document, text or binary, in three arrays. The attributes and the children of a node lie side by side.
struct Tree {
    /// A stretch of one of the arrays.
    struct Range {
        uint32_t first = 0;
        uint32_t count = 0;
    };

    struct Attribute {
        Range name;
        Range value;
    };

    struct Node {
        int type = NT_OTHER;
        Range name;
        Range text;
        Range attributes;
        Range children;
    };

    std::wstring_view string(Range range) const { return {characters.data() + range.first, range.count}; }
    std::span<const Node> childrenOf(const Node& node) const
    {
        return {nodes.data() + node.children.first, node.children.count};
    }
    std::span<const Attribute> attributesOf(const Node& node) const
    {
        return {attributes.data() + node.attributes.first, node.attributes.count};
    }

    std::wstring characters;
    std::vector<Attribute> attributes;
    std::vector<Node> nodes;
    Node document; ///< its children are the nodes at the top level
    bool binary = false;
};

} // namespace XMLIO
