#include "samples/server/link/compressor.h"

#include <utility>

namespace sample {
namespace {

constexpr size_t kHistorySize = 8192;

} // namespace

MppcCodes& MppcCodes::bits(uint32_t value, int count)
{
    while (count-- > 0) {
        if (m_free == 0) {
            bytes.push_back(0);
            m_free = 8;
        }
        bytes.back() |= (value >> count & 1) << --m_free;
    }
    return *this;
}

MppcCodes& MppcCodes::literal(uint8_t byte)
{
    return (byte & 0x80 ? bits(0b10, 2) : bits(0, 1)).bits(byte, 7);
}

MppcCodes& MppcCodes::copy(size_t offset, size_t length)
{
    if (offset >= 320)
        bits(0b110, 3).bits(offset - 320, 13);
    else if (offset >= 64)
        bits(0b1110, 4).bits(offset - 64, 8);
    else
        bits(0b1111, 4).bits(offset, 6);

    if (length == 3)
        return bits(0, 1);
    int ones = 1;
    while (length >= size_t{4} << ones)
        ++ones;
    return bits(~0u, ones).bits(0, 1).bits(length, ones + 1);
}

MppcCodes& MppcCodes::endBlock()
{
    bits(0b1111'000000, 10).m_free = 0;
    return *this;
}

base::Bytes Compressor::compress(base::ByteView plain)
{
    MppcCodes codes;
    while (!plain.empty()) {
        const size_t count = std::min(plain.size(), kHistorySize - m_history.size());
        addBlock(plain.first(count), codes);
        plain = plain.subspan(count);
        if (m_history.size() == kHistorySize)
            *this = {};
    }
    return std::move(codes.bytes);
}

void Compressor::addBlock(base::ByteView plain, MppcCodes& codes)
{
    size_t here = m_history.size();
    m_history.insert(m_history.end(), plain.begin(), plain.end());
    while (here < m_history.size()) {
        size_t length = 0;
        if (here + 3 <= m_history.size()) {
            const uint32_t key = m_history[here] << 16 | m_history[here + 1] << 8 | m_history[here + 2];
            const size_t there = std::exchange(m_lastSeen.try_emplace(key, here).first->second, here);
            while (there < here && here + length < m_history.size() &&
                   m_history[there + length] == m_history[here + length])
                ++length;
            if (length > 0)
                codes.copy(here - there, length);
        }
        if (length == 0)
            codes.literal(m_history[here]);
        here += std::max<size_t>(length, 1);
    }
    codes.endBlock();
}

} // namespace sample
