/*
 * Implements copy-on-write for shared bytes. Changes go through writable, which first gives this
 * buffer a store of its own if others hold the present one or it cannot be written.
 */
#include "engine/base/buffer.h"

#include <cstdio>

namespace Lorivane {
namespace {

size_t grownFor(size_t size)
{
    constexpr size_t kSmallestCapacity = 16;
    // 17 bytes get room for 32, so repeated small inserts seldom reallocate.
    return std::bit_ceil(std::max(size, kSmallestCapacity));
}

} // namespace

XBuffer::XBuffer(size_t capacity)
{
    if (capacity > 0)
        writable(capacity);
}

XBuffer::XBuffer(base::Bytes bytes) : m_store(std::make_shared<XBufferOctets>(std::move(bytes))) {}

XBuffer::XBuffer(const void* data, size_t size) : XBuffer(data, static_cast<const uint8_t*>(data) + size) {}

XBuffer::XBuffer(const void* first, const void* last)
    : XBuffer(base::Bytes(static_cast<const uint8_t*>(first), static_cast<const uint8_t*>(last)))
{
}

base::Bytes& XBuffer::writable(size_t capacity)
{
    // Also true without a store, when the count is 0; the copy then starts out empty.
    if (GetRef() != 1 || !m_store->writable()) {
        // This view stays valid during the copy, because the old store is let go only by the
        // assignment below.
        const base::ByteView shared = bytes();
        base::Bytes copy;
        copy.reserve(std::max(capacity, this->capacity()));
        copy.assign(shared.begin(), shared.end());
        *this = XBuffer(std::move(copy));
    }
    base::Bytes& own = *m_store->writable();
    own.reserve(capacity);
    return own;
}

void XBuffer::reserve(size_t capacity)
{
    writable(grownFor(capacity));
}

void XBuffer::resize(size_t size)
{
    writable(grownFor(size)).resize(size);
}

void XBuffer::insert(const void* position, const void* data, size_t size)
{
    // Taken before writable, which may move the bytes and leave position pointing into the old
    // store.
    const ptrdiff_t offset = offsetOf(position);
    const auto* first = static_cast<const uint8_t*>(data);
    base::Bytes& own = writable(grownFor(this->size() + size));
    own.insert(own.begin() + offset, first, first + size);
}

void XBuffer::erase(const void* first, const void* last)
{
    const ptrdiff_t from = offsetOf(first), to = offsetOf(last);
    // Even with no extra room wanted, this call is needed to detach from other holders.
    base::Bytes& own = writable(0);
    own.erase(own.begin() + from, own.begin() + to);
}

void XBuffer::dump() const
{
    for (uint8_t byte : bytes())
        std::fprintf(stderr, "%02x ", byte);
    std::fputc('\n', stderr);
}

} // namespace Lorivane
