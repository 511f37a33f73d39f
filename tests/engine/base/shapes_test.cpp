/*
 * Asks polygons and circles whether a point is inside, how far away it is, and what they look like
 * when grown.
 */
#include "engine/render/hit_shapes.h"

#include <gmock/gmock.h>

using namespace Lorivane;

TEST(HitShapes, AConcavePolygonKnowsItsInsideAndItsEdges)
{
    const QZPolygon notched({{0, 0}, {40, 0}, {40, 30}, {20, 10}, {0, 30}});
    EXPECT_TRUE(notched.IsPointIn(20, 5));
    EXPECT_TRUE(notched.IsPointIn(38, 25));
    EXPECT_FALSE(notched.IsPointIn(20, 20));
    EXPECT_FALSE(notched.IsPointIn(-1, 5));
    // Distance is measured to the outline even from inside: the top edge is 4 away, the notch 6.
    // From (43, -4) the corner (40, 0) is 3 and 4 away, hence 5.
    EXPECT_FLOAT_EQ(notched.DistanceTo(20, 4), 4);
    EXPECT_FLOAT_EQ(notched.DistanceTo(43, -4), 5);
    EXPECT_FLOAT_EQ(QZPolygon({{3, 4}}).DistanceTo(0, 0), 5);
}

TEST(HitShapes, GrowOutwardsWhateverTheirWinding)
{
    // (5, 0) lies on a straight side, where growing has no corner to work with. Further points in
    // the result are allowed.
    QZPolygon square({{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}});
    for (int winding = 0; winding < 2; ++winding) {
        const auto grown = square.Extension(3);
        EXPECT_THAT(static_cast<QZPolygon&>(*grown).vertices,
                    testing::IsSupersetOf({CPOINT(-3, -3), CPOINT(13, -3), CPOINT(13, 13), CPOINT(-3, 13)}));
        std::ranges::reverse(square.vertices);
    }

    const QZCircle circle({0, 0}, 5);
    // (3, 4) is exactly 5 from the centre, and the rim doesn't count as inside.
    EXPECT_FALSE(circle.IsPointIn(3, 4));
    EXPECT_TRUE(circle.Extension(1)->IsPointIn(3, 4));
}
