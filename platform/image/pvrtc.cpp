#include "platform/image/codecs.h"

#include <array>

// A PVRTC picture is two small pictures, with one colour a block each, and a weight for every pixel. The small
// pictures are enlarged smoothly, wrapping around at the edges, and mixed by the weights.

namespace plat {
namespace {

constexpr int block_height = 4;
constexpr int full_weight = 8;

/// Five bits each of red, green and blue, and four of alpha.
using Colour = std::array<int, 4>;

struct Weight {
    enum Kind : uint8_t { stored, transparent, from_row, from_column, from_both };
    uint8_t value = 0;
    Kind kind = stored;
};

/// The first colour of a block gives its lowest bit to the block's mode.
Colour unpack_colour(uint32_t word, int lost_bits)
{
    const auto five = [&](int first, int count) { return int(widened(word, first, count) >> 3); };
    if (word & 0x8000)
        return {five(10, 5), five(5, 5), five(lost_bits, 5 - lost_bits), 15};
    return {five(8, 4), five(4, 4), five(lost_bits, 4 - lost_bits), int(word >> 12 & 7) << 1};
}

class Decoder {
public:
    explicit Decoder(const Pixels& pixels)
        : m_block_width(pixels.format == PixelFormat::PVRTC2 ? 8 : 4),
          m_columns(std::max(pixels.width / m_block_width, 2)), m_rows(std::max(pixels.height / block_height, 2)),
          m_colours(size_t(m_columns) * m_rows), m_weights(m_colours.size() * m_block_width * block_height)
    {
        for (int row = 0; row < m_rows; ++row)
            for (int column = 0; column < m_columns; ++column)
                read_block(&pixels.bytes[stored_index(column, row) * 8], column, row);
    }

    uint32_t pixel(int x, int y)
    {
        const int weight = mixed_weight(x, y);
        const Colour first = enlarged(0, x, y), second = enlarged(1, x, y);
        const auto mix = [&](int c) { return (first[c] * (full_weight - weight) + second[c] * weight) / full_weight; };
        return rgba(mix(0), mix(1), mix(2), weight_at(x, y).kind == Weight::transparent ? 0 : mix(3));
    }

private:
    static constexpr uint8_t steps[] = {0, 3, 5, full_weight};

    /// Blocks are stored with the bits of row and column interleaved, as far as both have bits.
    size_t stored_index(size_t column, size_t row) const
    {
        const int shared_bits = std::countr_zero(unsigned(std::min(m_columns, m_rows)));
        size_t index = (column | row) >> shared_bits << 2 * shared_bits;
        for (int bit = 0; bit < shared_bits; ++bit)
            index |= (row >> bit & 1) << 2 * bit | (column >> bit & 1) << (2 * bit + 1);
        return index;
    }

    void read_block(const uint8_t* bytes, int column, int row)
    {
        const auto bits = base::loadLE<uint32_t>(bytes);
        const auto colours = base::loadLE<uint32_t>(bytes + 4);
        const bool mode = colours & 1;
        m_colours[row * m_columns + column] = {unpack_colour(colours, 1), unpack_colour(colours >> 16, 0)};
        for (int y = 0; y < block_height; ++y)
            for (int x = 0; x < m_block_width; ++x)
                weight_at(column * m_block_width + x, row * block_height + y) =
                    m_block_width == 4 ? four_bit_weight(bits, mode, x, y) : two_bit_weight(bits, mode, x, y);
    }

    static Weight four_bit_weight(uint32_t bits, bool punch_through, int x, int y)
    {
        constexpr Weight punched[] = {{0}, {4}, {4, Weight::transparent}, {full_weight}};
        const int index = bits >> 2 * (y * 4 + x) & 3;
        return punch_through ? punched[index] : Weight{steps[index]};
    }

    /// One bit for each pixel, or two for every other one; then bits 0 and 20 say where the rest come from.
    static Weight two_bit_weight(uint32_t bits, bool chequered, int x, int y)
    {
        const int at = y * 8 + x;
        if (!chequered)
            return {steps[(bits >> at & 1) * 3]};
        const bool one_way = bits & 1;
        if ((x ^ y) & 1)
            return {0, !one_way ? Weight::from_both : bits >> 20 & 1 ? Weight::from_column : Weight::from_row};
        const int first = at & ~1;
        const int index = bits >> first & 3;
        const bool lends_a_bit = first == 0 || (first == 20 && one_way);
        return {steps[lends_a_bit ? (index >> 1) * 3 : index]};
    }

    Weight& weight_at(int x, int y)
    {
        const int width = m_columns * m_block_width;
        return m_weights[size_t(y & (m_rows * block_height - 1)) * width + (x & (width - 1))];
    }

    int mixed_weight(int x, int y)
    {
        const auto beside = [&] { return weight_at(x - 1, y).value + weight_at(x + 1, y).value; };
        const auto around = [&] { return weight_at(x, y - 1).value + weight_at(x, y + 1).value; };
        switch (const Weight own = weight_at(x, y); own.kind) {
        case Weight::from_row: return (beside() + 1) / 2;
        case Weight::from_column: return (around() + 1) / 2;
        case Weight::from_both: return (beside() + around() + 2) / 4;
        default: return own.value;
        }
    }

    /// One of the two small pictures at a pixel, with eight bits a channel.
    Colour enlarged(int which, int x, int y) const
    {
        // A block's colour is exact at its centre.
        x += m_columns * m_block_width - m_block_width / 2;
        y += m_rows * block_height - block_height / 2;
        const int across[] = {m_block_width - x % m_block_width, x % m_block_width};
        const int down[] = {block_height - y % block_height, y % block_height};

        Colour sum{};
        for (int corner = 0; corner < 4; ++corner) {
            const int column = (x / m_block_width + corner % 2) & (m_columns - 1);
            const int row = (y / block_height + corner / 2) & (m_rows - 1);
            const int share = across[corner % 2] * down[corner / 2] * (8 / m_block_width); // of 32
            for (int c = 0; c < 4; ++c)
                sum[c] += m_colours[row * m_columns + column][which][c] * share;
        }
        const auto wide = [](int value) { return (value >> 2) + (value >> 7); };
        return {wide(sum[0]), wide(sum[1]), wide(sum[2]), (sum[3] >> 1) + (sum[3] >> 5)};
    }

    int m_block_width;
    int m_columns;
    int m_rows;
    std::vector<std::array<Colour, 2>> m_colours;
    std::vector<Weight> m_weights;
};

} // namespace

void decode_pvrtc(const Pixels& pixels, uint8_t* out)
{
    Decoder decoder(pixels);
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x, out += 4)
            base::storeLE(out, decoder.pixel(x, y));
}

} // namespace plat
