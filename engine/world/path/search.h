#pragma once

#include "engine/world/path/walk_grid.h"

namespace astar {

/// The A* search over cells. Which of several equally good routes it finds follows from the order of its neighbours
/// and of its heap; other clients walk the same ones, so neither may change.
class AStar {
public:
    static constexpr int kMostColumns = 320;
    static constexpr int kMostRows = 240;

    AStar();

    /// `route` runs from the first step to the target and cuts no corner. The start may be blocked. False, with
    /// `route` untouched, when there is none, when start and target are one cell and when the grid is too large.
    bool find(const AMap& map, Grid start, Grid target, Cells& route);

private:
    using NodeId = uint32_t;

    struct Node {
        int32_t cost = 0; ///< From the start.
        uint32_t heapIndex = 0;
        uint16_t stamp = 0; ///< Spares clearing the table: what earlier searches left is neither open nor closed.
        uint8_t step = 0;   ///< The one that led here.
    };

    /// The heap compares totals without looking at the nodes.
    struct Entry {
        int32_t total;
        NodeId node;
    };

    void advanceStamps();
    void siftUp(uint32_t index, Entry entry);
    NodeId pop();
    void traceBack(Grid start, Grid target, Cells& route) const;

    std::vector<Node> m_nodes;
    std::vector<Entry> m_heap; ///< Always of full size.
    uint32_t m_openCount = 0;
    uint16_t m_open = 0;
    uint16_t m_closed = 0;
};

} // namespace astar
