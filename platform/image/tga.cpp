/*
 * Decodes true-colour and grey TGA files, plain or run-length coded. `decode_tga` checks the
 * header, has `unpack_runs` expand coded data, and turns each stored pixel into RGB or RGBA with
 * `colour_at`. Rows stored from the bottom up are flipped at the end.
 */
#include "platform/image/codecs.h"

namespace plat {
namespace {

struct TgaHeader {
    uint8_t id_size;
    uint8_t has_colour_map;
    uint8_t type;
    uint8_t unused[9];
    uint16_t width;
    uint16_t height;
    uint8_t pixel_bits;
    uint8_t descriptor;
};
// The header is copied straight from the file, so there must be no padding.
static_assert(sizeof(TgaHeader) == 18);

constexpr uint8_t true_colour = 2, grey = 3, run_length_coded = 8;
constexpr uint8_t top_row_first = 0x20;

/// `count` pixels as the file stores them; empty when the data ends early or runs over.
base::Bytes unpack_runs(base::ByteView data, size_t count, size_t pixel_size)
{
    base::Bytes pixels;
    while (count > 0 && !data.empty()) {
        const bool repeated = data[0] & 0x80;
        // 0x82 repeats the one pixel after it three times; 0x02 is followed by three pixels of
        // their own.
        const size_t run = (data[0] & 0x7F) + 1;
        const size_t stored = (repeated ? 1 : run) * pixel_size;
        // `stored` may be at most one less than what is left, because the leading byte counts too.
        if (run > count || stored >= data.size())
            break;
        for (size_t copy = 0; copy < (repeated ? run : 1); ++copy)
            pixels.insert(pixels.end(), data.begin() + 1, data.begin() + 1 + stored);
        data = data.subspan(1 + stored);
        count -= run;
    }
    return count == 0 ? pixels : base::Bytes();
}

uint32_t colour_at(const uint8_t* at, size_t pixel_size)
{
    if (pixel_size == 1)
        return rgba(at[0], at[0], at[0], 255);
    if (pixel_size == 2) {
        // Five bits each, red from bit 10 up; the top bit is ignored, so 0x7C00 is opaque red.
        const auto word = base::loadLE<uint16_t>(at);
        return rgba(widened(word, 10, 5), widened(word, 5, 5), widened(word, 0, 5), 255);
    }
    return rgba(at[2], at[1], at[0], pixel_size == 4 ? at[3] : 255);
}

} // namespace

std::optional<Image> decode_tga(base::ByteView file)
{
    TgaHeader header;
    // The first byte is the length of the id text between header and pixels. With this check the
    // `subspan` below stays within the file.
    if (file.size() < sizeof header || file.size() < sizeof header + file[0])
        return std::nullopt;
    std::memcpy(&header, file.data(), sizeof header);

    // Types 10 and 11 are the coded forms of 2 and 3.
    const int kind = header.type & ~run_length_coded;
    const int bits = header.pixel_bits;
    const bool known = kind == grey ? bits == 8 : kind == true_colour && (bits == 16 || bits == 24 || bits == 32);
    if (!known || header.has_colour_map || !is_picture_size(header.width, header.height))
        return std::nullopt;

    const size_t count = size_t(header.width) * header.height;
    const size_t stored_size = bits / 8;
    base::ByteView stored = file.subspan(sizeof header + header.id_size);
    base::Bytes unpacked;
    // `unpacked` owns the bytes that `stored` then points to, so it has to outlive the loop below.
    // Damaged runs give an empty result, which the size check refuses.
    if (header.type & run_length_coded)
        stored = unpacked = unpack_runs(stored, count, stored_size);
    if (stored.size() < count * stored_size)
        return std::nullopt;

    const size_t channels = bits == 32 ? 4 : 3;
    base::Bytes pixels(count * channels);
    for (size_t i = 0; i < count; ++i) {
        const uint32_t colour = colour_at(&stored[i * stored_size], stored_size);
        // With three channels the copy leaves out the alpha, the highest byte.
        std::memcpy(&pixels[i * channels], &colour, channels);
    }
    // Without this bit the file starts with the bottom row, while `Pixels` starts at the top.
    if (!(header.descriptor & top_row_first))
        flip_rows(pixels, header.height);
    return Image(header.width, header.height, channels == 4, std::move(pixels));
}

} // namespace plat
