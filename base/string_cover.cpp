/*
 * Converts between wide text and UTF-8, either into strings or into a caller's buffer of limited
 * room. The buffer loops take one character at a time and check the room before each, so none is
 * split. The encoded_size functions measure in the same steps without writing.
 */
#include "base/string_cover.h"

#include "base/utf8.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <cwchar>

namespace {

constexpr size_t kConversionRoom = 4096;

template <class Char>
std::basic_string_view<Char> untilZero(std::basic_string_view<Char> text)
{
    // Without a zero, find answers npos and substr keeps the whole text.
    return text.substr(0, text.find(Char{}));
}

// True when the first byte announces more bytes than are left and those left do continue it: E4 BD
// is the start of a three-byte character, whereas E4 41 is not and goes to the decoder. The text
// must not be empty, since its first byte is read.
bool isCutShort(std::string_view utf8)
{
    const size_t size = std::countl_one(static_cast<uint8_t>(utf8[0]));
    return size >= 2 && size <= 4 && size > utf8.size() &&
           std::ranges::all_of(utf8.substr(1), [](char c) { return (c & 0xC0) == 0x80; });
}

} // namespace

std::string ws2s(std::wstring_view text)
{
    return base::toUtf8(untilZero(text));
}

std::wstring s2ws(std::string_view utf8)
{
    return base::toWide(untilZero(utf8));
}

size_t utf8toutf16(const char* source, size_t sourceBytes, wchar_t* target, size_t room)
{
    size_t written = 0;
    // The test for empty has to come before isCutShort.
    for (std::string_view rest(source, sourceBytes); written < room && !rest.empty() && !isCutShort(rest);)
        target[written++] = static_cast<wchar_t>(base::takeUtf8(rest));
    return written;
}

size_t utf16toutf8(const wchar_t* source, size_t count, char* target, size_t room)
{
    size_t written = 0;
    // The subtraction can't wrap as long as writeUtf8 writes as many bytes as utf8Size counts.
    for (size_t i = 0; i < count && base::utf8Size(source[i]) <= room - written; ++i)
        written = base::writeUtf8(source[i], target + written) - target;
    return written;
}

namespace StringCover {

size_t encode(const char* source, wchar_t* target, size_t room, size_t sourceBytes)
{
    // An empty source needs a terminator too, because 0 makes utf_length look for one.
    return utf8toutf16(source, sourceBytes ? sourceBytes : utf_length(source), target, room);
}

size_t encode(const wchar_t* source, char* target, size_t room, size_t count)
{
    return utf16toutf8(source, count ? count : utf_length(source), target, room);
}

size_t encoded_size(char32_t codePoint)
{
    return base::utf8Size(codePoint);
}

size_t encoded_size(const wchar_t* text)
{
    return encoded_size(text, utf_length(text));
}

size_t encoded_size(const wchar_t* text, size_t count)
{
    size_t bytes = 0;
    for (const wchar_t c : std::wstring_view(text, count))
        bytes += base::utf8Size(c);
    return bytes;
}

size_t encoded_size(const char* utf8)
{
    return encoded_size(utf8, utf_length(utf8));
}

size_t encoded_size(const char* utf8, size_t bytes)
{
    size_t count = 0;
    for (std::string_view rest(utf8, bytes); !rest.empty(); ++count) {
        // A cut character ends the count but is included in it, whereas utf8toutf16 leaves it out;
        // the answer can so be one more than what gets written.
        if (isCutShort(rest))
            return count + 1;
        base::takeUtf8(rest);
    }
    return count;
}

size_t utf_length(const char* utf8)
{
    return std::strlen(utf8);
}

size_t utf_length(const wchar_t* text)
{
    return std::wcslen(text);
}

std::string SUNWstring2String(std::wstring_view text)
{
    text = untilZero(text);
    char buffer[kConversionRoom];
    return {buffer, utf16toutf8(text.data(), text.size(), buffer, kConversionRoom)};
}

std::wstring SUNString2Wstring(std::string_view utf8)
{
    utf8 = untilZero(utf8);
    // No character takes less than one byte of UTF-8, so the byte count is room enough; the string
    // then shrinks to what was written.
    std::wstring wide(std::min(utf8.size(), kConversionRoom), L'\0');
    wide.resize(utf8toutf16(utf8.data(), utf8.size(), wide.data(), wide.size()));
    return wide;
}

bool ComparePinyin::operator()(const std::wstring& a, const std::wstring& b) const
{
    const int order = std::wcscoll(a.c_str(), b.c_str());
    // Both directions are strict, as sorting demands: of two equal names, neither comes before the
    // other.
    return descending ? order > 0 : order < 0;
}

} // namespace StringCover
