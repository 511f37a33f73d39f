/*
 * Finds a route between two cells with node and heap tables that are allocated once and reused.
 * Each round takes the open node with the lowest total off a binary heap, closes it and offers its
 * cost to the legal neighbours, until the target is touched or the heap runs dry. The step number
 * kept in each node then leads back to the start. Nodes and heap entries refer to each other, so
 * whatever moves an entry must also write `heapIndex`.
 */
#include "engine/world/path/search.h"

#include <algorithm>
#include <bit>
#include <limits>

namespace astar {
namespace {

constexpr int kStraightCost = 5;
constexpr int kDiagonalCost = 7;

struct Step {
    int dx, dy, cost;
};

// A step's index is also its bit in `legalSteps` and the number stored in `Node::step`, so all
// three must agree.
constexpr Step kSteps[] = {{-1, -1, kDiagonalCost}, {0, -1, kStraightCost}, {1, -1, kDiagonalCost},
                           {-1, 0, kStraightCost},  {1, 0, kStraightCost},  {-1, 1, kDiagonalCost},
                           {0, 1, kStraightCost},   {1, 1, kDiagonalCost}};

// Rows lie 320 apart whatever the map's width, so `%` and `/` undo it: (3, 2) gives 643.
constexpr uint32_t idOf(int x, int y)
{
    return x + y * AStar::kMostColumns;
}

/// Bit i is set when `kSteps[i]` may be taken.
unsigned legalSteps(const AMap& map, int x, int y)
{
    const bool up = map.walkable(x, y - 1), down = map.walkable(x, y + 1);
    const bool left = map.walkable(x - 1, y), right = map.walkable(x + 1, y);
    return (up & left & map.walkable(x - 1, y - 1)) | up << 1 | (up & right & map.walkable(x + 1, y - 1)) << 2 |
           left << 3 | right << 4 | (down & left & map.walkable(x - 1, y + 1)) << 5 | down << 6 |
           (down & right & map.walkable(x + 1, y + 1)) << 7;
}

// The distance is cut to a whole number before it is multiplied: 2 across and 1 down give 2.23,
// then 2, then 10.
int estimate(int dx, int dy)
{
    return kStraightCost * static_cast<int>(std::sqrt(static_cast<float>(dx * dx + dy * dy)));
}

} // namespace

AStar::AStar() : m_nodes(kMostColumns * kMostRows), m_heap(m_nodes.size()) {}

bool AStar::find(const AMap& grid, Grid start, Grid target, Cells& route)
{
    // A copy, so that the compiler needn't fear for it at every write to a node.
    const AMap map = grid;
    if (map.width() > kMostColumns || map.height() > kMostRows || !map.contains(start) ||
        !map.walkable(target.x, target.y) || start == target)
        return false;

    advanceStamps();
    const uint16_t open = m_open, closed = m_closed;
    const NodeId goal = idOf(target.x, target.y);
    m_nodes[idOf(start.x, start.y)].cost = 0;
    m_heap[0] = {0, idOf(start.x, start.y)};
    m_openCount = 1;

    while (m_openCount > 0) {
        const NodeId current = pop();
        m_nodes[current].stamp = closed;
        const int x = current % kMostColumns, y = current / kMostColumns;
        const int costSoFar = m_nodes[current].cost;

        for (unsigned steps = legalSteps(map, x, y); steps != 0; steps &= steps - 1) {
            const uint8_t number = std::countr_zero(steps);
            const Step& step = kSteps[number];
            const NodeId id = idOf(x + step.dx, y + step.dy);
            Node& node = m_nodes[id];
            const int cost = costSoFar + step.cost;
            const bool isOpen = node.stamp == open;
            // At equal cost the earlier way in is kept.
            if ((node.stamp == closed) | (isOpen & (cost >= node.cost)))
                continue;

            node.cost = cost;
            node.step = number;
            node.stamp = open;
            // The target ends the search when first touched, not when popped, so it never enters
            // the heap.
            if (id == goal) {
                traceBack(start, target, route);
                return true;
            }
            // An open node gets here only with a lower cost and its estimate is unchanged, so
            // moving it up from its present place is enough.
            siftUp(isOpen ? node.heapIndex : m_openCount++,
                   {cost + estimate(target.x - x - step.dx, target.y - y - step.dy), id});
        }
    }
    return false;
}

void AStar::advanceStamps()
{
    // Searches use the stamps 1 and 2, then 3 and 4, up to 65533 and 65534; then the nodes are
    // wiped and it starts over at 1. The 0 stays free for untouched nodes.
    if (m_closed >= std::numeric_limits<uint16_t>::max() - 1) {
        std::ranges::fill(m_nodes, Node());
        m_closed = 0;
    }
    m_open = m_closed + 1;
    m_closed += 2;
}

inline void AStar::siftUp(uint32_t index, Entry entry)
{
    while (index > 0) {
        const uint32_t parent = (index - 1) / 2;
        if (entry.total >= m_heap[parent].total)
            break;
        m_heap[index] = m_heap[parent];
        m_nodes[m_heap[index].node].heapIndex = index;
        index = parent;
    }
    m_heap[index] = entry;
    m_nodes[entry.node].heapIndex = index;
}

inline AStar::NodeId AStar::pop()
{
    const NodeId root = m_heap[0].node;
    const uint32_t count = --m_openCount;
    const Entry sinking = m_heap[count];
    // The place it leaves may be the right child of the last parent, which must then lose.
    m_heap[count].total = std::numeric_limits<int32_t>::max();

    uint32_t index = 0;
    // Of two equal children the right one rises, and an entry equal to its smaller child stays
    // put. Both settle ties between routes.
    for (uint32_t child = 1; child < count; child = 2 * index + 1) {
        child += m_heap[child + 1].total <= m_heap[child].total;
        if (m_heap[child].total >= sinking.total)
            break;
        m_heap[index] = m_heap[child];
        m_nodes[m_heap[index].node].heapIndex = index;
        index = child;
    }
    m_heap[index] = sinking;
    m_nodes[sinking.node].heapIndex = index;
    return root;
}

void AStar::traceBack(Grid start, Grid target, Cells& route) const
{
    route.clear();
    for (Grid cell = target; cell != start;) {
        route.push_back(cell);
        const Step& step = kSteps[m_nodes[idOf(cell.x, cell.y)].step];
        cell = {cell.x - step.dx, cell.y - step.dy};
    }
    std::ranges::reverse(route);
}

} // namespace astar
