/*
 * Checks the cell search, the test for a clear straight line and the finder that uses both,
 * against separate calculations or fixed answers. AStar must return the very same cells as
 * plainSearch, so the order of neighbours and the treatment of equal costs there are part of what
 * is expected. BoostSearch only tells whether a route exists and what the best one costs. Cells
 * are 16 pixels wide; the searches work in cells, the lines and PathFinder in pixels.
 */
#include "engine/world/path/path_finder.h"
#include "tests/engine/world/terrains.h"

#include <gmock/gmock.h>

using namespace astar;
using test::Terrain;

namespace {

/// The search as other clients do it, without any short cut: they must all walk the same routes.
std::optional<Cells> plainSearch(const AMap& map, Grid start, Grid target)
{
    // A node without a parent has not been reached. The start never gets one, since it is closed
    // first, and that ends the walk back from the target.
    struct Node {
        Grid cell;
        Node* parent = nullptr;
        int g = 0, f = 0;
        bool closed = false;
    };
    std::vector<Node> nodes(map.width() * map.height());
    const auto nodeOf = [&](Grid cell) { return &nodes[cell.x + cell.y * map.width()]; };
    std::vector<Node*> heap = {nodeOf(start)};
    heap[0]->cell = start;

    // Stops as soon as the target is reached, not when it is taken from the heap, so the route
    // need not be the cheapest.
    while (!heap.empty() && !nodeOf(target)->parent) {
        Node* const from = std::exchange(heap[0], heap.back());
        heap.pop_back();
        // Sifts the moved entry down. Of two equal children the right one is taken, and a child
        // equal to its parent does not rise; changing either could change the route.
        for (size_t at = 0, child = 1; child < heap.size(); at = child, child = 2 * at + 1) {
            child += child + 1 < heap.size() && heap[child + 1]->f <= heap[child]->f;
            if (heap[child]->f >= heap[at]->f)
                break;
            std::swap(heap[child], heap[at]);
        }
        // Must be set before the neighbours are tried, because around 4 is the cell itself.
        from->closed = true;
        for (int around = 0; around < 9; ++around) {
            // Goes row by row from the upper left: around 5 gives 5 % 3 - 1 = 1 and 5 / 3 - 1 = 0,
            // the cell to the right.
            const Grid cell{from->cell.x + around % 3 - 1, from->cell.y + around / 3 - 1};
            const auto cost = test::stepCost(map, from->cell, cell);
            // The cost is tested first, since cell may lie off the grid, where nodeOf would point
            // outside nodes.
            if (!cost || nodeOf(cell)->closed || (nodeOf(cell)->parent && from->g + *cost >= nodeOf(cell)->g))
                continue;
            // Has to come before the assignment below, which sets the parent and so marks the cell
            // as already in the heap.
            if (!nodeOf(cell)->parent)
                heap.push_back(nodeOf(cell));
            // The estimate added to g is five times the distance in whole cells: 3 across and 4
            // down give 5 * 5 = 25. The 1e-9 keeps a root just under a whole number from being cut
            // to one less.
            const int g = from->g + *cost;
            *nodeOf(cell) = {cell, from, g, g + 5 * int(std::hypot(cell.x - target.x, cell.y - target.y) + 1e-9)};
            for (size_t at = std::ranges::find(heap, nodeOf(cell)) - heap.begin();
                 at > 0 && heap[at]->f < heap[(at - 1) / 2]->f; at = (at - 1) / 2)
                std::swap(heap[at], heap[(at - 1) / 2]);
        }
    }
    Cells route;
    // The route ends with the target and leaves out the start.
    for (const Node* node = nodeOf(target); node->parent; node = node->parent)
        route.insert(route.begin(), node->cell);
    return route.empty() ? std::nullopt : std::optional(route);
}

TEST(PathSearch, FindsTheRoutesOfThePlainSearchWhichAreNearlyBoostsBest)
{
    AStar search;
    for (const auto kind : {Terrain::Noise, Terrain::Rooms, Terrain::HousesAndLakes}) {
        Terrain terrain(kind, 80, 64);
        const AMap map = terrain.grid();
        test::BoostSearch witness(map);
        for (int pair = 0; pair < 100; ++pair) {
            const Grid start = terrain.freeCell(), target = terrain.freeCell();
            if (start == target)
                continue;
            Cells route;
            const std::optional<int> best = witness.cost(start, target, 4.9f);
            ASSERT_EQ(search.find(map, start, target, route), best.has_value());
            ASSERT_TRUE(route == plainSearch(map, start, target).value_or(Cells()));

            // value() throws for a forbidden step, so the sum also shows that each step is
            // allowed. Without a route both sides are 0.
            int cost = 0;
            for (Grid at = start; const Grid next : route)
                cost += test::stepCost(map, std::exchange(at, next), next).value();
            EXPECT_LE(cost, 1.1 * best.value_or(0));
        }
    }
}

TEST(PathSearch, StaysRightWhenItsStampsWrap)
{
    const std::vector<uint8_t> cells(16);
    const AMap map(cells, 4, 4);
    AStar search;
    Cells route;
    for (int round = 0; round < 70'000; ++round) {
        // The long search comes in rounds 1, 32,768 and 65,535. If stamps repeat after 32,767
        // searches, it meets marks that the long search before it left in cells the short ones
        // need not touch.
        const int far = round % 32'767 == 1 ? 3 : 1;
        ASSERT_TRUE(search.find(map, {0, 0}, {far, far}, route));
        ASSERT_EQ(std::ssize(route), far);
    }
}

TEST(PathLine, IsClearExactlyWhenEachOfItsPixelsIs)
{
    Terrain terrain(Terrain::Noise, 20, 20);
    const AMap map = terrain.grid();
    int clearLines = 0;
    for (int line = 0; line < 50'000; ++line) {
        const int from[] = {terrain.below(360) - 20, terrain.below(360) - 20};
        const int way[] = {terrain.below(161) - 80, terrain.below(161) - 80};
        // Index of the longer axis, 0 for x and 1 for y; a tie goes to x.
        const int major = std::abs(way[0])<std::abs(way[1]), minor = 1 - major, sign = way[major]> 0 ? 1 : -1;
        int step = way[major] ? way[minor] * 65536 / way[major] : 0;
        step += step < 0;

        bool clear = true;
        // Fixed point with 16 fraction bits, started about half a pixel up so that the shift
        // rounds. A way of 4, 2 from 0, 0 has step 32768 and starts at 32767, which gives the rows
        // 0, 1, 1, 2.
        int at[] = {from[0], from[1]}, fixed = from[minor] * 65536 + (sign > 0 ? 0x7FFF : 0x8000);
        for (int count = std::abs(way[major]); count > 0; --count) {
            at[major] += sign;
            at[minor] = (fixed += sign * step) >> 16;
            // The starting pixel is not tested. Division cuts towards zero, so pixels -15 to -1
            // count as cell 0 and -16 is the first in cell -1.
            clear &= map.walkable(at[0] / 16, at[1] / 16);
        }
        ASSERT_EQ(map.isLineClear(from[0], from[1], from[0] + way[0], from[1] + way[1]), clear) << line;
        clearLines += clear;
    }
    // Makes sure that clear lines were really among those compared.
    EXPECT_GT(clearLines, 5000);
}

/// 40 x 4 cells, with a wall in column 2 that is open in the last row.
struct PathFinding : testing::Test {
    PathFinding()
    {
        maze[2] = maze[42] = maze[82] = 1;
        finder.grid = AMap(maze, 40, 4);
        finder.grid.setWalkMask(1);
    }

