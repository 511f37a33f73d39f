#pragma once

#include "engine/base/geometry.h"

#include <utility>
#include <vector>

namespace Lorivane {

class Renderable;

/// Where something stands on the slanted ground.
struct SortBaseRectType {
    CRECT base;    ///< The foot line in diamond coordinates.
    CRECT box;     ///< Map pixels. Two things are only ordered when their boxes overlap.
    int sortY = 0; ///< Decides where the geometry cannot; smaller is farther.

    /// Whether this has to be drawn first. It may be false both ways.
    bool IsBehind(const SortBaseRectType& other) const;
};

/// The record of something that stands on the line between two map points.
SortBaseRectType footLineRecord(CPOINT leftEnd, CPOINT rightEnd, const CRECT& box, int sortY);

struct TopologySortBase {
    uint32_t id = 0; ///< Unique in one call, and the same in every frame.
    Renderable* payload = nullptr;
    SortBaseRectType record;
};

/// Puts the things of one layer into the order in which nearer ones cover farther ones.
class RectTopologyList {
public:
    /// What is not related keeps the order of the last call, and what is new follows in the order given. False when
    /// a cycle had to be broken. Allocates only while the layer grows.
    bool Dump(std::vector<TopologySortBase>& entries, bool sort);

private:
    static constexpr int kNone = -1;

    struct Node {
        TopologySortBase entry;
        size_t rank = 0;
        int waitsFor = 0; ///< Nodes behind it that have no place yet.
        int firstEdge = kNone;
        bool placed = false;
    };

    /// Leads to a node in front.
    struct Edge {
        int front;
        int next;
    };

    void listInLastOrder(const std::vector<TopologySortBase>& entries);
    void relate();
    void link(int behind, int front);
    bool RectTopologySort(std::vector<TopologySortBase>& sorted);

    std::vector<std::pair<uint32_t, size_t>> m_lastRanks; ///< By id.
    std::vector<Node> m_nodes;
    std::vector<Edge> m_edges;
    std::vector<std::pair<CRECT, int>> m_boxes; ///< With their nodes, from left to right.
};

} // namespace Lorivane
