/*
 * Computes MD5, SHA-1 and HMAC-MD5 over input that may come in pieces. `add` gathers bytes into
 * blocks and has the algorithm's `mix` work each full one into the state; `Final` pads the rest
 * and writes the digest. The HMAC runs two MD5 hashes, which `SetParameter` must start from the
 * key beforehand.
 */
#include "net/security/hashes.h"

#include <cmath>

namespace GNET {
namespace {

// Results are stored with `storeLE`, so swapping first yields big-endian bytes on any processor.
template <std::endian Order, class T>
T inOrder(T value)
{
    return Order == std::endian::little ? value : base::byteSwapped(value);
}

std::array<uint32_t, 64> sineTable()
{
    std::array<uint32_t, 64> table;
    // Each entry is the whole part of 2^32 times |sin(step + 1)|, in radians; the first is
    // 0xd76aa478.
    for (size_t step = 0; step < table.size(); ++step)
        table[step] = static_cast<uint32_t>(std::ldexp(std::abs(std::sin(step + 1.0)), 32));
    return table;
}

template <class State>
void addTo(State& state, const State& mixed)
{
    std::ranges::transform(state, mixed, state.begin(), std::plus());
}

// The key must fit one block, or the copy would overrun it; a shorter one is filled up with zeros
// before the pad is applied.
MD5Hash startedWithPad(const Octets& key, uint8_t pad)
{
    std::array<uint8_t, kHashBlockSize> block{};
    std::ranges::copy(key, block.begin());
    for (uint8_t& byte : block)
        byte ^= pad;
    MD5Hash hash;
    hash.add(block);
    return hash;
}

} // namespace

void Md5::mix(State& state, const uint8_t* block)
{
    static const std::array<uint32_t, 64> sines = sineTable();
    constexpr int kShifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

    State mixed = state;
    for (size_t step = 0; step < sines.size(); ++step) {
        const auto [a, b, c, d] = mixed;
        const size_t round = step / 16;
        const uint32_t choices[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
        // Each round reads the sixteen words in another order: step 16 gives 5 * 16 + 1 = 81, and
        // 81 % 16 picks word 1, at byte 4.
        const size_t words[] = {step, 5 * step + 1, 3 * step + 5, 7 * step};
        const uint32_t sum = a + choices[round] + sines[step] + base::loadLE<uint32_t>(block + words[round] % 16 * 4);
        mixed = {d, b + std::rotl(sum, kShifts[round][step % 4]), b, c};
    }
    addTo(state, mixed);
}

void Sha1::mix(State& state, const uint8_t* block)
{
    constexpr uint32_t kRoundConstants[] = {0x5a827999, 0x6ed9eba1, 0x8f1bbcdc, 0xca62c1d6};

    std::array<uint32_t, 80> words;
    State mixed = state;
    for (size_t step = 0; step < words.size(); ++step) {
        // The first sixteen words come from the block, later ones from earlier words: word 16
        // combines words 13, 8, 2 and 0.
        words[step] = step < 16 ? base::loadBE<uint32_t>(block + step * 4)
                                : std::rotl(words[step - 3] ^ words[step - 8] ^ words[step - 14] ^ words[step - 16], 1);
        const auto [a, b, c, d, e] = mixed;
        const size_t round = step / 20;
        const uint32_t choices[] = {(b & c) | (~b & d), b ^ c ^ d, (b & c) | (b & d) | (c & d), b ^ c ^ d};
        mixed = {std::rotl(a, 5) + choices[round] + e + kRoundConstants[round] + words[step], a, std::rotl(b, 30), c,
                 d};
    }
    addTo(state, mixed);
}

template <class Algorithm>
Octets BlockHash<Algorithm>::Digest(const Octets& bytes)
{
    BlockHash hash;
    hash.add(bytes.view());
    Octets digest;
    hash.Final(digest);
    return digest;
}

template <class Algorithm>
void BlockHash<Algorithm>::add(base::ByteView bytes)
{
    for (const uint8_t byte : bytes) {
        m_block[m_byteCount % kHashBlockSize] = byte;
        if (++m_byteCount % kHashBlockSize == 0)
            Algorithm::mix(m_state, m_block.data());
    }
}

template <class Algorithm>
void BlockHash<Algorithm>::Final(Octets& digest)
{
    std::array<uint8_t, sizeof(uint64_t)> bitCount;
    // Taken before the padding, which also passes through `add` and raises the byte count.
    base::storeLE(bitCount.data(), inOrder<Algorithm::kOrder>(m_byteCount * 8));
    add(std::array<uint8_t, 1>{0x80});
    // Zeros run until just the 8 bytes of the length are left in a block. A 3-byte message gets
    // 0x80 and 52 zeros; one of 60 bytes spills into a second block.
    while ((m_byteCount + bitCount.size()) % kHashBlockSize != 0)
        add(std::array<uint8_t, 1>{0});
    add(bitCount);

    digest.clear();
    for (const uint32_t word : m_state)
        base::storeLE(digest.extend(sizeof word), inOrder<Algorithm::kOrder>(word));
}

// The member templates are defined in this source file, so another algorithm needs its own line
// here.
template class BlockHash<Md5>;
template class BlockHash<Sha1>;

void HMAC_MD5Hash::SetParameter(const Octets& key)
{
    // A key longer than a block is replaced by its digest, which keeps the precondition of
    // `startedWithPad`.
    const Octets fitting = key.size() > kHashBlockSize ? MD5Hash::Digest(key) : key;
    m_inner = startedWithPad(fitting, 0x36);
    m_outer = startedWithPad(fitting, 0x5C);
}

void HMAC_MD5Hash::Final(Octets& mac)
{
    // `mac` first carries the inner digest into the outer hash, then receives the result. Neither
    // hash is started afresh here, so the next MAC needs `SetParameter` again.
    m_inner.Final(mac);
    m_outer.Update(mac);
    m_outer.Final(mac);
}

} // namespace GNET
