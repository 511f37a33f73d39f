/*
 * Decodes the 4 by 4 blocks of DXT1 to DXT5. decodeDXT picks a loop by format, and
 * plat::decode_blocks runs it over blocks of 8 or 16 bytes. In a 16-byte block the alphas come
 * first and the colours second, and they must be unpacked in that order, because the colours are
 * ORed onto the alphas. The float versions run the byte versions and convert what they give.
 */
#include "platform/image/dds/dxt.h"

namespace qerro2d {
namespace {

constexpr ByteColourValue kOpaque = 0xFF000000;

// The division truncates: two parts of 248 and one of 0 give 496 / 3 = 165. Alpha stays 0 so that
// the caller can OR its own in.
template <uint32_t WeightA, uint32_t WeightB>
ByteColourValue mix(ByteColourValue a, ByteColourValue b)
{
    const auto channel = [&](int shift) {
        return (WeightA * (a >> shift & 255) + WeightB * (b >> shift & 255)) / (WeightA + WeightB);
    };
    return plat::rgba(channel(0), channel(8), channel(16), 0);
}

/// The `Steps` - 1 alphas between two. Single precision and truncation decide their last bit.
template <int Steps>
void interpolate(float from, float to, ByteColourValue* out)
{
    // One seventh is rounded before it is multiplied, so another order of the products could
    // change a result by one. With 7 steps from 255 to 0, the first value is 218.57 and becomes
    // 218.
    constexpr float kStep = 1.0f / Steps;
#pragma GCC unroll 6
    for (int k = 1; k < Steps; ++k)
        out[k - 1] = ByteColourValue(int((Steps - k) * kStep * from + k * kStep * to)) << 24;
}

// Flattened, a block's pixels go from the palettes to the picture without a stop in memory.
template <size_t Channels>
[[gnu::flatten]] void decodeColourOnly(const uint8_t* blocks, uint32_t width, uint32_t height, uint8_t* out)
{
    plat::decode_blocks<Channels>(blocks, 8, width, height, out, [](const uint8_t* in, plat::Block& pixels) {
        unpackDXTColourByte(PF_DXT1, loadBlock<DXTColourBlock>(in), pixels);
    });
}

template <class AlphaBlock>
[[gnu::flatten]] void decodeWithAlpha(const uint8_t* blocks, uint32_t width, uint32_t height, uint8_t* out)
{
    plat::decode_blocks<4>(blocks, 16, width, height, out, [](const uint8_t* in, plat::Block& pixels) {
        unpackDXTAlphaByte(loadBlock<AlphaBlock>(in), pixels);
        // PF_DXT3 stands for the formats with separate alpha; unpackDXTColourByte only asks
        // whether the format is PF_DXT1.
        unpackDXTColourByte(PF_DXT3, loadBlock<DXTColourBlock>(in + 8), pixels);
    });
}

template <class AlphaBlock>
void unpackAlphaAsFloats(AlphaBlock block, FloatBlock& pixels)
{
    plat::Block bytes;
    unpackDXTAlphaByte(block, bytes);
    std::ranges::transform(bytes, pixels.begin(), ColourValue::ofBytes);
}

} // namespace

void unpackDXTColourByte(PixelFormat format, DXTColourBlock block, plat::Block& pixels)
{
    const bool alone = format == PF_DXT1;
    const ByteColourValue alpha = alone ? kOpaque : 0;
    const ByteColourValue first = unpackColour(block.colour0);
    const ByteColourValue second = unpackColour(block.colour1);

    ByteColourValue palette[] = {first | alpha, second | alpha, 0, 0};
    // Only DXT1 looks at the order of the colours. Here the fourth entry stays 0, which is
    // transparent black.
    if (alone && block.colour0 <= block.colour1) {
        palette[2] = mix<1, 1>(first, second) | alpha;
    } else {
        palette[2] = mix<2, 1>(first, second) | alpha;
        palette[3] = mix<1, 2>(first, second) | alpha;
    }
#pragma GCC unroll 16
    // The first pixel has the lowest two bits. DXT1 ignores what `pixels` held before, so the
    // block may come in unset.
    for (int i = 0; i < 16; ++i)
        pixels[i] = palette[block.indices >> 2 * i & 3] | (alone ? 0 : pixels[i]);
}

void unpackDXTAlphaByte(DXTExplicitAlphaBlock block, plat::Block& pixels)
{
#pragma GCC unroll 16
    // Multiplying by 17 spreads 0 to 15 evenly over 0 to 255: 15 * 17 = 255.
    for (int i = 0; i < 16; ++i)
        pixels[i] = ByteColourValue(block.alphas >> 4 * i & 15) * (17 << 24);
}

void unpackDXTAlphaByte(DXTInterpolatedAlphaBlock block, plat::Block& pixels)
{
    const uint32_t first = block.alpha0, second = block.alpha1;
    const uint64_t indices = block.indices;

    // With the first alpha above the second, six values in between fill entries 2 to 7 and replace
    // the last two set here. Otherwise four fill entries 2 to 5, and entry 6 stays 0 and entry 7
    // stays 255.
    ByteColourValue palette[8] = {first << 24, second << 24, 0, 0, 0, 0, 0, kOpaque};
    if (first > second)
        interpolate<7>(first, second, palette + 2);
    else
        interpolate<5>(first, second, palette + 2);
#pragma GCC unroll 16
    for (int i = 0; i < 16; ++i)
        pixels[i] = palette[indices >> 3 * i & 7];
}

void unpackDXTColour(PixelFormat format, DXTColourBlock block, FloatBlock& pixels)
{
    // Zeroed because the formats other than DXT1 OR their colours onto it.
    plat::Block bytes{};
    unpackDXTColourByte(format, block, bytes);
    for (size_t i = 0; i < pixels.size(); ++i) {
        // ofBytes replaces the whole pixel, so the alpha from an earlier unpackDXTAlpha is kept
        // aside and put back.
        const float alpha = pixels[i].a;
        pixels[i] = ColourValue::ofBytes(bytes[i]);
        if (format != PF_DXT1)
            pixels[i].a = alpha;
    }
}

void unpackDXTAlpha(DXTExplicitAlphaBlock block, FloatBlock& pixels)
{
    unpackAlphaAsFloats(block, pixels);
}

void unpackDXTAlpha(DXTInterpolatedAlphaBlock block, FloatBlock& pixels)
{
    unpackAlphaAsFloats(block, pixels);
}

void decodeDXT(PixelFormat format, const uint8_t* blocks, uint32_t width, uint32_t height, bool withAlpha, uint8_t* out)
{
    // `withAlpha` matters to DXT1 alone. A format not named in these tests is decoded as DXT5, so
    // the caller must pass only DXT formats.
    if (format == PF_DXT1)
        (withAlpha ? decodeColourOnly<4> : decodeColourOnly<3>)(blocks, width, height, out);
    else if (format == PF_DXT2 || format == PF_DXT3)
        decodeWithAlpha<DXTExplicitAlphaBlock>(blocks, width, height, out);
    else
        decodeWithAlpha<DXTInterpolatedAlphaBlock>(blocks, width, height, out);
}

} // namespace qerro2d
