/*
 * Checks the conversions between colours and the bytes of a pixel, both for whole pixel formats
 * and for the number helpers below them. Colours are packed, compared byte by byte in memory
 * order, and unpacked again, which shows what each format loses. The half floats are tested at the
 * ties between two steps and then over the whole non-negative range.
 */
#include "platform/image/dds/bitwise.h"
#include "platform/image/dds/colour.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

#include <cmath>

namespace qerro2d {
namespace {

using namespace Bitwise;

TEST(Colours, ArePackedAndUnpackedInEveryKindOfFormat)
{
    struct Case {
        PixelFormat format;
        const char* bytes;
        ColourValue unpacked;
    };
    // The -2 is out of range on purpose: fixed-point formats clamp it to 0, float formats keep it.
    // A format without alpha unpacks to alpha 1.
    const ColourValue colour = {1, 0.2f, -2, 0.6f};
    const Case cases[] = {
        {PF_A8R8G8B8, "0033ff99", {1, 0.2f, 0, 0.6f}},
        {PF_X8B8G8R8, "ff330000", {1, 0.2f, 0, 1}},
        {PF_R8G8B8, "0033ff", {1, 0.2f, 0, 1}},
        {PF_R5G6B5, "a0f9", {1, 13 / 63.0f, 0, 1}},
        {PF_A2B10G10R10, "ff370380", {1, 205 / 1023.0f, 0, 2 / 3.0f}},
        {PF_A4L4, "9f", {1, 1, 1, 0.6f}},
        {PF_BYTE_LA, "ff99", {1, 1, 1, 0.6f}},
        {PF_SHORT_RGB, "ffff33330000", {1, 0.2f, 0, 1}},
        {PF_FLOAT16_RGB, "003c663200c0", {1, 1638 / 8192.0f, -2, 1}},
        {PF_FLOAT32_RGBA, "0000803fcdcc4c3e000000c09a99193f", colour},
    };
    for (const Case& c : cases) {
        base::Bytes pixel(getNumElemBytes(c.format), 0xEE);
        ColourValue unpacked;
        EXPECT_TRUE(packColour(colour, c.format, pixel.data()) && unpackColour(unpacked, c.format, pixel.data()));
        EXPECT_EQ(test::toHex(pixel), c.bytes);
        EXPECT_EQ(unpacked, c.unpacked) << describe(c.format).name;
    }
    for (PixelFormat format : {PF_UNKNOWN, PF_DXT1, PF_DEPTH})
        EXPECT_FALSE(packColour(colour, format, nullptr));
}

TEST(Colours, BytesGoToTheNearestStep)
{
    // A four-bit step is 17 wide: 0x2B / 17 = 2.5 goes to 3, 8 / 17 = 0.47 to 0 and 9 / 17 = 0.53
    // to 1.
    uint8_t r = 0xFF, g = 0x2B, b = 0x08, a = 0x09;
    uint16_t pixel = 0;
    packColour(r, g, b, a, PF_A4R4G4B4, &pixel);
    EXPECT_EQ(pixel, 0x1F30);
    unpackColour(r, g, b, a, PF_A4R4G4B4, &pixel);
    EXPECT_THAT((std::array{r, g, b, a}), testing::ElementsAre(0xFF, 0x33, 0x00, 0x11));
    EXPECT_EQ(fixedToFixed(0x2B, 8, 4), 3);
    EXPECT_EQ(fixedToFixed(31, 5, 16), 0xFFFF);
}

TEST(HalfFloats, RoundToTheNearestAndComeBackAsTheyWere)
{
    // Ties go to the even neighbour: 0x1.002p0 lies half a step above 1 and falls back, 0x1.006p0
    // lies one and a half above and rises to 2.
    const std::pair<float, uint16_t> cases[] = {
        {-0.0f, 0x8000},      {0x1p-25f, 0},      {0x1p-24f, 1},      {0x1.ffcp-15f, 0x0400}, {0x1.002p0f, 0x3C00},
        {0x1.006p0f, 0x3C02}, {65504.0f, 0x7BFF}, {65520.0f, 0x7C00}, {-1e30f, 0xFC00},       {NAN, 0x7E00},
    };
    for (const auto& [value, half] : cases)
        EXPECT_EQ(floatToHalf(value), half) << value;
    // Stops at infinity, 0x7C00, because the values above it are NaN and equal nothing.
    for (uint16_t half = 0; half <= 0x7C00; ++half)
        ASSERT_EQ(floatToHalf(-halfToFloat(half)), half | 0x8000);
    EXPECT_TRUE(std::isnan(halfToFloat(0x7C01)));
}

} // namespace
} // namespace qerro2d
