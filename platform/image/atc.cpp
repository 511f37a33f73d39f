/*
 * Decodes ATC pictures in blocks of 16 bytes, of which the first 8 hold alpha and the last 8
 * colour. The alpha is unpacked first, and the colours are then added to the same pixels with a
 * bitwise or, so their channels must still be zero.
 */
#include "platform/image/codecs.h"
#include "platform/image/dds/dxt.h"

namespace plat {
namespace {

/// Adds the colours to a block that has its alpha.
void unpack_colours(const uint8_t* bytes, Block& block)
{
    const auto first = base::loadLE<uint16_t>(bytes);
    const auto second = base::loadLE<uint16_t>(bytes + 2);
    const auto indices = base::loadLE<uint32_t>(bytes + 4);
    // The first colour has five bits a channel, as its top bit selects the palette; the second has
    // six for green.
    const uint32_t low[] = {widened(first, 10, 5), widened(first, 5, 5), widened(first, 0, 5)};
    const uint32_t high[] = {widened(second, 11, 5), widened(second, 5, 6), widened(second, 0, 5)};
    const bool with_black = first >> 15;

    uint32_t palette[4] = {};
    for (int channel = 0; channel < 3; ++channel) {
        const int a = low[channel], b = high[channel];
        // With a = 200 and b = 80, the palette is 0, 180, 200, 80 if the flag is set, and 200,
        // 155, 125, 80 if not.
        const auto steps = with_black ? std::array{0, std::max(a - b / 4, 0), a, b}
                                      : std::array{a, (5 * a + 3 * b) / 8, (3 * a + 5 * b) / 8, b};
        for (int i = 0; i < 4; ++i)
            palette[i] |= steps[i] << 8 * channel;
    }
    // Two bits a pixel, lowest first: pixel 5 takes bits 10 and 11.
    for (int i = 0; i < 16; ++i)
        block[i] |= palette[indices >> 2 * i & 3];
}

} // namespace

// The alpha halves of the blocks are those of DXT3 and DXT5.
void decode_atc(const Pixels& pixels, uint8_t* out)
{
    decode_blocks<4>(pixels.bytes.data(), 16, pixels.width, pixels.height, out, [&](const uint8_t* in, Block& block) {
        if (pixels.format == PixelFormat::ATC_EXPLICIT_ALPHA)
            qerro2d::unpackDXTAlphaByte(qerro2d::loadBlock<qerro2d::DXTExplicitAlphaBlock>(in), block);
        else
            qerro2d::unpackDXTAlphaByte(qerro2d::loadBlock<qerro2d::DXTInterpolatedAlphaBlock>(in), block);
        unpack_colours(in + 8, block);
    });
}

} // namespace plat
