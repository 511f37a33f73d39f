#pragma once

#include "base/bytes.h"

#include <atomic>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <utility>

namespace GNET {

/// A byte buffer whose copies share the bytes until one of them is written.
/// Copies may live on different threads; one object is used by one thread at a time.
class Octets {
public:
    Octets() = default;
    /// Empty, with room for exactly `capacity` bytes.
    explicit Octets(size_t capacity) : m_rep(Rep::create(capacity)) {}
    Octets(const void* bytes, size_t count);
    Octets(const void* first, const void* last) : Octets(first, distance(first, last)) {}
    explicit Octets(base::ByteView bytes) : Octets(bytes.data(), bytes.size()) {}
    explicit Octets(std::string_view text) : Octets(text.data(), text.size()) {}

    Octets(const Octets& other) noexcept : m_rep(other.m_rep) { m_rep->addref(); }
    Octets(Octets&& other) noexcept : m_rep(std::exchange(other.m_rep, &Rep::null)) {}
    Octets& operator=(Octets other) noexcept { return swap(other); }
    ~Octets() { m_rep->release(); }

    size_t size() const { return m_rep->length; }
    size_t capacity() const { return m_rep->capacity; }
    bool empty() const { return size() == 0; }

    const uint8_t* begin() const { return m_rep->data(); }
    const uint8_t* end() const { return begin() + size(); }
    /// For writing: shared bytes are copied first. Read through `view` instead.
    uint8_t* begin() { return unique().m_rep->data(); }
    uint8_t* end() { return begin() + size(); }
    base::ByteView view() const { return {begin(), size()}; }
    std::string_view text() const { return base::textOf(view()); }

    bool operator==(const Octets& other) const { return text() == other.text(); }
    std::strong_ordering operator<=>(const Octets& other) const { return text() <=> other.text(); }

    Octets& swap(Octets& other) noexcept
    {
        std::swap(m_rep, other.m_rep);
        return *this;
    }

    /// Makes this buffer the only owner of its bytes.
    Octets& unique()
    {
        if (m_rep->isShared())
            reallocate(capacity());
        return *this;
    }

    /// Capacities grow in powers of two from 16. Throws std::length_error above 2 GiB.
    Octets& reserve(size_t count);
    /// New bytes are not cleared.
    Octets& resize(size_t count);
    Octets& clear();
    Octets& replace(const void* bytes, size_t count);
    Octets& insert(const void* at, const void* bytes, size_t count);
    Octets& insert(const void* at, const void* first, const void* last)
    {
        return insert(at, first, distance(first, last));
    }
    Octets& append(base::ByteView bytes) { return insert(m_rep->data() + size(), bytes.data(), bytes.size()); }
    Octets& erase(size_t offset, size_t count);
    Octets& erase(const void* first, const void* last)
    {
        return erase(distance(m_rep->data(), first), distance(first, last));
    }

    /// Lengthens the buffer by `count` bytes, at least one, for the caller to fill.
    uint8_t* extend(size_t count)
    {
        const size_t offset = size();
        if (count > capacity() - offset || m_rep->isShared())
            reserve(offset + count);
        m_rep->length += static_cast<uint32_t>(count);
        return m_rep->data() + offset;
    }

    /// Writes the bytes in hexadecimal to the standard error stream.
    void dump() const;

private:
    /// One heap block: this header, then `capacity` bytes.
    struct Rep {
        uint32_t capacity;
        uint32_t length;
        std::atomic<int32_t> references;

        /// Shared by all buffers without room. It is neither counted nor ever written.
        static Rep null;
        static Rep* create(size_t capacity);

        uint8_t* data() { return reinterpret_cast<uint8_t*>(this + 1); }
        bool isShared() const { return references.load(std::memory_order_acquire) > 1; }
        void addref() noexcept
        {
            if (this != &null)
                references.fetch_add(1, std::memory_order_relaxed);
        }
        void release() noexcept
        {
            if (this != &null)
                releaseBlock();
        }
        void releaseBlock() noexcept;
    };

    static size_t distance(const void* first, const void* last)
    {
        return static_cast<const uint8_t*>(last) - static_cast<const uint8_t*>(first);
    }
    bool holds(const void* byte) const;
    void reallocate(size_t capacity);

    Rep* m_rep = &Rep::null;
};

} // namespace GNET
