/*
 * Turns numbers and byte runs into big-endian bytes and back, where the leading one bits of a
 * compact number's first byte tell the reader its length.
 */
#include "samples/server/link/wire.h"

namespace sample {

Writer& Writer::number(uint64_t value, int size)
{
    // `size` drops before it serves as the shift, so the highest byte goes first: for two bytes, 8
    // and then 0.
    while (size-- > 0)
        bytes.push_back(static_cast<uint8_t>(value >> size * 8));
    return *this;
}

Writer& Writer::compact(uint32_t value)
{
    const int size = value >> 7 == 0 ? 1 : value >> 14 == 0 ? 2 : value >> 29 == 0 ? 4 : 5;
    // 300 takes two bytes: 0x8000 + 0x12C gives 81 2C, whose single leading one bit has
    // Reader::compact compute 1 << 8 | 0x2C.
    constexpr uint64_t kPrefixes[] = {0, 0, 0x8000, 0, 0xC0000000, 0xE000000000};
    return number(kPrefixes[size] + value, size);
}

Writer& Writer::raw(base::ByteView more)
{
    bytes.insert(bytes.end(), more.begin(), more.end());
    return *this;
}

base::ByteView Reader::raw(size_t count)
{
    // Checked before m_rest moves, so a refused read takes nothing.
    if (count > m_rest.size())
        throw std::out_of_range("the data ends too early");
    const base::ByteView taken = m_rest.first(count);
    m_rest = m_rest.subspan(count);
    return taken;
}

uint32_t Reader::number(int size)
{
    uint32_t value = 0;
    for (const uint8_t byte : raw(size))
        value = value << 8 | byte;
    return value;
}

uint32_t Reader::compact()
{
    const uint32_t first = number(1);
    switch (std::countl_one(static_cast<uint8_t>(first))) {
    case 0: return first;
    case 1: return (first - 0x80) << 8 | number(1);
    case 2: return (first - 0xC0) << 24 | number(3);
    default: return number(4);
    }
}

base::Bytes frameBytes(uint32_t type, base::ByteView payload)
{
    return Writer().compact(type).octets(payload).bytes;
}

} // namespace sample
