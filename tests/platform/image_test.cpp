/*
 * Decodes pictures from files and raw blocks and checks pixels, alpha and refusals. The sample
 * files are read whole, cut at each possible length and damaged, so the decoders meet both good
 * and broken input. The tests at the end go below the files: they feed hand-made blocks to
 * decompress() and compare the result with colours worked out from the weights of the format.
 */
#include "platform/image/compressed.h"
#include "platform/image/image.h"
#include "tests/platform/sample_pictures.h"
#include "tests/support/damage.h"

namespace plat {
namespace {

using testing::ElementsAre;

TEST(Image, DecodesEveryFormat)
{
    for (const test::SamplePicture& sample : test::kSamplePictures) {
        const std::optional<Image> image = Image::decode(base::bytesOf(test::readFile(sample.path())));
        ASSERT_TRUE(image) << sample.name;
        ASSERT_EQ(image->width(), 32);
        ASSERT_EQ(image->height(), 32);
        EXPECT_EQ(image->has_alpha(), sample.hasAlpha) << sample.name;
        sample.expectQuarters([&](int x, int y) { return image->pixel(x, y); });
    }
}

TEST(Image, RefusesFilesThatAreCutShort)
{
    for (const test::SamplePicture& sample : test::kSamplePictures) {
        const std::string file = test::readFile(sample.path());
        // Starts at 0, so an empty file has to be refused too.
        for (size_t size = 0; size < file.size(); ++size) {
            // The first half of a PKM file is a whole picture, only without alpha.
            const bool whole = file.starts_with("PKM") && size == file.size() / 2;
            ASSERT_EQ(Image::decode(base::bytesOf(file).first(size)).has_value(), whole)
                << sample.name << " cut to " << size;
        }
    }
}

TEST(Image, DamagedFilesCostLittleMemory)
{
    for (const test::SamplePicture& sample : test::kSamplePictures) {
        const auto decode = [&](base::ByteView file) {
            const std::optional<Image> image = Image::decode(file);
            // The intact picture takes 32 * 32 * 4 = 4096 bytes; a damaged size field may lead to
            // four times that and no more.
            EXPECT_LE(image ? image->pixels().size() : 0, 16u << 10) << sample.name;
        };
        test::forEachDamaged(base::bytesOf(test::readFile(sample.path())), decode, {.places = 300});
    }
}

TEST(Image, SurvivesBeingSavedAsPng)
{
    for (bool alpha : {false, true}) {
        // Odd sides would reveal a row length that was rounded up.
        const Image image(7, 5, alpha, test::noise(7 * 5 * 4));
        EXPECT_EQ(Image::decode(image.to_png()), image);
    }
}

TEST(Pixels, PackToSixteenBitsByCuttingOff)
{
    const base::Bytes pixel = {0xFF, 0x80, 0x10, 0x7F};
    // The nibbles F, 8, 1 and 7 form 0xF817, stored low byte first. For RGB565 the parts are 0x1F,
    // 0x20 and 2, which form 0xFC02.
    EXPECT_THAT(converted({PixelFormat::RGBA8888, 1, 1, pixel}, PixelFormat::RGBA4444), ElementsAre(0x17, 0xF8));
    EXPECT_THAT(converted({PixelFormat::RGB888, 1, 1, pixel}, PixelFormat::RGB565), ElementsAre(0x02, 0xFC));
}

Image repeating(PixelFormat format, int width, int height, std::string_view block)
{
    base::Bytes blocks;
    // Whole blocks are appended until the format's size is reached, so an empty block would never
    // end the loop. With equal blocks all round, blending with neighbours changes nothing and the
    // weights inside one block can be tested alone.
    while (blocks.size() < byte_size(format, width, height))
        std::ranges::copy(test::fromHex(block), std::back_inserter(blocks));
    return {width, height, true, decompress({format, width, height, blocks})};
}

TEST(Decompress, WeighsTheColoursOfABlock)
{
    struct Case {
        const char* name;
        PixelFormat format;
        const char* block;
        std::array<uint32_t, 4> firstPixels;
    };
    using enum PixelFormat;
    // In PVRTC4 the index byte e4 gives the pixels weights 0, 3/8, 5/8 and 1, so 255 * 3 / 8 = 95
    // = 0x5F. The lowest bit of the first colour switches the mode: both middle weights become a
    // half and the third pixel loses its alpha. The two PVRTC2 cases with gaps store each second
    // pixel: pixel 1 is the mean of its four neighbours, one of them white, so 255 / 4 = 63, or of
    // left and right, so 127.
    const Case cases[] = {
        {"black to white", PVRTC4, "e4000000 0080 ffff", {0xFF000000, 0xFF5F5F5F, 0xFF9F9F9F, 0xFFFFFFFF}},
        {"punched through", PVRTC4, "e4000000 0180 ffff", {0xFF000000, 0xFF7F7F7F, 0x007F7F7F, 0xFFFFFFFF}},
        {"a bit a pixel", PVRTC2, "06000000 0080 ffff", {0xFF000000, 0xFFFFFFFF, 0xFFFFFFFF, 0xFF000000}},
        {"gaps from four sides", PVRTC2, "0c000000 0180 ffff", {0xFF000000, 0xFF3F3F3F, 0xFFFFFFFF, 0xFF3F3F3F}},
        {"gaps from the row", PVRTC2, "0d000000 0180 ffff", {0xFF000000, 0xFF7F7F7F, 0xFFFFFFFF, 0xFF7F7F7F}},
        {"red to blue",
         ATC_EXPLICIT_ALPHA,
         "0ff8000000000000 007c 1f00 e4000000",
         {0xFF0000FF, 0x005F009F, 0x889F005F, 0xFFFF0000}},
        {"with black",
         ATC_INTERPOLATED_ALPHA,
         "ff00000000000000 ffff 1f00 e4000000",
         {0xFF000000, 0xFFC0FFFF, 0xFFFFFFFF, 0xFFFF0000}},
    };
    for (const Case& c : cases) {
        const Image image = repeating(c.format, 16, 8, c.block);
        for (int x = 0; x < 4; ++x)
            EXPECT_TRUE(test::sameColour(image.pixel(x, 0), c.firstPixels[x], 0)) << c.name << " at " << x;
    }
}

TEST(Decompress, PvrtcBlendsNeighbouringBlocksAroundTheEdges)
{
    // Blocks are stored in columns of two: the left column is black, the right one white.
    const Image image =
        repeating(PixelFormat::PVRTC4, 8, 8, "ffffffff00000080 ffffffff00000080 ffffffff0000ffff ffffffff0000ffff");
    // Block colours sit at x = 2 and x = 6 and are blended in between. The image wraps round: x =
    // 0 lies midway between the black at 2 and the white at 6 - 8 = -2, which gives 127, and x = 7
    // is three quarters white, 191.
    const uint32_t greys[] = {127, 63, 0, 63, 127, 191, 255, 191};
    for (int x = 0; x < 8; ++x)
        EXPECT_EQ(image.pixel(x, 5), rgba(greys[x], greys[x], greys[x], 255)) << x;
}

} // namespace
} // namespace plat
