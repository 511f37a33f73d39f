/*
 * Writes a role to the wire by hand, with nearly every field holding its own position, reads it
 * back as RoleDetail and checks where mainCharacterOf() puts each number. A field that is read in
 * the wrong order or stored in the wrong place thus shows up as a wrong number. The end of the
 * test checks single conversions, those of shapes and of fractions.
 */
#include "game/role/data/attributes.h"
#include "game/role/data/main_character_data.h"
#include "tests/game/fixture/in_world.h"

#include <cmath>

namespace {

using namespace kestal::gsp;
using namespace testing;

using RoleRecord = test::InWorld;

TEST_F(RoleRecord, EachFieldOfTheRoleFindsItsPlace)
{
    enterWorld();

    // Every number is its field's position on the wire, and the five basic ones are 461 to 465.
    GNET::OctetsStream wire;
    // The type has to follow the position, or all later fields would shift. Position 25 goes out
    // as 0.25f and must come back as 25 hundredths; position 70 goes out as the signed byte -70.
    const auto numbers = [&](int first, int last) {
        for (int position = first; position <= last; ++position) {
            if (position == 25 || position == 27 || position == 29 || position == 33)
                wire << static_cast<float>(position) / 100;
            else if (position == 1 || position == 7 || (position >= 53 && position <= 55) || position == 67)
                wire << int64_t{position};
            else
                position >= 68 && position <= 70 ? wire << static_cast<int8_t>(-position) : wire << position;
        }
    };
    numbers(1, 1);
    wire << std::wstring(L"Ann") << 3 << 11;
    numbers(5, 45);
    // These five short numbers together are position 46, so the count goes on with 47.
    wire << int16_t{461} << int16_t{462} << int16_t{463} << int16_t{464} << int16_t{465};
    numbers(47, 58);
    // Positions 59 to 64 take up these six bytes.
    wire.append(base::Bytes(6));
    numbers(65, 71);
    RoleDetail role;
    wire >> role;

    const stMainCharacterData data = mainCharacterOf(role);
    // From the attribute's id to the position it must come from. The maps are compared whole, so
    // an attribute too many fails as well.
    const std::map<int, int> expected = {
        {10, 461},  {20, 462},  {30, 463},  {40, 464},  {50, 465},  {60, 8},    {70, 11},   {80, 16},
        {100, 17},  {110, 15},  {120, 19},  {130, 18},  {140, 10},  {150, 12},  {160, 14},  {170, 13},
        {220, 25},  {440, 34},  {450, 36},  {490, 3},   {500, 47},  {610, 38},  {620, 35},  {630, 37},
        {640, 9},   {660, 51},  {810, 20},  {820, 21},  {850, 49},  {860, 52},  {930, 27},  {950, 40},
        {970, 39},  {1140, 43}, {1230, 22}, {1240, 23}, {1250, 24}, {1260, 26}, {1300, 30}, {1310, 31},
        {1370, 65}, {1380, 66}, {1410, 41}, {1420, 42}, {1560, 29}, {1570, 28}, {1700, 32}, {1750, 33}};
    EXPECT_EQ(data.attributes, expected);
    EXPECT_EQ(data.strName + L" of " + data.schoolName, L"Ann of White Crane");
    EXPECT_THAT((std::vector<int64_t>{data.roleid, data.TitleID, data.servantid, data.exp, data.fightpet, data.showpet,
                                      data.masterid, data.roleflag, data.footprint, data.nexp}),
                ElementsAre(1, 6, 48, 53, 56, 57, 67, -70, 71, 50 * 3 * 3));

    // In these rows 3 gains 1'010'100 and 105 gains 2'010'000, while 300 stays as it is. Odd
    // shapes give sex 1, even ones 2.
    const std::array<int, 3> shapes[] = {
        {3, 1'010'103, 1}, {10, 1'010'110, 2}, {105, 2'010'105, 1}, {106, 2'010'106, 2}, {300, 300, 2}};
    for (const auto& [shape, model, sex] : shapes) {
        role.shape = shape;
        EXPECT_EQ(mainCharacterOf(role).shape, model);
        EXPECT_EQ(mainCharacterOf(role).sex, sex) << shape;
    }
    // 12.3 is rounded down and 12.5 up; what is too large for an int stops at INT_MAX, and NAN
    // gives 0.
    for (const auto& [fraction, hundredths] : {std::pair(0.123f, 12), {0.125f, 13}, {1e30f, INT_MAX}, {NAN, 0}})
        EXPECT_EQ(hundredthsOf(fraction), hundredths);
}

} // namespace
