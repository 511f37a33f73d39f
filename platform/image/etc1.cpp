/*
 * Unpacks ETC1 pictures into RGBA pixels, a block of 4 x 4 at a time. `unpack` builds a palette of
 * four colours for each half of a block, from `base_colour` and a row of `modifiers`, then looks
 * the pixels up in it. `decode_etc1` runs it for the colours and, if there is a second picture,
 * once more for the alpha.
 */
#include "platform/image/blocks.h"
#include "platform/image/codecs.h"

namespace plat {
namespace {

/// What a pixel adds to its half block's colour, by the half's table and the pixel's index.
constexpr int modifiers[8][4] = {{2, 8, -2, -8},     {5, 17, -5, -17},   {9, 29, -9, -29},     {13, 42, -13, -42},
                                 {18, 60, -18, -60}, {24, 80, -24, -80}, {33, 106, -33, -106}, {47, 183, -47, -183}};

int base_colour(uint64_t bits, int channel, int half)
{
    const int first = 56 - 8 * channel;
    const bool differential = bits >> 33 & 1;
    if (!differential)
        return widened(bits, first + (half ? 0 : 4), 4);
    // The three bits are a signed number from -4 to 3: 7 gives 3 - 4 = -1. The second half's
    // colour is the first's five bits plus this.
    const int difference = int((bits >> first & 7) ^ 4) - 4;
    return widened((bits >> (first + 3)) + (half ? difference : 0), 0, 5);
}

void unpack(const uint8_t* bytes, Block& block)
{
    const auto bits = base::loadBE<uint64_t>(bytes);
    uint32_t palettes[2][4];
    for (int half = 0; half < 2; ++half) {
        const int colour[] = {base_colour(bits, 0, half), base_colour(bits, 1, half), base_colour(bits, 2, half)};
        const int table = bits >> (half ? 34 : 37) & 7;
        for (int index = 0; index < 4; ++index) {
            const auto channel = [&](int c) { return std::clamp(colour[c] + modifiers[table][index], 0, 255); };
            palettes[half][index] = rgba(channel(0), channel(1), channel(2), 255);
        }
    }

    const bool stacked = bits >> 32 & 1; // the halves lie above each other, not side by side
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 4; ++x) {
            // Indices run down the columns, their high bits 16 above the low ones: x = 1, y = 2
            // gives 6, so bits 22 and 6.
            const int at = x * 4 + y;
            block[y * 4 + x] = palettes[(stacked ? y : x) / 2][(bits >> (15 + at) & 2) | (bits >> at & 1)];
        }
    }
}

} // namespace

void decode_etc1(const Pixels& pixels, uint8_t* out)
{
    decode_blocks<4>(pixels.bytes.data(), 8, pixels.width, pixels.height, out, [&](const uint8_t* in, Block& block) {
        unpack(in, block);
        if (pixels.alpha_bytes.empty())
            return;
        Block alpha;
        unpack(&pixels.alpha_bytes[in - pixels.bytes.data()], alpha);
        // The shift pushes out all but the lowest byte, the second picture's red.
        for (size_t i = 0; i < block.size(); ++i)
            block[i] = (block[i] & 0xFFFFFF) | alpha[i] << 24;
    });
}

} // namespace plat
