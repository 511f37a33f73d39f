#pragma once

#include "base/compact.h"
#include "net/marshal/octets.h"

#include <limits>
#include <stdexcept>
#include <string>

namespace GNET {

// From the processor's byte order to the wire's, or back.
inline uint16_t byteorder_16(uint16_t value)
{
    return base::byteSwapped(value);
}
inline uint32_t byteorder_32(uint32_t value)
{
    return base::byteSwapped(value);
}
inline uint64_t byteorder_64(uint64_t value)
{
    return base::byteSwapped(value);
}

/// A record that can write itself to a stream and read itself back.
class Marshal {
public:
    class OctetsStream;

    /// The stream ran out, or held something that can't be what was asked for.
    class Exception : public std::runtime_error {
    public:
        explicit Exception(const std::string& message = {}) : runtime_error(message) {}
    };

    /// Read from a stream, these mark a position, let go of what was read, or return to the mark.
    enum Transaction { Begin, Commit, Rollback };

    virtual OctetsStream& marshal(OctetsStream& out) const = 0;
    /// Throws Exception; the record is then partly filled.
    virtual const OctetsStream& unmarshal(const OctetsStream& in) = 0;
    virtual ~Marshal() = default;

protected:
    Marshal() = default;
    Marshal(const Marshal&) = default;
    Marshal& operator=(const Marshal&) = default;
};

/// A buffer that is written at its end and read from a position; numbers are big-endian.
/// Reading works on a const stream. A read that fails throws Marshal::Exception and leaves its target alone.
class Marshal::OctetsStream : public Octets {
public:
    OctetsStream() = default;
    OctetsStream(Octets bytes) : Octets(std::move(bytes)) {}
    /// The copy reads from the start; assignment, in contrast, takes the position along.
    OctetsStream(const OctetsStream& other) : Octets(other) {}
    OctetsStream& operator=(const OctetsStream&) = default;

    size_t position() const { return m_position; }
    size_t remaining() const { return std::max(std::min(size(), m_limit), m_position) - m_position; }
    bool eos() const { return remaining() == 0; }
    Octets getdata() const { return *this; }
    void clear();

    /// While it lives, the stream seems to end `count` bytes after the read position.
    class Window {
    public:
        Window(const OctetsStream& stream, size_t count)
            : m_stream(stream), m_outerLimit(std::exchange(stream.m_limit, stream.m_position + count))
        {
        }
        Window(const Window&) = delete;
        ~Window() { m_stream.m_limit = m_outerLimit; }

    private:
        const OctetsStream& m_stream;
        size_t m_outerLimit;
    };

    OctetsStream& push_byte(const void* bytes, size_t count);
    void pop_byte(void* bytes, size_t count) const;
    /// The next `count` bytes, valid until the stream is written.
    base::ByteView take(size_t count) const;

    template <base::Number T>
    OctetsStream& operator<<(T value)
    {
        base::storeBE(extend(sizeof value), value);
        return *this;
    }
    OctetsStream& operator<<(const Octets& bytes);
    /// As a byte string of 16-bit little-endian units; a character above U+FFFF takes a surrogate pair.
    OctetsStream& operator<<(const std::wstring& text);
    OctetsStream& operator<<(const Marshal& record) { return record.marshal(*this); }

    template <base::Number T>
    const OctetsStream& operator>>(T& value) const
    {
        value = pop<T>();
        return *this;
    }
    const OctetsStream& operator>>(Octets& bytes) const;
    const OctetsStream& operator>>(std::wstring& text) const;
    const OctetsStream& operator>>(Marshal& record) const { return record.unmarshal(*this); }
    const OctetsStream& operator>>(Marshal&& adaptor) const { return adaptor.unmarshal(*this); }
    OctetsStream& operator>>(Transaction step);

    OctetsStream& compact_uint32(uint32_t value);
    OctetsStream& compact_sint32(int32_t value);
    const OctetsStream& uncompact_uint32(uint32_t& value) const
    {
        const size_t length = base::compactLength(*ahead(1));
        value = base::readCompact(ahead(length));
        m_position += length;
        return *this;
    }
    const OctetsStream& uncompact_sint32(int32_t& value) const;

    // The same by name, for scripts.
    OctetsStream& marshal_char(char value) { return *this << value; }
    OctetsStream& marshal_uchar(unsigned char value) { return *this << value; }
    OctetsStream& marshal_short(short value) { return *this << value; }
    OctetsStream& marshal_bool(bool value) { return *this << value; }
    OctetsStream& marshal_int32(int32_t value) { return *this << value; }
    OctetsStream& marshal_uint32(uint32_t value) { return *this << value; }
    OctetsStream& marshal_int64(int64_t value) { return *this << value; }
    OctetsStream& marshal_uint64(uint64_t value) { return *this << value; }
    OctetsStream& marshal_float(float value) { return *this << value; }
    OctetsStream& marshal_octets(const Octets& bytes) { return *this << bytes; }
    OctetsStream& marshal_wstring(const std::wstring& text) { return *this << text; }
    char unmarshal_char() const { return pop<char>(); }
    unsigned char unmarshal_uchar() const { return pop<unsigned char>(); }
    short unmarshal_short() const { return pop<short>(); }
    bool unmarshal_bool() const { return pop<bool>(); }
    int32_t unmarshal_int32() const { return pop<int32_t>(); }
    uint32_t unmarshal_uint32() const { return pop<uint32_t>(); }
    int64_t unmarshal_int64() const { return pop<int64_t>(); }
    uint64_t unmarshal_uint64() const { return pop<uint64_t>(); }
    float unmarshal_float() const { return pop<float>(); }
    const OctetsStream& unmarshal_octets(Octets& bytes) const { return *this >> bytes; }
    const OctetsStream& unmarshal_wstring(std::wstring& text) const { return *this >> text; }

private:
    [[noreturn]] static void fail(const char* message = "");

    /// The read position, once it is certain that `count` bytes follow it.
    const uint8_t* ahead(size_t count) const
    {
        if (m_position + count > std::min(size(), m_limit))
            fail("marshal::pop_byte\n");
        return begin() + m_position;
    }

    template <base::Number T>
    T pop() const
    {
        using Stored = std::conditional_t<std::same_as<T, bool>, uint8_t, T>;
        const auto value = base::loadBE<Stored>(ahead(sizeof(Stored)));
        m_position += sizeof(Stored);
        return static_cast<T>(value);
    }

    base::ByteView takeCounted() const;

    mutable size_t m_position = 0;
    mutable size_t m_limit = std::numeric_limits<size_t>::max();
    size_t m_transactionStart = 0;
};

using OctetsStream = Marshal::OctetsStream;

/// Text as little-endian UTF-16.
Octets unitsOf(std::wstring_view text);
/// Throws Marshal::Exception for an odd count of bytes.
std::wstring wideTextOf(base::ByteView units);

/// Marshals the number it refers to in the compact form: `in >> CompactUINT(count)`.
class CompactUINT : public Marshal {
public:
    explicit CompactUINT(uint32_t& value) : m_value(value) {}
    OctetsStream& marshal(OctetsStream& out) const override { return out.compact_uint32(m_value); }
    const OctetsStream& unmarshal(const OctetsStream& in) override { return in.uncompact_uint32(m_value); }

private:
    uint32_t& m_value;
};

} // namespace GNET
