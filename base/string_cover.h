#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// The conversions that game code and scripts know by name. All stand on base/utf8.h.

/// Both end at the first zero character.
std::string ws2s(std::wstring_view text);
std::wstring s2ws(std::string_view utf8);

/// Both answer how much they wrote, add no terminator and stop before a character that is cut short or doesn't fit.
size_t utf8toutf16(const char* source, size_t sourceBytes, wchar_t* target, size_t room);
size_t utf16toutf8(const wchar_t* source, size_t count, char* target, size_t room);

namespace StringCover {

/// As utf8toutf16 and utf16toutf8; a source length of 0 means up to the terminator.
size_t encode(const char* source, wchar_t* target, size_t room, size_t sourceBytes = 0);
size_t encode(const wchar_t* source, char* target, size_t room, size_t count = 0);

/// The size in the other form: bytes for wide text, characters for UTF-8.
size_t encoded_size(char32_t codePoint);
size_t encoded_size(const wchar_t* text);
size_t encoded_size(const wchar_t* text, size_t count);
size_t encoded_size(const char* utf8);
size_t encoded_size(const char* utf8, size_t bytes);

size_t utf_length(const char* utf8);
size_t utf_length(const wchar_t* text);

/// Cut at 4,096 bytes and 4,096 characters.
std::string SUNWstring2String(std::wstring_view text);
std::wstring SUNString2Wstring(std::string_view utf8);

/// Sorts by the process locale's collation.
struct ComparePinyin {
    bool descending = false;
    bool operator()(const std::wstring& a, const std::wstring& b) const;
};

} // namespace StringCover

using StringCover::encode;
using StringCover::encoded_size;
using StringCover::utf_length;
inline constexpr auto SHARE_Wstring2String = StringCover::SUNWstring2String;
inline constexpr auto SHARE_String2Wstring = StringCover::SUNString2Wstring;
