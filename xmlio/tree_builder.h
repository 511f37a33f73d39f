#pragma once

#include "xmlio/tree.h"

namespace XMLIO {

/// Fills a tree with nodes that arrive in document order.
class TreeBuilder {
public:
    /// Deeper documents are refused, so that code which walks a tree may recurse.
    static constexpr size_t kDeepest = 1000;

    explicit TreeBuilder(Tree& tree) : m_tree(tree) {}

    /// Appends a child to the node that was entered last.
    void add(int type, Tree::Range name, Tree::Range text = {})
    {
        m_pending.push_back({type, name, text, {static_cast<uint32_t>(m_tree.attributes.size()), 0}, {}});
    }

    /// To the node just added.
    void addAttribute(Tree::Range name, Tree::Range value)
    {
        m_tree.attributes.push_back({name, value});
        ++m_pending.back().attributes.count;
    }

    /// Makes the node just added the parent of what follows; false when that is too deep.
    bool enter()
    {
        m_firstChildren.push_back(m_pending.size());
        return depth() <= kDeepest;
    }

    void leave()
    {
        const Tree::Range children = settleFrom(m_firstChildren.back());
        m_firstChildren.pop_back();
        m_pending.back().children = children;
    }

    size_t depth() const { return m_firstChildren.size(); }

    /// At depth 0, after the last node.
    void finish() { m_tree.document.children = settleFrom(0); }

private:
    /// Siblings wait until their parent ends, and then move into the tree side by side.
    Tree::Range settleFrom(size_t first)
    {
        const Tree::Range range{static_cast<uint32_t>(m_tree.nodes.size()),
                                static_cast<uint32_t>(m_pending.size() - first)};
        m_tree.nodes.insert(m_tree.nodes.end(), m_pending.begin() + first, m_pending.end());
        m_pending.resize(first);
        return range;
    }

    Tree& m_tree;
    std::vector<Tree::Node> m_pending;
    std::vector<size_t> m_firstChildren;
};

} // namespace XMLIO
