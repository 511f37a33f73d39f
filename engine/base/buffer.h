#pragma once

#include "engine/base/octets.h"

namespace Lorivane {

/// Bytes that copies share until one of them writes. Threads may read the same bytes through copies of
/// their own. Writing makes pointers and views taken earlier invalid.
class XBuffer {
public:
    XBuffer() = default;
    explicit XBuffer(size_t capacity);
    explicit XBuffer(base::Bytes bytes);
    explicit XBuffer(std::shared_ptr<XOctets> store) : m_store(std::move(store)) {}
    /// These copy the bytes.
    XBuffer(const void* data, size_t size);
    XBuffer(const void* first, const void* last);

    /// Shares `store` in place of the bytes it had.
    void SetOctets(std::shared_ptr<XOctets> store) { m_store = std::move(store); }

    base::ByteView bytes() const { return m_store ? m_store->bytes() : base::ByteView(); }
    const uint8_t* constbegin() const { return bytes().data(); }
    const uint8_t* constend() const { return constbegin() + size(); }
    size_t size() const { return bytes().size(); }
    bool empty() const { return size() == 0; }
    size_t capacity() const { return m_store ? m_store->capacity() : 0; }
    /// How many holders share the bytes.
    long GetRef() const { return m_store.use_count(); }

    uint8_t* normalbegin() { return writable(0).data(); }
    uint8_t* normalend() { return normalbegin() + size(); }

    /// Capacity grows by powers of two from 16.
    void reserve(size_t capacity);
    void resize(size_t size);
    void clear() { SetOctets(nullptr); }
    void replace(const void* data, size_t size) { *this = XBuffer(data, size); }
    /// `position`, `first` and `last` point into this buffer; `data` must not.
    void insert(const void* position, const void* data, size_t size);
    void erase(const void* first, const void* last);

    /// Prints the bytes in hexadecimal on the standard error stream.
    void dump() const;

private:
    base::Bytes& writable(size_t capacity);
    ptrdiff_t offsetOf(const void* position) const { return static_cast<const uint8_t*>(position) - constbegin(); }

    std::shared_ptr<XOctets> m_store; ///< Null until there is something to hold.
};

} // namespace Lorivane
