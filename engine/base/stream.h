#pragma once

#include "engine/base/buffer.h"
#include "engine/base/geometry.h"

#include <exception>
#include <string>

// The engine's binary formats: numbers are little-endian, and a text is a 32-bit count followed by that many
// 16-bit units.

namespace Lorivane {

class XIStream;
class XOStream;

class XMarshal {
public:
    /// What a reader throws when its data runs short or makes no sense.
    struct Exception : std::exception {
        const char* what() const noexcept override { return "damaged binary data"; }
    };

    virtual ~XMarshal() = default;
    virtual void marshal(XOStream& out) const = 0;
    virtual void unmarshal(const XIStream& in) = 0;
};

/// A read that needs more bytes than are left throws XMarshal::Exception and doesn't advance.
class XIStream {
public:
    explicit XIStream(XBuffer buffer) : m_buffer(std::move(buffer)), m_rest(m_buffer.bytes()) {}

    size_t size() const { return m_buffer.size(); }
    size_t remaining() const { return m_rest.size(); }
    size_t position() const { return size() - remaining(); }

    /// The next `size` bytes; valid as long as the stream.
    base::ByteView take(uint64_t size) const
    {
        if (size > remaining())
            throw XMarshal::Exception();
        const base::ByteView taken = m_rest.first(size);
        m_rest = m_rest.subspan(size);
        return taken;
    }

    template <base::Number T>
    T pop() const
    {
        return base::loadLE<T>(take(sizeof(T)).data());
    }

    uint8_t pop_byte_8() const { return pop<uint8_t>(); }
    uint16_t pop_byte_16() const { return pop<uint16_t>(); }
    uint32_t pop_byte_32() const { return pop<uint32_t>(); }
    uint64_t pop_byte_64() const { return pop<uint64_t>(); }
    void pop_byte(void* to, size_t size) const { std::ranges::copy(take(size), static_cast<uint8_t*>(to)); }

    /// Reads a 32-bit count of elements that take at least `smallestElement` (above 0) bytes each, and throws
    /// when they cannot all be there. Memory may be reserved for the answer.
    size_t popCount(size_t smallestElement) const;

    template <base::Number T>
    const XIStream& operator>>(T& value) const
    {
        value = pop<T>();
        return *this;
    }
    const XIStream& operator>>(CPOINT& point) const { return *this >> point.x >> point.y; }
    const XIStream& operator>>(CRECT& r) const { return *this >> r.left >> r.top >> r.right >> r.bottom; }
    const XIStream& operator>>(FRECT& r) const { return *this >> r.left >> r.top >> r.right >> r.bottom; }
    const XIStream& operator>>(std::wstring& text) const;

private:
    XBuffer m_buffer;
    mutable base::ByteView m_rest;
};

class XOStream : public XBuffer {
public:
    XOStream& push_byte(const void* data, size_t size)
    {
        insert(constend(), data, size);
        return *this;
    }

    template <base::Number T>
    XOStream& push_byte(T value)
    {
        return push_byte(&value, sizeof value);
    }

    template <base::Number T>
    XOStream& operator<<(T value)
    {
        return push_byte(value);
    }
    XOStream& operator<<(CPOINT point) { return *this << point.x << point.y; }
    XOStream& operator<<(const CRECT& r) { return *this << r.left << r.top << r.right << r.bottom; }
    XOStream& operator<<(const FRECT& r) { return *this << r.left << r.top << r.right << r.bottom; }
    XOStream& operator<<(std::wstring_view text);
};

} // namespace Lorivane
