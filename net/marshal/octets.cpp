/*
 * Holds bytes in reference-counted blocks that copies share until one of them is written. Before a
 * write, `reserve`, `extend`, `unique` or the non-const `begin` moves a shared buffer to a block
 * of its own by way of `reallocate`. Pointers into a buffer can therefore go stale with a write.
 */
#include "net/marshal/octets.h"

#include <bit>
#include <cstdio>
#include <functional>
#include <new>
#include <stdexcept>

namespace GNET {
namespace {

constexpr size_t kSmallestCapacity = 16;
constexpr size_t kLargestCapacity = size_t{1} << 31;

// Up to 2^31, a capacity still fits the header's 32-bit fields after rounding up to a power of
// two.
size_t checked(size_t capacity)
{
    if (capacity > kLargestCapacity)
        throw std::length_error("Octets too long");
    return capacity;
}

// A count of 5 gives 16, 17 gives 32, and 32 stays 32.
size_t frob_size(size_t count)
{
    return std::bit_ceil(std::max(checked(count), kSmallestCapacity));
}

} // namespace

constinit Octets::Rep Octets::Rep::null{0, 0, 1};

Octets::Rep* Octets::Rep::create(size_t capacity)
{
    if (capacity == 0)
        return &null;
    return new (::operator new(sizeof(Rep) + checked(capacity))) Rep{static_cast<uint32_t>(capacity), 0, 1};
}

void Octets::Rep::releaseBlock() noexcept
{
    // Nobody can copy from the only owner meanwhile, which saves most buffers the locked instruction.
    if (!isShared() || references.fetch_sub(1, std::memory_order_acq_rel) == 1)
        ::operator delete(this);
}

Octets::Octets(const void* bytes, size_t count) : m_rep(Rep::create(count))
{
    if (count > 0)
        std::memcpy(extend(count), bytes, count);
}

void Octets::reallocate(size_t capacity)
{
    // The new capacity must be at least `size()`. The old block is let go last, because the bytes
    // come from it.
    Rep* fresh = Rep::create(capacity);
    fresh->length = m_rep->length;
    std::memcpy(fresh->data(), m_rep->data(), size());
    std::exchange(m_rep, fresh)->release();
}

bool Octets::holds(const void* byte) const
{
    constexpr std::less<const void*> before;
    return !before(byte, begin()) && before(byte, end());
}

Octets& Octets::reserve(size_t count)
{
    const size_t wanted = frob_size(count);
    if (capacity() >= wanted)
        return unique();
    reallocate(wanted);
    return *this;
}

Octets& Octets::resize(size_t count)
{
    reserve(count).m_rep->length = static_cast<uint32_t>(count);
    return *this;
}

Octets& Octets::clear()
{
    // A shared block is swapped for a new one of equal capacity, without copying bytes about to be
    // dropped. An empty buffer is left alone, since it may stand on `Rep::null`, which must not be
    // written.
    if (m_rep->isShared())
        *this = Octets(capacity());
    else if (!empty())
        m_rep->length = 0;
    return *this;
}

Octets& Octets::replace(const void* bytes, size_t count)
{
    // The bytes lie in the block that `clear` would give up or mark empty, so they are copied out
    // first.
    if (holds(bytes))
        return *this = Octets(bytes, count);
    clear();
    if (count > 0)
        std::memcpy(extend(count), bytes, count);
    return *this;
}

Octets& Octets::insert(const void* at, const void* bytes, size_t count)
{
    if (count == 0)
        return *this;
    // Sharing sends the write to a new block, so bytes taken from this very buffer stay where they are.
    const Octets source = holds(bytes) ? *this : Octets();
    // `at` becomes an offset before `extend` can move the block. Inserting 3 bytes at offset 4 of
    // 10 leaves a tail of 6: it moves from 4 to 7, and the gap at 4 is filled.
    const size_t offset = distance(m_rep->data(), at);
    const size_t tail = size() - offset;
    uint8_t* gap = extend(count) - tail;
    std::memmove(gap + count, gap, tail);
    std::memcpy(gap, bytes, count);
    return *this;
}

Octets& Octets::erase(size_t offset, size_t count)
{
    // Ranges past the end are cut: offset 8 and count 5 in 10 bytes erase 2.
    offset = std::min(offset, size());
    count = std::min(count, size() - offset);
    if (count == 0)
        return *this;
    uint8_t* gap = begin() + offset;
    std::memmove(gap, gap + count, size() - offset - count);
    m_rep->length -= static_cast<uint32_t>(count);
    return *this;
}

void Octets::dump() const
{
    for (const uint8_t byte : view())
        std::fprintf(stderr, "%02x ", byte);
    std::fputc('\n', stderr);
}

} // namespace GNET
