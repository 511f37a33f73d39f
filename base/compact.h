#pragma once

#include "base/bytes.h"

// The compact unsigned number of the wire and of several file formats: 1, 2, 4 or 5 bytes, big-endian, the length
// told by the top bits of the first byte.
namespace base {

inline constexpr size_t kMostCompactBytes = 5;

/// Writes at most kMostCompactBytes and answers how many.
inline size_t writeCompact(uint32_t value, uint8_t* out)
{
    if (value < 0x80) {
        out[0] = static_cast<uint8_t>(value);
        return 1;
    }
    if (value < 0x4000) {
        storeBE(out, static_cast<uint16_t>(value | 0x8000));
        return 2;
    }
    if (value < 0x20000000) {
        storeBE(out, value | 0xC0000000);
        return 4;
    }
    out[0] = 0xE0;
    storeBE(out + 1, value);
    return 5;
}

/// The length of the number that begins with `first`.
constexpr size_t compactLength(uint8_t first)
{
    return first < 0x80 ? 1 : first < 0xC0 ? 2 : first < 0xE0 ? 4 : 5;
}

/// The caller has checked that compactLength(at[0]) bytes are there.
inline uint32_t readCompact(const uint8_t* at)
{
    switch (compactLength(at[0])) {
    case 1: return at[0];
    case 2: return loadBE<uint16_t>(at) & 0x3FFF;
    case 4: return loadBE<uint32_t>(at) & 0x1FFFFFFF;
    default: return loadBE<uint32_t>(at + 1);
    }
}

} // namespace base
