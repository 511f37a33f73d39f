#pragma once

#include "net/security/security.h"

#include <array>
#include <bit>

namespace GNET {

inline constexpr size_t kHashBlockSize = 64;

/// RFC 1321.
struct Md5 {
    using State = std::array<uint32_t, 4>;
    static constexpr State kStart{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    static constexpr std::endian kOrder = std::endian::little;
    static void mix(State& state, const uint8_t* block);
};

/// FIPS 180-1.
struct Sha1 {
    using State = std::array<uint32_t, 5>;
    static constexpr State kStart{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0};
    static constexpr std::endian kOrder = std::endian::big;
    static void mix(State& state, const uint8_t* block);
};

/// The blocks and the padding that both algorithms have in common. An object serves one digest.
template <class Algorithm>
class BlockHash final : public Transform<BlockHash<Algorithm>> {
public:
    static Octets Digest(const Octets& bytes);

    void add(base::ByteView bytes);
    void Update(Octets& buffer) override { add(buffer.view()); }
    void Final(Octets& digest) override;

private:
    typename Algorithm::State m_state = Algorithm::kStart;
    std::array<uint8_t, kHashBlockSize> m_block{};
    uint64_t m_byteCount = 0;
};

using MD5Hash = BlockHash<Md5>;
using SHA1Hash = BlockHash<Sha1>;

/// RFC 2104. One key serves one MAC.
class HMAC_MD5Hash final : public Transform<HMAC_MD5Hash> {
public:
    void SetParameter(const Octets& key) override;
    void Update(Octets& buffer) override { m_inner.Update(buffer); }
    void Final(Octets& mac) override;

private:
    MD5Hash m_inner;
    MD5Hash m_outer;
};

} // namespace GNET
