/*
 * Calls small helper functions directly and compares their results with values worked out by hand,
 * for points near a segment and for numbers cut out of property text.
 */
#include "engine/particle/format/object_files.h"
#include "engine/particle/format/properties.h"

#include <gtest/gtest.h>

using namespace Lorivane;

namespace {

TEST(ParticleGeometry, MeasuresToTheNearestPointOfASegment)
{
    struct Case {
        LINE line;
        CPOINT point;
        float distance;
        bool liesOnIt;
    };
    const LINE slanted = {{0, 0}, {40, 40}};
    // Distance 0 is not enough for PtInLine, which is false at the far end point and in the middle
    // of the level line.
    const Case cases[] = {
        {slanted, {10, 10}, 0, true},
        {slanted, {22, 18}, std::sqrt(8.0f), true},
        {slanted, {30, 10}, std::sqrt(200.0f), false},
        {slanted, {40, 40}, 0, false},
        {slanted, {-3, -4}, 5, false},
        {slanted, {43, 44}, 5, false},
        {{{0, 0}, {40, 0}}, {20, 0}, 0, false},
        {{{1, 1}, {1, 1}}, {4, 5}, 5, false},
    };
    for (const auto& [line, point, distance, liesOnIt] : cases) {
        EXPECT_FLOAT_EQ(PointToLineMinDis(point, line), distance) << point.x << ", " << point.y;
        EXPECT_EQ(PtInLine(point, line), liesOnIt) << point.x << ", " << point.y;
    }
}

TEST(ParticleProperties, AKeyPointIsEightCellsOfFiveCharacters)
{
    // No blank parts the first two cells, so only their width separates 12345 from 67890.
    const PropertyMap properties = {{L"whole", L"1234567890   -3    4    5    6    7    8"}, {L"cut", L"    1   2"}};
    PATHPOINT key;
    EXPECT_TRUE(ReadProperty(properties, L"whole", key));
    EXPECT_FALSE(ReadProperty(properties, L"absent", key));
    EXPECT_EQ(key.position, POINT(12345, 67890));
    EXPECT_EQ(key.second, POINT(-3, 4));
    EXPECT_EQ(key.outgoing, POINT(7, 8));

    // The same key is read again, so the zeros show that absent cells overwrite the 7, 8 left from
    // before.
    EXPECT_TRUE(ReadProperty(properties, L"cut", key));
    EXPECT_EQ(key.position, POINT(1, 2));
    EXPECT_EQ(key.outgoing, POINT(0, 0));

    std::wstring cell = L"-1a2,b";
    // Minus, a and comma become blanks, while b, the sixth character, stays.
    EXPECT_EQ(ResetCell5Byte(cell), L" 1 2 b");
}

} // namespace
