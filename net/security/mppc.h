#pragma once

// The bit stream of RFC 2118 without its packet headers. A copy with offset 0 ends a block and pads it to a whole
// byte; the history starts over when a block ends with it full.

#include "net/marshal/octets.h"

#include <array>

namespace GNET {

inline constexpr size_t kMppcHistorySize = 8192;

class Compress {
public:
    /// Takes `buffer` in and replaces it with the blocks that filled the history, if any.
    void Update(Octets& buffer);
    /// As Update, and closes a block with all that is still pending.
    void Final(Octets& buffer);

private:
    void compress_block(Octets& out);

    std::array<uint8_t, kMppcHistorySize> m_history{};
    std::array<uint16_t, 256> m_lastSeen{}; ///< by byte value, a position in the history
    size_t m_position = 0;
    size_t m_pending = 0; ///< bytes in the history after m_position that are not compressed yet
};

class Decompress {
public:
    /// Replaces `buffer` with all that can be decoded so far. The stream may be cut anywhere.
    void Update(Octets& buffer);
    /// The stream held an invalid code. All input from there on is dropped.
    bool IsBroken() const { return m_broken; }

private:
    size_t decode(size_t bitCount, Octets& out);

    static constexpr size_t kCopySlack = 16;

    std::array<uint8_t, kMppcHistorySize + kCopySlack> m_history{};
    size_t m_position = 0;
    base::Bytes m_input;    ///< between calls, the bytes of an incomplete code
    size_t m_bitOffset = 0; ///< where in the first of them it starts
    bool m_broken = false;
};

} // namespace GNET
