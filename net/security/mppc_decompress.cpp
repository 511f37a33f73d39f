/*
 * Decodes a bit stream that may be cut at any bit. Update appends the new bytes to those left
 * over, decode writes what it can into the history and from there to the output, and the unread
 * rest waits for the next call. The history has to restart at the same block ends as in the
 * compressor, or later offsets would point at the wrong bytes.
 */
#include "net/security/mppc.h"

#include <bit>

namespace GNET {
namespace {

constexpr int kLongestLengthPrefix = 11;

/// A number, and how many bits its code took.
struct Code {
    size_t value;
    size_t width;
};

// These read the code at the top of `bits`.

Code literalAt(uint64_t bits)
{
    const size_t high = bits >> 63;
    return {high << 7 | static_cast<size_t>(bits >> (56 - high) & 0x7F), 8 + high};
}

Code offsetAt(uint64_t bits)
{
    if (bits >> 60 == 0b1111)
        return {static_cast<size_t>(bits >> 54 & 0x3F), 10};
    if (bits >> 60 == 0b1110)
        return {static_cast<size_t>(bits >> 52 & 0xFF) + 64, 12};
    return {static_cast<size_t>(bits >> 48 & 0x1FFF) + 320, 16};
}

/// An invalid prefix gives a length that no history holds.
Code lengthAt(uint64_t bits)
{
    const int ones = std::countl_one(bits);
    if (ones == 0)
        return {3, 1};
    // The input is padded with zeros, so this many ones have all been received. The width of 0
    // lets decode refuse the code at once instead of waiting for more input.
    if (ones > kLongestLengthPrefix)
        return {kMppcHistorySize + 1, 0};
    const size_t width = ones + 1;
    // For 110010 there are two ones, so width is 3: 8 plus the next three bits, 010, gives 10 from
    // 6 bits.
    return {size_t{1} << width | static_cast<size_t>(bits << width >> (64 - width)), 2 * width};
}

/// Repeats what lies `offset` bytes back. May write up to 15 bytes too many.
void repeat(uint8_t* to, size_t offset, size_t length)
{
    constexpr size_t kStep = 16;
    const uint8_t* const from = to - offset;
    // From 16 bytes back, a step never overlaps its source. A shorter offset must go byte by byte,
    // because it reads what it has just written: offset 1 repeats the last byte. The bytes written
    // too many land in kCopySlack at worst.
    if (offset >= kStep) {
        for (size_t done = 0; done < length; done += kStep)
            std::memcpy(to + done, from + done, kStep);
    } else {
        for (size_t done = 0; done < length; ++done)
            to[done] = from[done];
    }
}

} // namespace

void Decompress::Update(Octets& buffer)
{
    if (m_broken) {
        buffer.clear();
        return;
    }
    const base::ByteView received = buffer.view();
    m_input.insert(m_input.end(), received.begin(), received.end());
    const size_t size = m_input.size();
    m_input.resize(size + sizeof(uint64_t)); // codes are read as whole words

    // The received bytes are in m_input by now, so the buffer can be emptied for the output.
    const size_t used = decode(size * 8, buffer.clear());

    m_input.resize(size);
    // With 21 bits used, two bytes go and decoding resumes at bit 5 of the third.
    m_input.erase(m_input.begin(), m_input.begin() + static_cast<ptrdiff_t>(used / 8));
    m_bitOffset = used % 8;
}

/// Answers the bit position of the first code that was not decoded.
size_t Decompress::decode(size_t bitCount, Octets& out)
{
    const uint8_t* const input = m_input.data();
    uint8_t* const history = m_history.data();
    size_t bit = m_bitOffset;
    size_t position = m_position;
    size_t delivered = position;

    while (true) {
        // At least 57 bits are valid after the shift; the longest offset and length together take
        // 16 + 24.
        const uint64_t bits = base::loadBE<uint64_t>(input + bit / 8) << bit % 8;
        if (bits >> 62 != 0b11) {
            // A code cut off by the end of the input is completed with padding, so its width
            // reaches past bitCount. It is then left whole for the next call.
            const Code literal = literalAt(bits);
            if (bit + literal.width > bitCount)
                break;
            if (position == kMppcHistorySize) {
                m_broken = true;
                break;
            }
            history[position++] = static_cast<uint8_t>(literal.value);
            bit += literal.width;
            continue;
        }

        const Code offset = offsetAt(bits);
        if (bit + offset.width > bitCount)
            break;
        if (offset.value == 0) {
            // Skips the padding: an end code that stops at bit 23 moves on to bit 24.
            bit = (bit + offset.width + 7) / 8 * 8;
            if (position == kMppcHistorySize) {
                // Must be delivered before the restart, since new bytes overwrite the history from
                // its beginning.
                out.append({history + delivered, history + position});
                delivered = position = 0;
            }
            continue;
        }

        const Code length = lengthAt(bits << offset.width);
        if (bit + offset.width + length.width > bitCount)
            break;
        // A copy may neither start before the history nor run past its end.
        if (offset.value > position || position + length.value > kMppcHistorySize) {
            m_broken = true;
            break;
        }
        repeat(history + position, offset.value, length.value);
        position += length.value;
        bit += offset.width + length.width;
    }

    out.append({history + delivered, history + position});
    m_position = position;
    return bit;
}

} // namespace GNET
