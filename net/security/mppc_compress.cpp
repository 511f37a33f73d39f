/*
 * Collects input in a history of 8192 bytes and turns it into literals and copies of earlier
 * bytes. Update compresses a block whenever the history is full, and Final also closes a partly
 * filled one. Between calls m_position + m_pending stays below the history size, so there is room
 * for at least one more byte.
 */
#include "net/security/mppc.h"

#include <bit>

namespace GNET {
namespace {

constexpr size_t kShortestCopy = 3;

/// Packs codes, most significant bit first, into room that the caller has made.
class BitWriter {
public:
    explicit BitWriter(uint8_t* out) : m_out(out) {}

    // 0x41 goes out as its own 8 bits; 0xC1 becomes 10 followed by 1000001.
    void literal(uint8_t byte) { byte < 0x80 ? put(byte, 8) : put(0b10 << 7 | (byte & 0x7F), 9); }

    void offset(size_t distance)
    {
        if (distance < 64)
            put(0b1111 << 6 | distance, 10);
        else if (distance < 320)
            put(0b1110 << 8 | (distance - 64), 12);
        else
            put(0b110 << 13 | (distance - 320), 16);
    }

    void length(size_t count)
    {
        if (count == kShortestCopy)
            return put(0, 1);
        const int width = std::bit_width(count) - 1;
        const size_t topBit = size_t{1} << width;
        // A length of 10 has width 3 and topBit 8: the prefix 110, then 10 - 8 = 2 as 010.
        put((topBit - 2) << width | (count - topBit), 2 * width);
    }

    /// Ends the block; answers where its last byte ends.
    uint8_t* finish()
    {
        offset(0);
        return m_out + (m_count > 0);
    }

private:
    void put(uint64_t code, int width)
    {
        m_bits = m_bits << width | code;
        m_count += width;
        // Stores the unfinished byte too, with zeros behind it. The next put writes it again with
        // more bits, so only whole bytes move m_out on.
        base::storeBE(m_out, m_bits << (64 - m_count));
        m_out += m_count / 8;
        m_count %= 8;
    }

    uint8_t* m_out;
    uint64_t m_bits = 0;
    int m_count = 0;
};

} // namespace

void Compress::compress_block(Octets& out)
{
    // No byte costs more than nine bits; the rest is for the end code and the writer's whole-word stores.
    const size_t start = out.size();
    uint8_t* const block = out.extend(m_pending * 9 / 8 + 16);
    BitWriter writer(block);

    const uint8_t* const history = m_history.data();
    const size_t end = m_position + std::exchange(m_pending, 0);
    size_t here = m_position;
    while (end - here >= kShortestCopy) {
        // Entries outlive a restart of the history and may point at or past `here`. The test below
        // refuses those, and comparing the bytes settles the rest.
        const size_t there = std::exchange(m_lastSeen[history[here]], static_cast<uint16_t>(here));
        if (there < here && std::memcmp(history + there, history + here, kShortestCopy) == 0) {
            // The source may run into the bytes being matched: "aaaaaa" becomes one literal and a
            // copy with offset 1 and length 5.
            const size_t length = std::mismatch(history + here, history + end, history + there).first - history - here;
            writer.offset(here - there);
            writer.length(length);
            here += length;
        } else {
            writer.literal(history[here++]);
        }
    }
    // Fewer than three bytes are left, too few for a copy.
    while (here < end)
        writer.literal(history[here++]);

    out.resize(start + (writer.finish() - block));
    m_position = end % kMppcHistorySize;
}

void Compress::Update(Octets& buffer)
{
    const Octets input = std::exchange(buffer, {});
    for (base::ByteView rest = input.view(); !rest.empty();) {
        const size_t room = kMppcHistorySize - m_position - m_pending;
        const size_t count = std::min(room, rest.size());
        std::memcpy(&m_history[m_position + m_pending], rest.data(), count);
        m_pending += count;
        rest = rest.subspan(count);
        if (count == room)
            compress_block(buffer);
    }
}

void Compress::Final(Octets& buffer)
{
    if (buffer.empty() && m_pending == 0)
        return;
    // If this fills the history exactly, the call after it adds a block that holds just the end
    // code.
    Update(buffer);
    compress_block(buffer);
}

} // namespace GNET