    std::string waypoints() const
    {
        std::ostringstream text;
        for (const Point& point : points)
            text << point.x << ',' << point.y << ' ';
        return text.str();
    }

    std::vector<uint8_t> maze = std::vector<uint8_t>(160);
    PathFinder finder;
    Cells cells;
    Path points;
};

TEST_F(PathFinding, AnswersWithFewStraightPieces)
{
    using enum FindResult;
    // Routes round the wall bend at cell centres: column 3 gives 3 * 16 + 8 = 56. A range shortens
    // the last piece only, and there by whole cells: 40 pixels take two cells off 632, which
    // leaves 600.
    const struct {
        const char* name;
        Point from;
        int x, y, smoothLimit, range;
        FindResult result;
        const char* waypoints;
    } cases[] = {
        {"straight", {100.4f, 50.6f}, 300, 50, 0, 0, Found, "300,50 "},
        {"straight and short", {100, 8}, 200, 8, 0, 40, Found, "160,8 "},
        {"within range", {100, 8}, 200, 8, 0, 150, InRange, ""},
        {"same pixel", {99.6f, 8}, 100, 8, 0, 0, SamePixel, ""},
        {"round the wall, to the middle of the cell", {24, 8}, 50, 3, 0, 0, Found, "24,56 56,56 56,8 "},
        {"only the last piece is shortened", {24, 8}, 50, 3, 0, 400, Found, "24,56 56,56 "},
        {"out of a wall", {40, 8}, 8, 8, 0, 0, Found, "24,8 8,8 "},
        {"into a wall", {8, 8}, 40, 8, 1, 0, NoRoute, "-1,-1 "},
        {"own cell without the straight line", {3, 3}, 9, 9, 1, 0, NoRoute, "-1,-1 "},
        {"from off the grid", {-500, 9000}, 8, 8, 0, 0, NoRoute, "-1,-1 "},
        {"to nowhere", {8, 8}, INT32_MAX, INT32_MIN, 0, 0, NoRoute, "-1,-1 "},
        {"long and short", {24, 8}, 632, 56, 0, 40, Found, "24,56 600,56 "},
        {"long, to the last bend", {24, 8}, 632, 56, 0, 5000, Found, "24,56 "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // A mark that shows whether points was touched: it survives NoRoute, while InRange and
        // SamePixel leave the list empty.
        points = {{-1, -1}};
        EXPECT_EQ(finder.find(c.from, c.x, c.y, c.smoothLimit, cells, points, c.range), c.result);
        EXPECT_EQ(waypoints(), c.waypoints);
    }
}

TEST_F(PathFinding, SmoothsALongRouteInPieces)
{
    Cells whole;
    // The route has 3 cells down and 38 to the right, 41 in all. The limit of 10 uses up 3 down
    // and 7 right, to column 8 at 8 * 16 + 8 = 136, and leaves 31 in cells for the next call.
    finder.find({24, 8}, 632, 56, 10, cells, points, 0, &whole);
    EXPECT_THAT(points, testing::ElementsAre(Point{24, 56, 0, 0, 48}, Point{136, 56, 0, 112, 0}));
    EXPECT_EQ(whole.size(), 41u);
    EXPECT_EQ(cells.size(), 31u);

    points.clear();
    finder.smoothness2({136, 56}, cells, 10, points);
    EXPECT_EQ(waypoints(), "296,56 ");
}

TEST_F(PathFinding, SearchesNeitherBeyondItsBoundsNorOnAnOversizedGrid)
{
    // The lower bound of 3 shuts out row 3, the only one where the wall is open.
    finder.grid.setBounds({-5, -5}, {99, 3});
    EXPECT_EQ(finder.find({24, 8}, 56, 8, 0, cells, points), FindResult::NoRoute);

    const std::vector<uint8_t> wide(3210);
    finder.grid = AMap(wide, 321, 10);
    EXPECT_EQ(finder.find({8, 8}, 100, 100, 1, cells, points), FindResult::NoRoute);
    // With limit 0 the clear straight line is accepted, so no search of the large grid is needed.
    EXPECT_EQ(finder.find({8, 8}, 100, 100, 0, cells, points), FindResult::Found);
}

} // namespace
