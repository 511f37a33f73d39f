#pragma once

#include "platform/image/pixels.h"

#include <array>

namespace plat {

/// 4 x 4 pixels, row by row, each as `rgba` makes it.
using Block = std::array<uint32_t, 16>;

/// Decodes a picture of `block_size`-byte blocks with `unpack(bytes, block)` into packed rows of `Channels` bytes a
/// pixel. What a block has beyond the picture's edges is dropped.
template <size_t Channels, class Unpack>
void decode_blocks(const uint8_t* in, size_t block_size, size_t width, size_t height, uint8_t* out, Unpack unpack)
{
    const size_t row_size = width * Channels;
    for (size_t y = 0; y < height; y += 4) {
        for (size_t x = 0; x < width; x += 4, in += block_size) {
            Block block;
            unpack(in, block);

            uint8_t* corner = out + y * row_size + x * Channels;
            const auto store = [&](size_t i) {
                std::memcpy(corner + i / 4 * row_size + i % 4 * Channels, &block[i], Channels);
            };
            if (x + 4 <= width && y + 4 <= height) {
#pragma GCC unroll 16
                for (size_t i = 0; i < 16; ++i)
                    store(i);
            } else {
                for (size_t i = 0; i < 16; ++i)
                    if (x + i % 4 < width && y + i / 4 < height)
                        store(i);
            }
        }
    }
}

} // namespace plat
