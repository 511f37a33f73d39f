/*
 * Compares the engine's PathFinder with a search built on Boost, over three kinds of terrain at
 * the largest size. searchPairs first collects pairs of cells and then times whichever search it
 * is given, so both go through the same steps.
 */
#include "engine/world/path/path_finder.h"
#include "tests/engine/world/terrains.h"

#include <benchmark/benchmark.h>

using namespace astar;
using test::Terrain;

namespace {

/// Searches between the same 300 pairs of connected cells, in turn, on the largest grid.
template <class Search>
void searchPairs(benchmark::State& state, Terrain& terrain, Search search)
{
    std::vector<std::pair<Grid, Grid>> pairs;
    AStar judge;
    // Draws random free cells until 300 pairs have a route, by the judgement of a separate AStar.
    // Pairs without one are dropped, and a terrain with no connected cells would keep this running
    // forever.
    for (Cells route; pairs.size() < 300;)
        if (const Grid start = terrain.freeCell(), target = terrain.freeCell();
            judge.find(terrain.grid(), start, target, route))
            pairs.emplace_back(start, target);

    // One batch counts as 300 iterations, so the reported time is that of a single search.
    while (state.KeepRunningBatch(pairs.size()))
        for (const auto& [start, target] : pairs)
            benchmark::DoNotOptimize(search(start, target));
}

Terrain largest(Terrain::Kind kind)
{
    return {kind, AStar::kMostColumns, AStar::kMostRows};
}

/// Smoothing included.
void pathSearch(benchmark::State& state, Terrain::Kind kind)
{
    Terrain terrain = largest(kind);
    PathFinder finder;
    finder.grid = terrain.grid();
    // Kept outside the search, so that successive calls can reuse their storage.
    Cells cells;
    Path points;
    searchPairs(state, terrain, [&](Grid start, Grid target) {
        // Cells are 16 units wide and the search takes points, so each cell is given by its
        // centre: cell (3, 5) becomes (56, 88).
        return finder.find({start.x * 16.0f + 8, start.y * 16.0f + 8}, target.x * 16 + 8, target.y * 16 + 8, 0, cells,
                           points);
    });
}

void pathSearchOfBoost(benchmark::State& state, Terrain::Kind kind)
{
    Terrain terrain = largest(kind);
    test::BoostSearch search(terrain.grid());
    searchPairs(state, terrain, [&](Grid start, Grid target) { return search.cost(start, target, 5); });
}

BENCHMARK_CAPTURE(pathSearch, noise, Terrain::Noise);
BENCHMARK_CAPTURE(pathSearchOfBoost, noise, Terrain::Noise);
BENCHMARK_CAPTURE(pathSearch, rooms, Terrain::Rooms);
BENCHMARK_CAPTURE(pathSearchOfBoost, rooms, Terrain::Rooms);
BENCHMARK_CAPTURE(pathSearch, housesAndLakes, Terrain::HousesAndLakes);
BENCHMARK_CAPTURE(pathSearchOfBoost, housesAndLakes, Terrain::HousesAndLakes);

} // namespace
