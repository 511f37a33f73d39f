/*
 * Knows how many bytes a picture takes in each format, checks that they are there, and converts
 * between the raw formats. RGBA8888 is the hub: `converted` first unpacks 16-bit pixels to it, and
 * `repacked` makes the wanted format from three or four bytes a pixel. The loops trust the sizes
 * they are given, so pixels from outside need `is_whole` first.
 */
#include "platform/image/pixels.h"

namespace plat {
namespace {

/// `pack` makes a number of `Size` bytes from r, g, b, a.
template <size_t Size, class Pack>
base::Bytes repacked(const Pixels& pixels, Pack pack)
{
    const size_t step = byte_size(pixels.format, 1, 1);
    base::Bytes result(size_t(pixels.width) * pixels.height * Size);
    const uint8_t* in = pixels.bytes.data();
    for (uint8_t *out = result.data(), *end = out + result.size(); out != end; out += Size, in += step) {
        const uint32_t packed = pack(in[0], in[1], in[2], step == 4 ? in[3] : 255);
        // Copies the low bytes, so with a `Size` of 3 the alpha on top is dropped.
        std::memcpy(out, &packed, Size);
    }
    return result;
}

uint32_t rgb565(uint32_t red, uint32_t green, uint32_t blue, uint32_t)
{
    // Red 255, green 128, blue 8 give 0xF800 | 0x400 | 1 = 0xFC01.
    return (red & 0xF8) << 8 | (green & 0xFC) << 3 | blue >> 3;
}

uint32_t rgba4444(uint32_t red, uint32_t green, uint32_t blue, uint32_t alpha)
{
    // 0x12, 0x34, 0x56, 0x78 become 0x1357.
    return (red & 0xF0) << 8 | (green & 0xF0) << 4 | (blue & 0xF0) | alpha >> 4;
}

/// 16-bit pixels as RGBA8888.
base::Bytes unpacked(const Pixels& pixels)
{
    base::Bytes result(byte_size(PixelFormat::RGBA8888, pixels.width, pixels.height));
    const uint8_t* in = pixels.bytes.data();
    for (uint8_t *out = result.data(), *end = out + result.size(); out != end; out += 4, in += 2) {
        const uint32_t word = in[0] | in[1] << 8;
        // Widening doesn't bring back the bits that were cut off: 0xFC01 turns into 255, 130, 8,
        // though its green may have been 128.
        const uint32_t pixel =
            pixels.format == PixelFormat::RGB565
                ? rgba(widened(word, 11, 5), widened(word, 5, 6), widened(word, 0, 5), 255)
                : rgba(widened(word, 12, 4), widened(word, 8, 4), widened(word, 4, 4), widened(word, 0, 4));
        std::memcpy(out, &pixel, sizeof pixel);
    }
    return result;
}

} // namespace

size_t byte_size(PixelFormat format, int width, int height)
{
    const size_t pixels = size_t(width) * height;
    // Blocks at the edges count in full: 5 x 5 pixels take 2 x 2 blocks, 32 bytes in ETC1.
    const size_t blocks = size_t((width + 3) / 4) * ((height + 3) / 4);
    switch (format) {
    case PixelFormat::RGBA8888: return pixels * 4;
    case PixelFormat::RGB888: return pixels * 3;
    case PixelFormat::RGB565:
    case PixelFormat::RGBA4444: return pixels * 2;
    // PVRTC has at least two blocks each way, as its decoder blends neighbours, so even 4 x 4
    // pixels take 8 * 8 / 2 = 32 bytes.
    case PixelFormat::PVRTC4: return size_t(std::max(width, 8)) * std::max(height, 8) / 2;
    case PixelFormat::PVRTC2: return size_t(std::max(width, 16)) * std::max(height, 8) / 4;
    case PixelFormat::ETC1:
    case PixelFormat::DXT1: return blocks * 8;
    case PixelFormat::ATC_EXPLICIT_ALPHA:
    case PixelFormat::ATC_INTERPOLATED_ALPHA:
    case PixelFormat::DXT3:
    case PixelFormat::DXT5: return blocks * 16;
    }
    // A number that names no format gets here, and `is_whole` refuses the size 0.
    return 0;
}

bool Pixels::is_whole() const
{
    if (!is_picture_size(width, height))
        return false;
    const bool is_pvrtc = format == PixelFormat::PVRTC4 || format == PixelFormat::PVRTC2;
    // The PVRTC decoder wraps around with bit masks, which only works for powers of two.
    if (is_pvrtc && !(std::has_single_bit(unsigned(width)) && std::has_single_bit(unsigned(height))))
        return false;
    const size_t size = byte_size(format, width, height);
    return size > 0 && bytes.size() >= size && (alpha_bytes.empty() || alpha_bytes.size() >= size);
}

base::Bytes converted(const Pixels& pixels, PixelFormat format)
{
    // Bytes beyond the picture's end are left out of the copy.
    if (format == pixels.format)
        return {pixels.bytes.begin(), pixels.bytes.begin() + byte_size(format, pixels.width, pixels.height)};
    // The unpacked bytes are a temporary that lives until the inner call has returned its own
    // copy. That call sees RGBA8888, so it goes no deeper.
    if (pixels.format == PixelFormat::RGB565 || pixels.format == PixelFormat::RGBA4444)
        return converted({PixelFormat::RGBA8888, pixels.width, pixels.height, unpacked(pixels)}, format);
    switch (format) {
    case PixelFormat::RGB888: return repacked<3>(pixels, rgba);
    case PixelFormat::RGB565: return repacked<2>(pixels, rgb565);
    case PixelFormat::RGBA4444: return repacked<2>(pixels, rgba4444);
    default: return repacked<4>(pixels, rgba);
    }
}

void flip_rows(std::span<uint8_t> rows, int height)
{
    // `height` must not be 0. Of five rows, 0 and 4 then 1 and 3 change places, and row 2 stays.
    const size_t row_size = rows.size() / height;
    for (int top = 0, bottom = height - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(&rows[top * row_size], &rows[top * row_size] + row_size, &rows[bottom * row_size]);
}

} // namespace plat
