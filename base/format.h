#pragma once

#include <concepts>
#include <cstdarg>
#include <cstddef>
#include <string>
#include <string_view>

/// The client's wide formatter. It differs from printf: "%s" widens a narrow string byte by byte, "%S" and "%ls" take
/// a wide one, doubles are rounded to single precision, and the only length prefixes are those of "%lld" and "%llu".
/// What it doesn't know ("%ld") takes no argument and is copied without its "%".
/// Writes at most `room` - 1 characters and a terminator; answers how many characters.
int vsnwprintf_x(wchar_t* target, size_t room, const wchar_t* format, va_list arguments);

/// Clears all of `target` first.
int SprintfW(wchar_t* target, int room, const wchar_t* format, ...);

namespace StringCover {

/// Cut at 1,023 characters.
int FormatString(std::wstring& out, const wchar_t* format, ...);

} // namespace StringCover

using StringCover::FormatString;

namespace base {

/// FormatString as an expression.
std::wstring format(const wchar_t* format, ...);

/// Whether the format takes at most `count` arguments, and no other than ints.
bool takesOnlyInts(std::wstring_view format, size_t count);

/// For a format that a table holds. One that the numbers don't suit is answered as it is.
template <std::same_as<int>... Number>
std::wstring formatFromTable(const std::wstring& format, Number... numbers)
{
    return takesOnlyInts(format, sizeof...(numbers)) ? base::format(format.c_str(), numbers...) : format;
}

} // namespace base
