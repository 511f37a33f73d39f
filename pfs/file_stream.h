#pragma once

#include "pfs/base_file.h"

#include <exception>
#include <string>
#include <vector>

namespace PFS {

class CFileStream;

// The value with its bytes in reverse order.
inline constexpr auto bigendian_16 = base::byteSwapped<uint16_t>;
inline constexpr auto bigendian_32 = base::byteSwapped<uint32_t>;
inline constexpr auto bigendian_64 = base::byteSwapped<uint64_t>;

/// The same in place.
template <class T>
void bigendian(T& value)
{
    value = base::byteSwapped(value);
}

/// A read or write that the file didn't complete.
class CFileStreamException : public std::exception {
public:
    const char* what() const noexcept override { return "the file stream could not read or write"; }
};

/// A record that writes and reads itself.
class CFileMarshal {
public:
    virtual ~CFileMarshal() = default;
    virtual CFileStream& marshal(CFileStream& stream) const = 0;
    virtual const CFileStream& unmarshal(const CFileStream& stream) = 0;
};

/// Typed values on a file that the stream doesn't own, with no buffer in between. Every failure throws
/// `CFileStreamException` and leaves the value being read as it was.
///
/// This base form is little-endian, with compact sizes and doubles as their 8 bytes.
///
/// The formats come from 32-bit devices: `long`, and with it `int64_t` on Linux, takes 4 bytes. Use `long long` for 8.
class CFileStream {
public:
    explicit CFileStream(CBaseFile& file) : CFileStream(file, Format::Compact) {}
    CFileStream(const CFileStream&) = delete;
    virtual ~CFileStream() = default;

    int64_t Seek(int64_t offset, FILE_SEEK_METHOD origin) const { return m_file.Seek(offset, origin); }

    void push_byte(const void* data, size_t size);
    void push_byte_8(uint8_t value) { push(value); }
    void push_byte_16(uint16_t value) { push(value); }
    void push_byte_32(uint32_t value) { push(value); }
    void push_byte_64(uint64_t value) { push(value); }
    void push_size(uint32_t size);
    /// As UTF-16.
    void push_string(std::wstring_view text);
    void push_data(const CDataBlock& block);

    void pop_byte(void* buffer, size_t size) const
    {
        if (m_file.Read(buffer, size) != static_cast<int64_t>(size))
            throw CFileStreamException();
    }
    uint8_t pop_byte_8() const { return pop<uint8_t>(); }
    uint16_t pop_byte_16() const { return pop<uint16_t>(); }
    uint32_t pop_byte_32() const { return pop<uint32_t>(); }
    uint64_t pop_byte_64() const { return pop<uint64_t>(); }
    uint32_t pop_size() const;
    /// A stored empty text leaves `text` as it was.
    void pop_string(std::wstring& text) const;
    void pop_data(CDataBlock& block) const;

    template <std::integral T>
    CFileStream& operator<<(T value)
    {
        push(static_cast<Stored<T>>(value));
        return *this;
    }
    CFileStream& operator<<(double value);
    CFileStream& operator<<(std::wstring_view text);
    CFileStream& operator<<(const CDataBlock& block);
    CFileStream& operator<<(const CFileMarshal& record) { return record.marshal(*this); }

    template <std::integral T>
    const CFileStream& operator>>(T& value) const
    {
        value = static_cast<T>(pop<Stored<T>>());
        return *this;
    }
    const CFileStream& operator>>(double& value) const;
    const CFileStream& operator>>(std::wstring& text) const;
    const CFileStream& operator>>(CDataBlock& block) const;
    const CFileStream& operator>>(CFileMarshal& record) const { return record.unmarshal(*this); }

    /// A 4-byte count, then the elements.
    template <class T>
    CFileStream& ContainerToFileStream(const std::vector<T>& elements)
    {
        push_byte_32(elements.size());
        for (const T& element : elements)
            *this << element;
        return *this;
    }
    template <class T>
    CFileStream& operator<<(const std::vector<T>& elements)
    {
        return ContainerToFileStream(elements);
    }

    /// Appends to `elements`.
    template <class T>
    const CFileStream& operator>>(std::vector<T>& elements) const
    {
        constexpr uint32_t kTrustedCount = 256;
        const uint32_t count = pop_byte_32();
        if (elements.empty())
            elements.reserve(std::min(count, kTrustedCount));
        for (uint32_t i = 0; i < count; ++i) {
            T element{};
            *this >> element;
            elements.push_back(std::move(element));
        }
        return *this;
    }

protected:
    enum class Format { Compact, LittleEndian, BigEndian };

    CFileStream(CBaseFile& file, Format format) : m_file(file), m_format(format) {}

private:
    template <class T>
    using Stored =
        std::conditional_t<std::same_as<T, bool>, uint8_t,
                           std::conditional_t<std::same_as<T, long>, int32_t,
                                              std::conditional_t<std::same_as<T, unsigned long>, uint32_t, T>>>;

    template <class T>
    T inFileOrder(T value) const
    {
        if (m_format == Format::BigEndian)
            bigendian(value);
        return value;
    }

    template <class T>
    void push(T value)
    {
        value = inFileOrder(value);
        push_byte(&value, sizeof value);
    }

    template <class T>
    T pop() const
    {
        T value;
        pop_byte(&value, sizeof value);
        return inFileOrder(value);
    }

    CDataBlock popBlock(size_t size) const;

    CBaseFile& m_file;
    Format m_format;
};

/// Little-endian with 4-byte sizes; a double is stored as a whole number of ten-thousandths.
class CFileStreamLE : public CFileStream {
public:
    explicit CFileStreamLE(CBaseFile& file) : CFileStream(file, Format::LittleEndian) {}
};

/// As `CFileStreamLE`, but big-endian.
class CFileStreamBE : public CFileStream {
public:
    explicit CFileStreamBE(CBaseFile& file) : CFileStream(file, Format::BigEndian) {}
};

/// Hands out the stream that the configuration tables are stored in.
class StreamFactory {
public:
    static StreamFactory& GetStreamFactory();

    std::unique_ptr<CFileStream> GetFileStreamPtr(CBaseFile& file) const
    {
        return std::make_unique<CFileStreamLE>(file);
    }
    bool ReleaseStreamPtr(std::unique_ptr<CFileStream>) const { return true; }
};

} // namespace PFS
