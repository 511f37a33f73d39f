#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cwchar>
#include <string>
#include <string_view>

// Only A to Z ever change case: stored names must not depend on the process locale.
namespace base {

template <class Char>
constexpr Char lowerAscii(Char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<Char>(c + ('a' - 'A')) : c;
}

template <class Char>
std::basic_string<Char> lowerAscii(std::basic_string<Char> text)
{
    for (Char& c : text)
        c = lowerAscii(c);
    return text;
}

template <class Char>
bool lessNoCase(std::basic_string_view<Char> a, std::basic_string_view<Char> b)
{
    return std::ranges::lexicographical_compare(a, b, [](Char x, Char y) { return lowerAscii(x) < lowerAscii(y); });
}

} // namespace base

/// The comparisons answer the difference of the first characters that differ.
int wcscmp_x(const wchar_t* a, const wchar_t* b);
int wcscasecmp_x(const wchar_t* a, const wchar_t* b);
int wcsncasecmp_x(const wchar_t* a, const wchar_t* b, size_t most);

// The C library's own serve for the rest.
inline constexpr auto wcpcpy_x = ::wcpcpy;
inline constexpr auto wcpncpy_x = ::wcpncpy;
inline constexpr auto wcscat_x = ::wcscat;
inline constexpr auto wcscspn_x = ::wcscspn;
inline constexpr auto wcsdup_x = ::wcsdup;
inline constexpr auto wcslen_x = ::wcslen;
inline constexpr auto wcsncat_x = ::wcsncat;
inline constexpr auto wcsncpy_x = ::wcsncpy;
inline constexpr auto wcsnlen_x = ::wcsnlen;

inline const wchar_t* wcschr_x(const wchar_t* text, wchar_t wanted)
{
    return std::wcschr(text, wanted);
}

inline const wchar_t* wcsstr_x(const wchar_t* text, const wchar_t* wanted)
{
    return std::wcsstr(text, wanted);
}

/// Where there is none, the end of the text.
inline const wchar_t* wcschrnul_x(const wchar_t* text, wchar_t wanted)
{
    const wchar_t* found = std::wcschr(text, wanted);
    return found ? found : text + std::wcslen(text);
}
