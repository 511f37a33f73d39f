/*
 * Builds DDS files in memory from a header and a string of hex, decodes them and compares the
 * pixels as hex. headerOf() and fileOf() make the input, decoded() runs the codec and answers
 * nothing when it refuses. The cases cover the arithmetic of compressed blocks, the order of
 * faces, levels and slices, padded rows and headers that contradict themselves. Damaged files must
 * not make the codec allocate out of proportion to their size.
 */
#include "platform/image/dds/dds_codec.h"
#include "platform/image/dds/dxt.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

namespace qerro2d {
namespace {

constexpr uint32_t kDxt1 = 0x31545844, kDxt3 = 0x33545844, kDxt5 = 0x35545844;

DDSHeader headerOf(uint32_t fourCC, uint32_t width, uint32_t height)
{
    return {.size = 124, .height = height, .width = width, .formatSize = 32, .formatFlags = 4, .fourCC = fourCC};
}

base::Bytes fileOf(const DDSHeader& header, const std::string& hex)
{
    // The header is copied as it lies in memory, so the struct must have exactly the layout of the
    // file.
    return test::fromHex("44445320" + test::toHex({reinterpret_cast<const uint8_t*>(&header), sizeof header}) + hex);
}

std::optional<CDDSImage> decoded(base::ByteView file)
{
    MemStream stream(file);
    CDDSImage image;
    return DDSCodec().decode(stream, image) ? std::optional(image) : std::nullopt;
}

std::string times(int count, const std::string& text)
{
    // The recursion ends at zero, so a negative count is not allowed.
    return count ? text + times(count - 1, text) : "";
}

TEST(Dds, UnpacksBlocksToTheBit)
{
    struct Case {
        const char* name;
        uint32_t fourCC;
        const char* block;
        const char* row;
    };
    // The images are 4 x 1, so just the top row of a block shows. The index byte e4 is 11 10 01 00
    // in bits, read from the low end, so the four pixels use entries 0, 1, 2 and 3 in turn. For
    // DXT1 the order of the two colours chooses the mode: first greater than second gives four
    // opaque colours, otherwise three and a transparent black. In the eight-alpha case entry 2 is
    // 6 * 255 / 7 = 218 = 0xda.
    const Case cases[] = {
        {"four colours", kDxt1, "ffff 0000 e4000000", "f8fcf8 000000 a5a8a5 525452"},
        {"three colours", kDxt1, "0000 ffff e4000000", "000000ff f8fcf8ff 7c7e7cff 00000000"},
        {"explicit alpha", kDxt3, "10f8000000000000 0000 ffff e4000000", "00000000 f8fcf811 52545288 a5a8a5ff"},
        {"eight alphas", kDxt5, "ff00 880e00000000 0000 0000 00000000", "000000ff 00000000 000000da 00000024"},
        {"six alphas", kDxt5, "1464 aa0f00000000 0000 0000 00000000", "00000024 00000054 00000000 000000ff"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(test::toHex(decoded(fileOf(headerOf(c.fourCC, 4, 1), c.block)).value().data),
                  test::toHex(test::fromHex(c.row)))
            << c.name;
}

TEST(Dds, UnpacksBlocksAsFloats)
{
    // Pixel 0 takes entry 1 and pixel 1 takes entry 3. Entry 3 is transparent black in DXT1 here,
    // but in DXT3 it is two thirds of the way to colour1: 248 * 2 / 3 = 165.
    const DXTColourBlock colours = {.colour0 = 0x0000, .colour1 = 0xF800, .indices = 0b11'01};
    FloatBlock pixels;
    unpackDXTColour(PF_DXT1, colours, pixels);
    EXPECT_EQ(pixels[0], (ColourValue{248 / 255.0f, 0, 0, 1}));
    EXPECT_EQ(pixels[1], ColourValue::ZERO);

    // Alpha goes first and must outlast the colour step: nibble 3 of 15 is 0.2.
    unpackDXTAlpha(DXTExplicitAlphaBlock{0x30}, pixels);
    unpackDXTColour(PF_DXT3, colours, pixels);
    EXPECT_EQ(pixels[1], (ColourValue{165 / 255.0f, 0, 0, 0.2f}));
}

TEST(Dds, LaysOutFacesLevelsAndSlices)
{
    const std::string red = "00f8000000000000", blue = "1f00000000000000";
    DDSHeader header = headerOf(kDxt1, 6, 2);
    header.mipmapCount = 3;
    const std::string topLevel = times(2, times(4, "f80000") + times(2, "0000f8"));
    // At 6 x 2 the top level takes two blocks, 3 x 1 takes one and 1 x 1 takes one: red, blue,
    // red, blue, which is two pairs.
    const std::string chain = topLevel + times(3, "f80000") + "0000f8";
    const auto pixels = [&](int blockPairs) {
        return test::toHex(decoded(fileOf(header, times(blockPairs, red + blue))).value().data);
    };
    EXPECT_EQ(pixels(2), topLevel) << "a count of levels alone means nothing";
    header.caps1 = DDSHeader::kHasMipmaps;
    EXPECT_EQ(pixels(2), chain);
    header.caps2 = DDSHeader::kIsCubeMap;
    // Each face brings its whole chain before the next face starts: 6 * 2 = 12 pairs.
    EXPECT_EQ(pixels(12), times(6, chain));
    header.caps2 = DDSHeader::kIsVolume;
    header.depth = 2;
    // Depth halves with the level, so the top level has two slices and the others one: 4 + 1 + 1 =
    // 6 blocks. Both slices come before the next level.
    EXPECT_EQ(pixels(3), topLevel + chain);

    test::forEachDamaged(fileOf(header, times(3, red + blue)), [](base::ByteView file) {
        // DXT1 spends half a byte on a pixel and the decoded pixel takes at most four, hence the
        // factor 8.
        EXPECT_LE(decoded(file).value_or(CDDSImage()).size, 8 * file.size());
    });
}

TEST(Dds, SkipsThePaddingOfRows)
{
    DDSHeader header{.size = 124, .flags = DDSHeader::kHasPitch, .height = 2, .width = 1, .pitch = 4, .formatSize = 32};
    header.bitsPerPixel = 24;
    // Blue is the lowest byte of a stored pixel, so 01 02 03 comes out as 03 02 01; the ee bytes
    // fill the three bytes of a row up to the pitch of four.
    std::tie(header.redMask, header.greenMask, header.blueMask) = std::tuple(0xFF0000, 0xFF00, 0xFF);
    EXPECT_EQ(test::toHex(decoded(fileOf(header, "010203ee 040506ee")).value().data), "030201060504");
    EXPECT_FALSE(decoded(fileOf(header, "010203ee 0405")));
}

TEST(Dds, RefusesImpossibleHeaders)
{
    // Each fault is put alone into a header that otherwise describes a 1 x 1 image with ample
    // data. Mipmaps without a count and a volume without a depth are refused, as is a size of 2^32
    // pixels, a number that no longer fits 32 bits.
    const std::function<void(DDSHeader&)> faults[] = {
        [](DDSHeader& h) { h.size = 120; },
        [](DDSHeader& h) { h.formatSize = 0; },
        [](DDSHeader& h) { h.fourCC = 113; },
        [](DDSHeader& h) { h.caps1 = DDSHeader::kHasMipmaps; },
        [](DDSHeader& h) { h.caps2 = DDSHeader::kIsVolume; },
        [](DDSHeader& h) { h.width = h.height = 0x10000; },
    };
    for (const auto& fault : faults) {
        DDSHeader header = headerOf(kDxt1, 1, 1);
        fault(header);
        EXPECT_FALSE(decoded(fileOf(header, times(64, "00")))) << &fault - faults;
    }
}

TEST(Dds, TellsFormatsApartByTheirAlphaMask)
{
    EXPECT_EQ(DDSCodec().convertPixelFormat(32, 0xFF0000, 0xFF00, 0xFF, 0), PF_X8R8G8B8);
    EXPECT_EQ(DDSCodec().convertPixelFormat(32, 0xFF0000, 0xFF00, 0xFF, 0xFF000000), PF_A8R8G8B8);
    // A mask of 1 overlaps the blue bits and so fits no format.
    EXPECT_EQ(DDSCodec().convertPixelFormat(32, 0xFF0000, 0xFF00, 0xFF, 1), PF_UNKNOWN);
}

} // namespace
} // namespace qerro2d
