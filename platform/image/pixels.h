#pragma once

#include "base/bytes.h"

namespace plat {

/// Raw formats are bytes in the order named, or 16-bit numbers with red at the top. Alpha is never premultiplied.
enum class PixelFormat {
    RGBA8888 = 0,
    RGB888 = 1,
    RGB565 = 2,
    RGBA4444 = 6,
    // Compressed:
    PVRTC4 = 8,
    PVRTC2,
    ETC1,
    ATC_EXPLICIT_ALPHA,
    ATC_INTERPOLATED_ALPHA,
    DXT1,
    DXT3,
    DXT5,
};

constexpr bool is_compressed(PixelFormat format)
{
    return format >= PixelFormat::PVRTC4;
}

/// No picture is wider or higher, so that a damaged header can't ask for the whole memory.
constexpr int max_picture_side = 8192;

constexpr bool is_picture_size(int64_t width, int64_t height)
{
    return width > 0 && height > 0 && width <= max_picture_side && height <= max_picture_side;
}

size_t byte_size(PixelFormat format, int width, int height);

/// A picture in someone else's memory: packed rows, or blocks, from the top.
struct Pixels {
    PixelFormat format = PixelFormat::RGBA8888;
    int width = 0;
    int height = 0;
    base::ByteView bytes;
    /// ETC1 has no alpha; a second picture of the same size may hold it in its red.
    base::ByteView alpha_bytes;

    /// The size is possible, and there are enough bytes for it.
    bool is_whole() const;
};

/// Whole raw pixels in another raw format; lower bits are cut off.
base::Bytes converted(const Pixels& pixels, PixelFormat format);

/// Turns packed rows upside down.
void flip_rows(std::span<uint8_t> rows, int height);

/// Four bytes that lie in memory as r, g, b, a.
constexpr uint32_t rgba(uint32_t red, uint32_t green, uint32_t blue, uint32_t alpha)
{
    return red | green << 8 | blue << 16 | alpha << 24;
}

/// The `count` bits of `word` from `first` up, repeated to fill a byte, so that all ones become 255.
constexpr uint32_t widened(uint64_t word, int first, int count)
{
    uint32_t byte = (word >> first & ((1u << count) - 1)) << (8 - count);
    for (; count < 8; count *= 2)
        byte |= byte >> count;
    return byte;
}

} // namespace plat
