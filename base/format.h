#pragma once

#include <cstdarg>
#include <cstddef>
#include <string>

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

} // namespace base
