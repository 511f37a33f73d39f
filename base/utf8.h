#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Wide text holds one code point a character; narrow text is UTF-8.
namespace base {

inline constexpr char32_t kReplacementCharacter = 0xFFFD;

constexpr size_t utf8Size(char32_t c)
{
    return c < 0x80 ? 1 : c < 0x800 ? 2 : c < 0x10000 ? 3 : 4;
}

/// Writes the utf8Size(c) bytes of `c` and answers where they end.
char* writeUtf8(char32_t c, char* out);

/// Takes one character off the front of `text`, which must not be empty.
/// A byte that starts no well-formed sequence is taken alone and answers U+FFFD.
char32_t takeUtf8(std::string_view& text);

bool isUtf8(std::string_view text);
std::string toUtf8(std::wstring_view text);
std::wstring toWide(std::string_view utf8);
void appendWide(std::wstring& out, std::string_view utf8);

/// Characters above U+FFFF become surrogate pairs.
std::u16string toUtf16(std::wstring_view text);
/// Pairs are joined and lone surrogates kept, so that toUtf16 gives the same units back.
std::wstring fromUtf16(std::u16string_view units);
/// The same for little-endian units at any alignment.
std::wstring fromUtf16LE(const void* units, size_t count);

} // namespace base
