/*
 * Makes repeatable mazes and offers a second, independent path search to compare results with.
 * Terrain fills a cell array from a fixed seed and turns it into an astar::AMap; stepCost defines
 * which steps are allowed and what they cost. BoostSearch builds a graph from these steps once and
 * can then be asked for the cheapest cost between many pairs of cells. Its answers are comparable
 * with another search only as long as both follow the rules in stepCost.
 */
#pragma once

#include "engine/world/path/walk_grid.h"

#include <boost/graph/astar_search.hpp>
#include <boost/graph/compressed_sparse_row_graph.hpp>
#include <optional>
#include <random>

namespace test {

/// A made-up maze, always the same for a kind and a size. Walls are 1.
struct Terrain {
    enum Kind { Noise, Rooms, HousesAndLakes };

    Terrain(Kind kind, int width, int height) : width(width), height(height), cells(width * height)
    {
        // Noise makes about a quarter of the cells walls. Rooms get a wall on every sixteenth row
        // and column. HousesAndLakes starts out empty and is filled by the last loop.
        constexpr int kRoom = 16;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                at(x, y) = kind == Noise ? below(4) == 0 : kind == Rooms && (x % kRoom == 0 || y % kRoom == 0);
        // Opens a door in the upper and the left wall of each whole room, which joins it to its
        // neighbours there. The offset runs from 1 to 15, so a door never falls on a corner where
        // walls cross.
        for (int y = 0; kind == Rooms && y + kRoom <= height; y += kRoom)
            for (int x = 0; x + kRoom <= width; x += kRoom)
                at(x + 1 + below(kRoom - 1), y) = at(x, y + 1 + below(kRoom - 1)) = 0;
        // A map of 64 by 48 gets 3072 / 400 = 7 blocks, of which the first is a lake.
        for (int count = 0; kind == HousesAndLakes && count < width * height / 400; ++count)
            addBlock(count % 12 == 0);
    }

    astar::AMap grid() const
    {
        astar::AMap map(cells, width, height);
        map.setWalkMask(1);
        return map;
    }

    // Draws again until it meets a free cell, so the maze must have one. Each call moves the
    // random sequence on.
    astar::Grid freeCell()
    {
        const astar::Grid cell{below(width), below(height)};
        return at(cell.x, cell.y) ? freeCell() : cell;
    }

    // Takes the remainder by hand, because the results of the standard distributions may differ
    // between libraries while those of mt19937 don't. The limit must be above 0.
    int below(int limit) { return random() % limit; }
    uint8_t& at(int x, int y) { return cells[x + y * width]; }

    void addBlock(bool isLake)
    {
        // Houses are squares with sides of 4 to 10 cells; lakes are discs with a radius of 8 to
        // 17. Both are cut off at the edges of the map.
        const int centreX = below(width), centreY = below(height), radius = isLake ? 8 + below(10) : 2 + below(4);
        // Cells are only ever added with |=, so the corners of a lake's box don't wipe out a house
        // that is already there.
        for (int y = std::max(centreY - radius, 0); y < std::min(centreY + radius, height); ++y)
            for (int x = std::max(centreX - radius, 0); x < std::min(centreX + radius, width); ++x)
                at(x, y) |= !isLake || std::hypot(x - centreX, y - centreY) < radius;
    }

    int width;
    int height;
    std::vector<uint8_t> cells;
    std::mt19937 random{1};
};

/// The cost of a step to a neighbour; nothing when it may not be taken.
inline std::optional<int> stepCost(const astar::AMap& map, astar::Grid from, astar::Grid to)
{
    // Outside the map, walkable has to say no, since the graph is built by trying all neighbours
    // of the border cells too.
    if (from == to || std::abs(to.x - from.x) > 1 || std::abs(to.y - from.y) > 1 || !map.walkable(to.x, to.y))
        return {};
    if (from.x == to.x || from.y == to.y)
        return 5;
    // A diagonal step needs both cells beside it free, so no path cuts a corner. The costs 7 and 5
    // stand in for the square root of 2, as 7 / 5 is 1.4.
    return map.walkable(from.x, to.y) && map.walkable(to.x, from.y) ? std::optional(7) : std::nullopt;
}

/// Boost's A* on a graph of the same steps, built beforehand.
class BoostSearch {
public:
    explicit BoostSearch(const astar::AMap& map)
        : m_width(map.width()), m_costs(map.width() * map.height()), m_totals(m_costs), m_parents(m_costs.size()),
          m_colours(m_costs.size())
    {
        std::vector<std::pair<unsigned, unsigned>> edges;
        std::vector<int> weights;
        // Going row by row yields the edges in rising order of their source vertex, which
        // edges_are_sorted demands. The number around maps 0 to 8 onto the offsets (-1, -1) to (1,
        // 1); 4 is the cell itself, which stepCost refuses.
        for (int y = 0; y < map.height(); ++y)
            for (int x = 0; x < map.width(); ++x)
                for (int around = 0; around < 9; ++around)
                    if (const astar::Grid to{x + around % 3 - 1, y + around / 3 - 1};
                        const auto cost = stepCost(map, {x, y}, to)) {
                        edges.emplace_back(vertex({x, y}), vertex(to));
                        weights.push_back(*cost);
                    }
        m_graph = Graph(boost::edges_are_sorted, edges.begin(), edges.end(), weights.begin(), m_costs.size());
    }

    /// `pull` is what a cell of the straight distance is reckoned to cost. Below 4.95 the answer is the best.
    std::optional<int> cost(astar::Grid start, astar::Grid target, float pull)
    {
        // The subtraction is unsigned and wraps, but storing it in an int brings back the negative
        // distance. For 3 by 4 cells and a pull of 4.5 this gives 22, below the true cost of 26.
        // The bound of 4.95 is 7 divided by the square root of 2, the price per cell of a
        // diagonal.
        const auto estimate = [&](unsigned at) {
            const int dx = at % m_width - target.x, dy = at / m_width - target.y;
            return static_cast<int>(pull * static_cast<int>(std::sqrt(static_cast<float>(dx * dx + dy * dy))));
        };
        try {
            // Boost resets these arrays for all vertices at the start of a search, so they can be
            // reused from one call to the next.
            boost::astar_search(m_graph, vertex(start), estimate,
                                boost::weight_map(get(boost::edge_bundle, m_graph))
                                    .distance_map(m_costs.data())
                                    .rank_map(m_totals.data())
                                    .predecessor_map(m_parents.data())
                                    .color_map(m_colours.data())
                                    .visitor(Stop{{}, vertex(target)}));
        } catch (const Stop&) {
            // The goal's cost is final once it is taken from the queue. If the queue runs empty
            // instead, the goal can't be reached and nothing is returned.
            return m_costs[vertex(target)];
        }
        return {};
    }

private:
    using Graph =
        boost::compressed_sparse_row_graph<boost::directedS, boost::no_property, int, boost::no_property, unsigned>;

    // Boost offers no other way to end a search early, so the visitor throws a copy of itself when
    // the goal comes up.
    struct Stop : boost::default_astar_visitor {
        void examine_vertex(unsigned at, const Graph&) const
        {
            if (at == goal)
                throw *this;
        }
        unsigned goal;
    };

    unsigned vertex(astar::Grid cell) const { return cell.x + cell.y * m_width; }

    int m_width;
    Graph m_graph;
    // m_totals is copied from m_costs and the other arrays take their size from it, so m_costs has
    // to be declared before them.
    std::vector<int> m_costs;
    std::vector<int> m_totals;
    std::vector<unsigned> m_parents;
    std::vector<boost::default_color_type> m_colours;
};

} // namespace test
