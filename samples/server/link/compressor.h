#pragma once

#include "base/bytes.h"

#include <unordered_map>

namespace sample {

/// The codes of RFC 2118, one call each.
class MppcCodes {
public:
    MppcCodes& bits(uint32_t value, int count);
    MppcCodes& literal(uint8_t byte);
    MppcCodes& copy(size_t offset, size_t length);
    MppcCodes& endBlock();

    base::Bytes bytes;

private:
    int m_free = 0; ///< bits left in the last byte
};

/// Makes the compressed stream that a client expects. It finds other matches than the client's own compressor.
class Compressor {
public:
    /// Whole blocks that hold all of `plain`.
    base::Bytes compress(base::ByteView plain);

private:
    void addBlock(base::ByteView plain, MppcCodes& codes);

    base::Bytes m_history;
    std::unordered_map<uint32_t, size_t> m_lastSeen; ///< by three bytes
};

} // namespace sample
