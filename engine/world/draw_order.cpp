/*
 * Sorts the things of a layer so that whatever is behind is drawn first. Dump lists the entries in
 * the order of the last call, links each overlapping pair for which IsBehind gives an answer, and
 * then repeatedly places a node that waits for nothing. The resulting ranks are stored by id for
 * the next call, which keeps unrelated things from changing places between frames. An id left out
 * of one call counts as new in the next.
 */
#include "engine/world/draw_order.h"

#include <algorithm>

namespace Lorivane {
namespace {

struct Interval {
    int from, to;

    bool nestsWith(Interval other) const
    {
        return (from < other.from && to > other.to) || (from >= other.from && to <= other.to);
    }
    bool precedes(Interval other) const { return from < other.from && to < other.to; }
};

// When the spans nest on one axis only, a shift along the other decides; otherwise sortY does.
// With u spans [0, 10] and [2, 8] and v spans [0, 4] and [2, 6], u nests and v puts `a` behind.
bool isBehindOverlapping(const SortBaseRectType& a, const SortBaseRectType& b)
{
    const Interval au{a.base.left, a.base.right}, av{a.base.top, a.base.bottom};
    const Interval bu{b.base.left, b.base.right}, bv{b.base.top, b.base.bottom};
    const bool uNested = au.nestsWith(bu);
    if (uNested != av.nestsWith(bv)) {
        const Interval own = uNested ? av : au, other = uNested ? bv : bu;
        if (own.precedes(other) || other.precedes(own))
            return own.precedes(other);
    }
    return a.sortY < b.sortY;
}

} // namespace

bool SortBaseRectType::IsBehind(const SortBaseRectType& other) const
{
    const CRECT &a = base, &b = other.base;
    // Equal foot lines give no relation, even when sortY differs.
    if (a == b || !IsRectCross(box, other.box))
        return false;
    if (a.bottom <= b.top)
        return a.left <= b.right;
    if (a.right <= b.left)
        return a.top <= b.bottom;
    // Here `a` ends before `b` on neither axis; the first two tests rule out that it starts beyond
    // the end of `b`.
    return a.top < b.bottom && a.left < b.right && isBehindOverlapping(*this, other);
}

SortBaseRectType footLineRecord(CPOINT leftEnd, CPOINT rightEnd, const CRECT& box, int sortY)
{
    CPOINT left, right;
    TransToDiamondRadix(leftEnd.x, leftEnd.y, left);
    TransToDiamondRadix(rightEnd.x, rightEnd.y, right);
    return {{left.x, right.y, right.x, left.y}, box, sortY};
}

bool RectTopologyList::Dump(std::vector<TopologySortBase>& entries, bool sort)
{
    listInLastOrder(entries);
    if (sort)
        relate();
    const bool withoutCycles = RectTopologySort(entries);

    m_lastRanks.clear();
    for (const TopologySortBase& entry : entries)
        m_lastRanks.emplace_back(entry.id, m_lastRanks.size());
    std::ranges::sort(m_lastRanks);
    return withoutCycles;
}

void RectTopologyList::listInLastOrder(const std::vector<TopologySortBase>& entries)
{
    m_nodes.clear();
    m_edges.clear();
    for (const TopologySortBase& entry : entries) {
        const auto last = std::ranges::lower_bound(m_lastRanks, std::pair(entry.id, size_t{0}));
        const bool known = last != m_lastRanks.end() && last->first == entry.id;
        // New ids rank above all old ones: with old ranks 0 to 2, a new entry at index 1 gets 3 +
        // 1 = 4.
        m_nodes.push_back({entry, known ? last->second : m_lastRanks.size() + m_nodes.size()});
    }
    std::ranges::sort(m_nodes, {}, &Node::rank);
}

// Finding all relations anew is quicker than keeping them up to date while a crowd walks.
void RectTopologyList::relate()
{
    m_boxes.clear();
    for (const Node& node : m_nodes)
        m_boxes.emplace_back(node.entry.record.box, static_cast<int>(m_boxes.size()));
    std::ranges::sort(m_boxes, {}, [](const auto& box) { return box.first.left; });

    for (auto one = m_boxes.begin(); one != m_boxes.end(); ++one) {
        // The boxes are sorted by left edge, so the first one that starts at or beyond this right
        // edge ends the search.
        for (auto other = one + 1; other != m_boxes.end() && other->first.left < one->first.right; ++other) {
            // Testing in node order lets the last order win if each should count as behind the
            // other.
            const auto [earlier, later] = std::minmax(one->second, other->second);
            const SortBaseRectType &a = m_nodes[earlier].entry.record, &b = m_nodes[later].entry.record;
            if (a.IsBehind(b))
                link(earlier, later);
            else if (b.IsBehind(a))
                link(later, earlier);
        }
    }
}

void RectTopologyList::link(int behind, int front)
{
    // The new edge becomes the head of the node's list and points to the old head. Indices, unlike
    // pointers, stay valid when m_edges grows.
    m_edges.push_back({front, std::exchange(m_nodes[behind].firstEdge, static_cast<int>(m_edges.size()))});
    ++m_nodes[front].waitsFor;
}

bool RectTopologyList::RectTopologySort(std::vector<TopologySortBase>& sorted)
{
    bool withoutCycles = true;
    auto firstOpen = m_nodes.begin();
    for (TopologySortBase& place : sorted) {
        firstOpen = std::ranges::find(firstOpen, m_nodes.end(), false, &Node::placed);
        auto taken = firstOpen;
        // Stops at the first open node that waits for nothing. In a cycle there may be none; then
        // the one that waits for the fewest is taken, and the result turns false.
        for (auto node = firstOpen; node != m_nodes.end() && taken->waitsFor > 0; ++node)
            if (!node->placed && node->waitsFor < taken->waitsFor)
                taken = node;

        withoutCycles &= taken->waitsFor == 0;
        taken->placed = true;
        for (int edge = taken->firstEdge; edge != kNone; edge = m_edges[edge].next)
            --m_nodes[m_edges[edge].front].waitsFor;
        place = taken->entry;
    }
    return withoutCycles;
}

} // namespace Lorivane
