/*
 * Checks the integer and float geometry against values worked out by hand: rounding, cutting,
 * crossing, tiling, sines, colours, matrices and polygons.
 */
#include "engine/base/matrix.h"
#include "engine/base/polygon.h"

#include <gmock/gmock.h>

#include <climits>
#include <numbers>

using namespace Lorivane;
using testing::ElementsAre;

TEST(Geometry, ScalingAPointRoundsNegativesUpwards)
{
    CPOINT point(-3, 5);
    // Halves go up: -1.5 becomes -1 and 2.5 becomes 3.
    EXPECT_EQ(point *= 0.5f, CPOINT(-1, 3));
}

TEST(Geometry, CutGivesTheVisiblePartInViewAndTextureCoordinates)
{
    CRECT cut;
    FRECT uv;
    ASSERT_TRUE(CRECT(50, 120, 250, 220).Cut({100, 100, 300, 170}, cut, uv));
    // The overlap is (100, 120) to (250, 170), given relative to the view's corner (100, 100). Its
    // left edge lies 50 into a width of 200, hence 0.25, and its bottom 50 into a height of 100,
    // hence 0.5.
    EXPECT_EQ(cut, CRECT(0, 20, 150, 70));
    EXPECT_EQ(uv, FRECT(0.25f, 0, 1, 0.5f));
    // Rectangles that merely touch have no visible part.
    EXPECT_FALSE(CRECT(0, 0, 100, 100).Cut({100, 0, 200, 100}, cut, uv));
}

TEST(Geometry, SegmentsCross)
{
    EXPECT_TRUE(IsCross({0, 0}, {10, 10}, {0, 10}, {10, 0}));
    // An end lying on the inside of the other segment counts as a crossing, but two segments
    // meeting end to end, as in the fourth case, do not.
    EXPECT_TRUE(IsCross({0, 0}, {10, 10}, {5, 5}, {10, 0}));
    EXPECT_FALSE(IsCross({0, 0}, {10, 10}, {6, 4}, {10, 0}));
    EXPECT_FALSE(IsCross({0, 0}, {10, 10}, {10, 10}, {20, 0}));
    // Differences and products of such coordinates don't fit into 32 bits.
    EXPECT_TRUE(IsCross({INT_MIN, INT_MIN}, {INT_MAX, INT_MAX}, {INT_MIN, INT_MAX}, {INT_MAX, INT_MIN}));
}

TEST(Geometry, RectanglesAreFittedAndTiled)
{
    // The ratio is height to width: 0.5 gives 100 by 50, centred in the square.
    EXPECT_EQ(GetMaxRect({0, 0, 100, 100}, 0.5f), CRECT(0, 25, 100, 75));
    EXPECT_EQ(GetMaxRect({0, 0, 100, 100}, 2), CRECT(25, 0, 75, 100));

    std::vector<CRECT> tiles;
    // The area is 1000 by 150 and the tiles start from its own corner. 1000 splits into 512 and
    // 488, 150 into 128 and 22; the last tile of a row or column is cut to what is left.
    ASSERT_TRUE(PartitionRectToPower2({10, 10, 1010, 160}, tiles));
    EXPECT_THAT(tiles, ElementsAre(CRECT(0, 0, 512, 128), CRECT(512, 0, 1000, 128), CRECT(0, 128, 512, 150),
                                   CRECT(512, 128, 1000, 150)));
    EXPECT_FALSE(PartitionRectToPower2({}, tiles));
}

TEST(Geometry, TableSineHoldsForEveryTurn)
{
    // Goes past two full turns both ways, so that negative angles and those beyond 360 are brought
    // into the table's range.
    for (int degrees = -725; degrees < 725; ++degrees) {
        EXPECT_NEAR(QZSIN(degrees), std::sin(degrees * std::numbers::pi / 180), 1e-6);
        EXPECT_NEAR(QZCOS(degrees), std::cos(degrees * std::numbers::pi / 180), 1e-6);
    }
}

TEST(Color, ConvertsToVectorsAndBack)
{
    // 127.5 is cut down to 7F, yet each level must survive the way to a float and back without
    // losing one.
    EXPECT_EQ(QZCOLOR(QZVECTOR4{1, 0.5f, 0, 1}), 0xFFFF7F00);
    for (uint32_t level = 0; level < 256; ++level)
        EXPECT_EQ(QZCOLOR(QZCOLOR(level << 16 | 0x80000001).ToQZVECTOR4()), level << 16 | 0x80000001);
}

TEST(Matrix, AppliesLeftToRightAndInverts)
{
    QZMATRIX3 matrix = QZMATRIX3::rotation(std::numbers::pi_v<float> / 2, {10, 0}) * QZMATRIX3::scaling(2, 3);
    // This shift applies to the point before the rest: (6, 0) moves to (11, 0), turns around (10,
    // 0) to (10, 1) and is scaled to (20, 3).
    matrix.Translation(&matrix, 5, 0);
    EXPECT_LT(distance(matrix.transform({6, 0}), {20, 3}), 1e-4);

    QZMATRIX3 back;
    ASSERT_TRUE(matrix.inverse(&back));
    EXPECT_LT(distance(back.transform({20, 3}), {6, 0}), 1e-4);
    // A default matrix is not the identity, as it can't be inverted.
    EXPECT_FALSE(QZMATRIX3().inverse(&back));
}

TEST(Polygon, TrianglesCoverAConcavePolygonOfEitherWinding)
{
    std::vector<FPOINT> notched = {{0, 0}, {40, 0}, {40, 30}, {20, 10}, {0, 30}};
    for (int winding = 0; winding < 2; ++winding) {
        std::vector<TRIANGLE> triangles;
        ASSERT_TRUE(PolygonToTriangles::DecomPolygon(notched, triangles));
        float area = 0;
        for (const auto& [a, b, c] : triangles) {
            area += std::abs((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2;
            // (20, 20) lies in the notch. Together with the exact area of 800 this shows that the
            // triangles neither fill the notch nor leave a gap.
            EXPECT_FALSE(FPOINT(20, 20).isInTriangle(a, b, c));
        }
        EXPECT_EQ(area, 800);
        std::ranges::reverse(notched);
    }

    std::vector<TRIANGLE> triangles;
    EXPECT_FALSE(PolygonToTriangles::DecomPolygon({{0, 0}, {4000, 0}, {4000, 4000}, {0, 4000}}, triangles));
}

TEST(Polygon, IsClippedByARectangle)
{
    std::vector<FPOINT> clipped;
    RectClipPolygon::ClipPolygon({0, 0, 10, 10}, {{-5, 0}, {15, 0}, {-5, 20}}, clipped);
    // The slanted side x + y = 15 cuts the corner (10, 10) off at (10, 5) and (5, 10), so a
    // triangle becomes five points.
    EXPECT_THAT(clipped, testing::UnorderedElementsAre(FPOINT(0, 0), FPOINT(10, 0), FPOINT(10, 5), FPOINT(5, 10),
                                                       FPOINT(0, 10)));
    // The output still holds the points from before and must be emptied.
    RectClipPolygon::ClipPolygon({0, 0, 10, 10}, {{20, 0}, {30, 0}, {20, 10}}, clipped);
    EXPECT_TRUE(clipped.empty());
}
