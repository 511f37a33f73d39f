/*
 * Keeps one table row for each pixel format and answers from it how wide a pixel is, where its
 * channels lie and how many bytes a picture takes. The lookups go through describe, which uses the
 * format's number as the index, so the rows must stand in the order of the enum. Block formats
 * have no size per pixel; getMemorySize works theirs out from the sides of the picture, and
 * calculateSize adds that up over levels and faces.
 */
#include "platform/image/dds/pixel_format.h"

#include <algorithm>

namespace qerro2d {
namespace {

using enum ComponentType;

// clang-format off
constexpr PixelFormatDescription _pixelFormats[] = {
    {"PF_UNKNOWN", 0, 0, Byte, 0},
    {"PF_L8", 1, Packed | Luminance, Byte, 1, {8, 0, 0, 0}, {0xFF, 0, 0, 0}},
    {"PF_L16", 2, Packed | Luminance, Short, 1, {16, 0, 0, 0}, {0xFFFF, 0, 0, 0}},
    {"PF_A8", 1, HasAlpha | Packed, Byte, 1, {0, 0, 0, 8}, {0, 0, 0, 0xFF}},
    {"PF_A4L4", 1, HasAlpha | Packed | Luminance, Byte, 2, {4, 0, 0, 4}, {0xF, 0, 0, 0xF0}, {0, 0, 0, 4}},
    {"PF_BYTE_LA", 2, HasAlpha | Luminance, Byte, 2, {8, 0, 0, 8}},
    {"PF_R5G6B5", 2, Packed, Byte, 3, {5, 6, 5, 0}, {0xF800, 0x7E0, 0x1F, 0}, {11, 5, 0, 0}},
    {"PF_B5G6R5", 2, Packed, Byte, 3, {5, 6, 5, 0}, {0x1F, 0x7E0, 0xF800, 0}, {0, 5, 11, 0}},
    {"PF_A4R4G4B4", 2, HasAlpha | Packed, Byte, 4, {4, 4, 4, 4}, {0xF00, 0xF0, 0xF, 0xF000}, {8, 4, 0, 12}},
    {"PF_A1R5G5B5", 2, HasAlpha | Packed, Byte, 4, {5, 5, 5, 1}, {0x7C00, 0x3E0, 0x1F, 0x8000}, {10, 5, 0, 15}},
    {"PF_R8G8B8", 3, Packed, Byte, 3, {8, 8, 8, 0}, {0xFF0000, 0xFF00, 0xFF, 0}, {16, 8, 0, 0}},
    {"PF_B8G8R8", 3, Packed, Byte, 3, {8, 8, 8, 0}, {0xFF, 0xFF00, 0xFF0000, 0}, {0, 8, 16, 0}},
    {"PF_A8R8G8B8", 4, HasAlpha | Packed, Byte, 4, {8, 8, 8, 8}, {0xFF0000, 0xFF00, 0xFF, 0xFF000000}, {16, 8, 0, 24}},
    {"PF_A8B8G8R8", 4, HasAlpha | Packed, Byte, 4, {8, 8, 8, 8}, {0xFF, 0xFF00, 0xFF0000, 0xFF000000}, {0, 8, 16, 24}},
    {"PF_B8G8R8A8", 4, HasAlpha | Packed, Byte, 4, {8, 8, 8, 8}, {0xFF00, 0xFF0000, 0xFF000000, 0xFF}, {8, 16, 24, 0}},
    {"PF_A2R10G10B10", 4, HasAlpha | Packed, Byte, 4, {10, 10, 10, 2}, {0x3FF00000, 0xFFC00, 0x3FF, 0xC0000000}, {20, 10, 0, 30}},
    {"PF_A2B10G10R10", 4, HasAlpha | Packed, Byte, 4, {10, 10, 10, 2}, {0x3FF, 0xFFC00, 0x3FF00000, 0xC0000000}, {0, 10, 20, 30}},
    {"PF_DXT1", 0, HasAlpha | Compressed, Byte, 3},
    {"PF_DXT2", 0, HasAlpha | Compressed, Byte, 4},
    {"PF_DXT3", 0, HasAlpha | Compressed, Byte, 4},
    {"PF_DXT4", 0, HasAlpha | Compressed, Byte, 4},
    {"PF_DXT5", 0, HasAlpha | Compressed, Byte, 4},
    {"PF_FLOAT16_RGB", 6, Floating, Half, 3, {16, 16, 16, 0}},
    {"PF_FLOAT16_RGBA", 8, HasAlpha | Floating, Half, 4, {16, 16, 16, 16}},
    {"PF_FLOAT32_RGB", 12, Floating, Float, 3, {32, 32, 32, 0}},
    {"PF_FLOAT32_RGBA", 16, HasAlpha | Floating, Float, 4, {32, 32, 32, 32}},
    {"PF_X8R8G8B8", 4, Packed, Byte, 3, {8, 8, 8, 0}, {0xFF0000, 0xFF00, 0xFF, 0xFF000000}, {16, 8, 0, 24}},
    {"PF_X8B8G8R8", 4, Packed, Byte, 3, {8, 8, 8, 0}, {0xFF, 0xFF00, 0xFF0000, 0xFF000000}, {0, 8, 16, 24}},
    {"PF_R8G8B8A8", 4, HasAlpha | Packed, Byte, 4, {8, 8, 8, 8}, {0xFF000000, 0xFF0000, 0xFF00, 0xFF}, {24, 16, 8, 0}},
    {"PF_DEPTH", 4, Depth, Float, 1},
    {"PF_SHORT_RGBA", 8, HasAlpha, Short, 4, {16, 16, 16, 16}},
    {"PF_R3G3B2", 1, Packed, Byte, 3, {3, 3, 2, 0}, {0xE0, 0x1C, 0x3, 0}, {5, 2, 0, 0}},
    {"PF_FLOAT16_R", 2, Floating, Half, 1, {16, 0, 0, 0}},
    {"PF_FLOAT32_R", 4, Floating, Float, 1, {32, 0, 0, 0}},
    {"PF_SHORT_GR", 4, Packed, Short, 2, {16, 16, 0, 0}, {0xFFFF, 0xFFFF0000, 0, 0}, {0, 16, 0, 0}},
    {"PF_FLOAT16_GR", 4, Floating, Half, 2, {16, 16, 0, 0}},
    {"PF_FLOAT32_GR", 8, Floating, Float, 2, {32, 32, 0, 0}},
    {"PF_SHORT_RGB", 6, 0, Short, 3, {16, 16, 16, 0}},
    {"PF_PVRTC_RGB2", 0, Compressed, Byte, 3},
    {"PF_PVRTC_RGBA2", 0, HasAlpha | Compressed, Byte, 4},
    {"PF_PVRTC_RGB4", 0, Compressed, Byte, 3},
    {"PF_PVRTC_RGBA4", 0, HasAlpha | Compressed, Byte, 4},
    {"PF_R8", 1, Packed, Byte, 1, {8, 0, 0, 0}, {0xFF0000, 0, 0, 0}},
    {"PF_RG8", 2, Packed, Byte, 2, {8, 8, 0, 0}, {0xFF0000, 0xFF00, 0, 0}, {8, 0, 0, 0}},
};
// clang-format on
static_assert(std::size(_pixelFormats) == PF_COUNT);

} // namespace

// A number outside the enum gets the row of PF_UNKNOWN, with no bytes, flags or channels. The
// assertion above notices a missing row but not two that are swapped. The reference is to a
// constant table and stays valid.
const PixelFormatDescription& describe(PixelFormat format)
{
    return _pixelFormats[format < PF_COUNT ? format : PF_UNKNOWN];
}

// True for the DXT and PVRTC rows, whose pixels cannot be addressed one by one.
bool isCompressed(PixelFormat format)
{
    return describe(format).flags & Compressed;
}

// 0 for compressed formats as well as for PF_UNKNOWN, so a buffer for blocks has to be sized with
// getMemorySize.
unsigned getNumElemBytes(PixelFormat format)
{
    return describe(format).elemBytes;
}

// The room a pixel takes, not the sum of its channels: PF_X8R8G8B8 gives 32 although its channels
// use 24.
unsigned getNumElemBits(PixelFormat format)
{
    return getNumElemBytes(format) * 8;
}

// Red, green, blue, alpha, within the pixel read as one number. Formats whose rows name no masks,
// such as PF_FLOAT16_R, give zeros. A mask alone does not prove a channel: PF_X8R8G8B8 has one for
// alpha but an alpha depth of 0.
std::array<uint32_t, 4> getBitMasks(PixelFormat format)
{
    return describe(format).masks;
}

// In the same order as the masks; a depth of 0 means that the format lacks the channel.
std::array<uint8_t, 4> getBitDepths(PixelFormat format)
{
    return describe(format).bits;
}

// The sides are 64 bits wide so that their products are not cut to 32 bits before a caller
// compares them with a file's length.
uint64_t getMemorySize(uint64_t width, uint64_t height, uint64_t depth, PixelFormat format)
{
    // Sides are rounded up to whole blocks: 5 by 3 pixels need 2 by 1 blocks, 16 bytes in DXT1,
    // and a level of 1 by 1 still takes a full block. Each slice has blocks of its own.
    const uint64_t blocks = ((width + 3) / 4) * ((height + 3) / 4) * depth;
    switch (format) {
    case PF_DXT1: return blocks * 8;
    case PF_DXT2:
    case PF_DXT3:
    case PF_DXT4:
    case PF_DXT5: return blocks * 16;
    case PF_PVRTC_RGB2:
    // Small pictures are counted as at least 16 by 8 pixels at two bits each, which is 32 bytes.
    // The four-bit formats reach the same 32 bytes with 8 by 8. Adding 7 rounds up to whole bytes.
    case PF_PVRTC_RGBA2: return (std::max<uint64_t>(width, 16) * std::max<uint64_t>(height, 8) * 2 + 7) / 8;
    case PF_PVRTC_RGB4:
    case PF_PVRTC_RGBA4: return (std::max<uint64_t>(width, 8) * std::max<uint64_t>(height, 8) * 4 + 7) / 8;
    // PF_UNKNOWN gives 0 here, so a size of 0 is no proof that a picture fits.
    default: return width * height * depth * getNumElemBytes(format);
    }
}

// `mipmaps` counts the levels after the first, so 0 still gives one level. An 8 by 8 DXT1 picture
// with 3 more levels takes 32 + 8 + 8 + 8 = 56 bytes, and 336 with six faces.
uint64_t calculateSize(unsigned mipmaps, unsigned faces, uint32_t width, uint32_t height, uint32_t depth,
                       PixelFormat format)
{
    uint64_t size = 0;
    // The counter is wider than `mipmaps`, so the loop ends even for the largest count.
    for (uint64_t level = 0; level <= mipmaps; ++level) {
        size += getMemorySize(width, height, depth, format);
        // Has to shrink the sides just as Level::next does in the DDS decoder, or the size checked
        // there would differ from what is read and written.
        width = halved(width);
        height = halved(height);
        depth = halved(depth);
    }
    return size * faces;
}

} // namespace qerro2d
