#pragma once

#include "base/bytes.h"

#include <memory>

namespace Lorivane {

/// Bytes that copies share until one of them writes. Threads may read the same bytes through copies of
/// their own. Writing makes pointers and views taken earlier invalid.
class XBuffer {
public:
    XBuffer() = default;
    explicit XBuffer(size_t capacity);
    explicit XBuffer(base::Bytes bytes);
    /// These copy the bytes.
    XBuffer(const void* data, size_t size);
    XBuffer(const void* first, const void* last);

    /// Shows bytes that `owner` keeps alive and unchanged, such as a file's image, without copying them.
    static XBuffer viewOf(base::ByteView bytes, std::shared_ptr<const void> owner);

    base::ByteView bytes() const { return m_own ? base::ByteView(*m_own) : m_viewed; }
    const uint8_t* constbegin() const { return bytes().data(); }
    const uint8_t* constend() const { return constbegin() + size(); }
    size_t size() const { return bytes().size(); }
    bool empty() const { return size() == 0; }
    size_t capacity() const { return m_own ? m_own->capacity() : size(); }
    /// How many holders share the bytes.
    long GetRef() const { return m_own ? m_own.use_count() : m_owner.use_count(); }

    uint8_t* normalbegin() { return writable(0).data(); }
    uint8_t* normalend() { return normalbegin() + size(); }

    /// Capacity grows by powers of two from 16.
    void reserve(size_t capacity);
    void resize(size_t size);
    void clear() { *this = {}; }
    void replace(const void* data, size_t size) { *this = XBuffer(data, size); }
    /// `position`, `first` and `last` point into this buffer; `data` must not.
    void insert(const void* position, const void* data, size_t size);
    void erase(const void* first, const void* last);

    /// Prints the bytes in hexadecimal on the standard error stream.
    void dump() const;

private:
    base::Bytes& writable(size_t capacity);
    ptrdiff_t offsetOf(const void* position) const { return static_cast<const uint8_t*>(position) - constbegin(); }

    std::shared_ptr<base::Bytes> m_own;
    std::shared_ptr<const void> m_owner;
    base::ByteView m_viewed;
};

} // namespace Lorivane
