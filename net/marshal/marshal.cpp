/*
 * Writes values to the end of a byte buffer and reads them from a position that moves forward.
 * Counted reads go through take(), which checks the length before it moves, so short data ends in
 * an exception and not in a read past the end. Texts and byte strings carry a compact length in
 * front. A reader can mark a position, return to it when a message is incomplete, and let go of
 * what it has consumed.
 */
#include "net/marshal/marshal.h"

#include "base/utf8.h"

namespace GNET {
namespace {

constexpr size_t kUnitSize = sizeof(uint16_t);
constexpr size_t kLongestKeptPrefix = 0x3FFF;

} // namespace

void OctetsStream::fail(const char* message)
{
    throw Exception(message);
}

void OctetsStream::clear()
{
    // The position must go back as well, or it would point past the end of the emptied buffer.
    Octets::clear();
    m_position = 0;
}

OctetsStream& OctetsStream::push_byte(const void* bytes, size_t count)
{
    append({static_cast<const uint8_t*>(bytes), count});
    return *this;
}

void OctetsStream::pop_byte(void* bytes, size_t count) const
{
    std::ranges::copy(take(count), static_cast<uint8_t*>(bytes));
}

base::ByteView OctetsStream::take(size_t count) const
{
    // Compared with what remains, not by adding to the position, which a huge count could
    // overflow. On failure nothing is consumed.
    if (count > remaining())
        fail();
    m_position += count;
    // A view into the buffer, not a copy; it must be used before the stream is changed.
    return {begin() + m_position - count, count};
}

base::ByteView OctetsStream::takeCounted() const
{
    uint32_t count;
    // The call on the left is finished before the argument is read, so take() gets the count just
    // decoded.
    return uncompact_uint32(count).take(count);
}

OctetsStream& OctetsStream::operator<<(const Octets& bytes)
{
    // Writing the length first would alter the very bytes that are to follow it.
    if (&bytes == this)
        return *this << getdata();
    compact_uint32(bytes.size()).append(bytes.view());
    return *this;
}

const OctetsStream& OctetsStream::operator>>(Octets& bytes) const
{
    const base::ByteView read = takeCounted();
    bytes.replace(read.data(), read.size());
    return *this;
}

OctetsStream& OctetsStream::operator<<(const std::wstring& text)
{
    return *this << unitsOf(text);
}

const OctetsStream& OctetsStream::operator>>(std::wstring& text) const
{
    text = wideTextOf(takeCounted());
    return *this;
}

Octets unitsOf(std::wstring_view text)
{
    const std::u16string units = base::toUtf16(text);
    return {units.data(), units.size() * kUnitSize};
}

std::wstring wideTextOf(base::ByteView units)
{
    // An odd number of bytes can't be whole 16-bit units, so it is refused and not cut short.
    if (units.size() % kUnitSize != 0)
        throw Marshal::Exception();
    return base::fromUtf16LE(units.data(), units.size() / kUnitSize);
}

OctetsStream& OctetsStream::operator>>(Transaction step)
{
    if (step == Begin) {
        m_transactionStart = m_position;
    } else if (step == Rollback) {
        m_position = m_transactionStart;
    } else if (m_position > kLongestKeptPrefix) {
        erase(size_t{0}, m_position);
        m_position = m_transactionStart = 0;
    }
    return *this;
}

OctetsStream& OctetsStream::compact_uint32(uint32_t value)
{
    if (value < 0x80)
        return *this << static_cast<uint8_t>(value);
    uint8_t bytes[base::kMostCompactBytes];
    const size_t length = base::writeCompact(value, bytes);
    std::copy_n(bytes, length, extend(length));
    return *this;
}

// The signed form is the unsigned one with a sign bit right after the length prefix.
OctetsStream& OctetsStream::compact_sint32(int32_t value)
{
    const uint32_t sign = value < 0;
    // Subtracting unsigned also works for the lowest int32_t, whose magnitude 0x80000000 has no
    // positive signed form.
    const uint32_t magnitude = sign ? 0u - static_cast<uint32_t>(value) : static_cast<uint32_t>(value);
    // The sign takes one bit of each form, so every limit is half the unsigned one: -5 becomes
    // 0x45, and -100 needs two bytes, 0xA064.
    if (magnitude < 0x40)
        return *this << static_cast<uint8_t>(magnitude | sign << 6);
    if (magnitude < 0x2000)
        return *this << static_cast<uint16_t>(magnitude | 0x8000 | sign << 13);
    if (magnitude < 0x10000000)
        return *this << (magnitude | 0xC0000000 | sign << 28);
    return *this << static_cast<uint8_t>(0xE0 | sign << 4) << magnitude;
}

const OctetsStream& OctetsStream::uncompact_sint32(int32_t& value) const
{
    if (eos())
        fail("uncompact_sint32\n");
    // Only looks ahead: uncompact_uint32() must still read this byte as its prefix.
    const uint8_t first = *ahead(1);
    const uint8_t signBit = first < 0x80 ? 0x40 : first < 0xC0 ? 0x20 : 0x10;
    uint32_t magnitude;
    uncompact_uint32(magnitude);
    // Clears the sign bit that was read as part of the number: 0x45 leaves 5, and its bit 0x40
    // makes that -5. From 0xE0 on, the magnitude has four bytes of its own and needs no mask.
    if (first < 0xE0)
        magnitude &= first < 0x80 ? 0x3F : first < 0xC0 ? 0x1FFF : 0x0FFFFFFF;
    value = static_cast<int32_t>(first & signBit ? 0u - magnitude : magnitude);
    return *this;
}

} // namespace GNET
