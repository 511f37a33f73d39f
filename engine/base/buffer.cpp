#include "engine/base/buffer.h"

#include <cstdio>

namespace Lorivane {

XBuffer::XBuffer(size_t capacity)
{
    if (capacity > 0)
        writable(capacity);
}

XBuffer::XBuffer(base::Bytes bytes) : m_own(std::make_shared<base::Bytes>(std::move(bytes))) {}

XBuffer::XBuffer(const void* data, size_t size) : XBuffer(data, static_cast<const uint8_t*>(data) + size) {}

XBuffer::XBuffer(const void* first, const void* last)
    : XBuffer(base::Bytes(static_cast<const uint8_t*>(first), static_cast<const uint8_t*>(last)))
{
}

XBuffer XBuffer::viewOf(base::ByteView bytes, std::shared_ptr<const void> owner)
{
    XBuffer buffer;
    buffer.m_owner = std::move(owner);
    buffer.m_viewed = bytes;
    return buffer;
}

base::Bytes& XBuffer::writable(size_t capacity)
{
    if (m_own.use_count() != 1) {
        const base::ByteView shared = bytes();
        auto copy = std::make_shared<base::Bytes>();
        copy->reserve(std::max(capacity, this->capacity()));
        copy->assign(shared.begin(), shared.end());
        m_own = std::move(copy);
        m_owner.reset();
        m_viewed = {};
    }
    m_own->reserve(capacity);
    return *m_own;
}

void XBuffer::reserve(size_t capacity)
{
    constexpr size_t kSmallestCapacity = 16;
    writable(std::bit_ceil(std::max(capacity, kSmallestCapacity)));
}

void XBuffer::resize(size_t size)
{
    reserve(size);
    m_own->resize(size);
}

void XBuffer::insert(const void* position, const void* data, size_t size)
{
    const ptrdiff_t offset = offsetOf(position);
    const auto* first = static_cast<const uint8_t*>(data);
    reserve(this->size() + size);
    m_own->insert(m_own->begin() + offset, first, first + size);
}

void XBuffer::erase(const void* first, const void* last)
{
    const ptrdiff_t from = offsetOf(first), to = offsetOf(last);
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
