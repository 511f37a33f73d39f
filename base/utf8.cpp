/*
 * Converts between wide text, UTF-8 and UTF-16. One decoder, sequenceAt, decides what is well
 * formed: isUtf8 stops at its first refusal, while takeUtf8 puts U+FFFD for the byte and goes on,
 * and toWide and appendWide inherit that. The conversions to wide text size their result for the
 * worst case, write through a pointer and cut off the rest.
 */
#include "base/utf8.h"

#include "base/bytes.h"

#include <optional>

namespace base {
namespace {

constexpr char32_t kLastCodePoint = 0x10FFFF;

constexpr bool isHighSurrogate(char32_t c)
{
    // Clearing the low ten bits leaves 0xD800 for the whole range 0xD800 to 0xDBFF.
    return (c & ~0x3FFu) == 0xD800;
}

constexpr bool isLowSurrogate(char32_t c)
{
    return (c & ~0x3FFu) == 0xDC00;
}

// Surrogates pass: toUtf8 writes lone ones, and such text must come back unchanged.
std::optional<char32_t> sequenceAt(std::string_view text)
{
    const auto lead = static_cast<uint8_t>(text[0]);
    if (lead < 0x80)
        return lead;
    // The leading one bits give the length: 0xE4 is 11100100, so three bytes. A continuation byte,
    // 10xxxxxx, counts one and is refused, as is a sequence that the text cuts short.
    const size_t size = std::countl_one(lead);
    if (size < 2 || size > 4 || size > text.size())
        return {};
    char32_t c = lead & (0x7F >> size);
    for (size_t i = 1; i < size; ++i) {
        if ((text[i] & 0xC0) != 0x80)
            return {};
        c = c << 6 | (text[i] & 0x3F);
    }
    // Refuses overlong forms: C0 80 decodes to 0, which needs one byte and not two. Callers rely
    // on this when they use utf8Size to tell how many bytes were read.
    if (utf8Size(c) != size || c > kLastCodePoint)
        return {};
    return c;
}

} // namespace

char* writeUtf8(char32_t c, char* out)
{
    // Indexed by the size. The loop fills from the back, six bits a byte, and what is left of `c`
    // fits beside the lead's mark: U+4FA0 becomes E4 BE A0.
    constexpr uint8_t kLeads[] = {0, 0, 0xC0, 0xE0, 0xF0};
    const size_t size = utf8Size(c);
    for (size_t i = size - 1; i > 0; --i, c >>= 6)
        out[i] = static_cast<char>(0x80 | (c & 0x3F));
    out[0] = static_cast<char>(kLeads[size] | c);
    return out + size;
}

char32_t takeUtf8(std::string_view& text)
{
    const auto c = sequenceAt(text);
    text.remove_prefix(c ? utf8Size(*c) : 1);
    return c.value_or(kReplacementCharacter);
}

bool isUtf8(std::string_view text)
{
    while (!text.empty()) {
        const auto c = sequenceAt(text);
        if (!c)
            return false;
        text.remove_prefix(utf8Size(*c));
    }
    return true;
}

std::string toUtf8(std::wstring_view text)
{
    size_t size = 0;
    for (const wchar_t c : text)
        size += utf8Size(c);
    std::string utf8(size, '\0');
    char* out = utf8.data();
    for (const wchar_t c : text)
        out = writeUtf8(c, out);
    return utf8;
}

std::wstring toWide(std::string_view utf8)
{
    std::wstring wide;
    appendWide(wide, utf8);
    return wide;
}

void appendWide(std::wstring& out, std::string_view utf8)
{
    const size_t start = out.size();
    // No character takes less than one byte, so the byte count is room enough.
    out.resize(start + utf8.size());
    wchar_t* next = out.data() + start;
    while (!utf8.empty()) {
        if (static_cast<uint8_t>(utf8[0]) < 0x80) {
            *next++ = utf8[0];
            utf8.remove_prefix(1);
        } else {
            *next++ = static_cast<wchar_t>(takeUtf8(utf8));
        }
    }
    out.resize(next - out.data());
}

std::u16string toUtf16(std::wstring_view text)
{
    std::u16string units;
    units.reserve(text.size());
    for (const char32_t c : text) {
        if (c < 0x10000) {
            units += static_cast<char16_t>(c);
        } else if (c > kLastCodePoint) {
            units += static_cast<char16_t>(kReplacementCharacter);
        } else {
            // U+1F600 leaves 0xF600 after the subtraction, so the units are D83D and DE00. The low
            // half needs no subtraction, because 0x10000 has no bits among the lowest ten.
            units += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
            units += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
        }
    }
    return units;
}

std::wstring fromUtf16(std::u16string_view units)
{
    return fromUtf16LE(units.data(), units.size());
}

std::wstring fromUtf16LE(const void* units, size_t count)
{
    const auto unit = [units](size_t i) -> char32_t {
        return loadLE<uint16_t>(static_cast<const char*>(units) + 2 * i);
    };
    std::wstring wide(count, L'\0');
    wchar_t* next = wide.data();
    for (size_t i = 0; i < count; ++i) {
        char32_t c = unit(i);
        // The check of `i + 1` keeps a high surrogate at the very end from reading past the units.
        // Joining advances `i` once more, so the low half isn't written again.
        if (isHighSurrogate(c) && i + 1 < count && isLowSurrogate(unit(i + 1))) [[unlikely]]
            c = 0x10000 + ((c & 0x3FF) << 10 | (unit(++i) & 0x3FF));
        *next++ = static_cast<wchar_t>(c);
    }
    wide.resize(next - wide.data());
    return wide;
}

} // namespace base
