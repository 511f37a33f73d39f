/*
 * Writes and reads typed values straight on a `CBaseFile`, in one of three formats fixed at
 * construction. Values go through `push_byte` and `pop_byte`, which throw on a short transfer; the
 * file position isn't restored then. Strings and blocks are a size followed by that many bytes, so
 * reading must follow the order and format of writing.
 */
#include "pfs/file_stream.h"

#include "base/compact.h"
#include "base/numbers.h"
#include "base/utf8.h"

namespace PFS {
namespace {

constexpr uint8_t kDecimals = 4;
constexpr double kDecimalScale = 10000.0;

} // namespace

void CFileStream::push_byte(const void* data, size_t size)
{
    if (m_file.Write(data, size) != static_cast<int64_t>(size))
        throw CFileStreamException();
}

void CFileStream::push_size(uint32_t size)
{
    if (m_format != Format::Compact)
        return push(size);
    uint8_t bytes[base::kMostCompactBytes];
    push_byte(bytes, base::writeCompact(size, bytes));
}

uint32_t CFileStream::pop_size() const
{
    if (m_format != Format::Compact)
        return pop_byte_32();
    uint8_t bytes[base::kMostCompactBytes] = {pop_byte_8()};
    if (bytes[0] < 0x80 || bytes[0] >= 0xF0) // unlike on the wire, 0xF0 and above stand for themselves
        return bytes[0];
    // The first byte gives the whole length and is already read, hence one less. A first byte of
    // 0x05 is the size 5 and needs no more bytes.
    pop_byte(bytes + 1, base::compactLength(bytes[0]) - 1);
    return base::readCompact(bytes);
}

void CFileStream::push_string(std::wstring_view text)
{
    std::u16string units = base::toUtf16(text);
    for (char16_t& unit : units)
        unit = inFileOrder<uint16_t>(unit);
    // The size counts bytes, not characters: big-endian "ab" becomes 00 00 00 04 00 61 00 62.
    push_size(2 * units.size());
    push_byte(units.data(), 2 * units.size());
}

void CFileStream::pop_string(std::wstring& text) const
{
    const uint32_t size = pop_size();
    if (size == 0)
        return;

    // Texts of up to 1024 bytes need no heap block.
    uint8_t shortText[1024];
    CDataBlock longText;
    if (size <= sizeof shortText)
        pop_byte(shortText, size);
    else
        longText = popBlock(size);
    uint8_t* units = size <= sizeof shortText ? shortText : longText.GetData();

    // Makes the units little-endian for `fromUtf16LE`. With an odd size the last byte is neither
    // swapped nor converted.
    for (uint32_t i = 1; m_format == Format::BigEndian && i < size; i += 2)
        std::swap(units[i - 1], units[i]);
    text = base::fromUtf16LE(units, size / 2);
}

void CFileStream::push_data(const CDataBlock& block)
{
    push_size(block.GetSize());
    push_byte(block.GetData(), block.GetSize());
}

void CFileStream::pop_data(CDataBlock& block) const
{
    block = popBlock(pop_size());
}

CDataBlock CFileStream::popBlock(size_t size) const
{
    // The size is the file's word: the block grows only with what really arrives.
    CDataBlock block;
    uint8_t piece[16384];
    // A size of 40000 arrives as 16384, 16384 and 7232 bytes. If the file ends early, `pop_byte`
    // throws before the missing piece is appended.
    while (block.GetSize() < size) {
        const size_t count = std::min(sizeof piece, size - block.GetSize());
        pop_byte(piece, count);
        block.Append(piece, count);
    }
    return block;
}

CFileStream& CFileStream::operator<<(double value)
{
    if (m_format == Format::Compact) {
        push(value);
    } else {
        // 1.5 is stored as 15000 and then the byte 4. Calling `push` directly keeps all 8 bytes,
        // where `<<` would cut a Linux `int64_t` to 4.
        push(base::truncated<int64_t>(value * kDecimalScale));
        push(kDecimals);
    }
    return *this;
}

const CFileStream& CFileStream::operator>>(double& value) const
{
    if (m_format == Format::Compact) {
        value = pop<double>();
    } else {
        const auto scaled = static_cast<double>(pop<int64_t>());
        const uint8_t decimals = pop_byte_8();
        // The stored count of decimals decides the scale, so 150 with 2 decimals also reads as
        // 1.5. `value` is set only after both reads succeeded.
        value = scaled / (decimals == kDecimals ? kDecimalScale : std::pow(10.0, decimals));
    }
    return *this;
}

CFileStream& CFileStream::operator<<(std::wstring_view text)
{
    push_string(text);
    return *this;
}

const CFileStream& CFileStream::operator>>(std::wstring& text) const
{
    pop_string(text);
    return *this;
}

CFileStream& CFileStream::operator<<(const CDataBlock& block)
{
    push_data(block);
    return *this;
}

const CFileStream& CFileStream::operator>>(CDataBlock& block) const
{
    pop_data(block);
    return *this;
}

StreamFactory& StreamFactory::GetStreamFactory()
{
    static StreamFactory factory;
    return factory;
}

} // namespace PFS
