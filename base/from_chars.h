#pragma once

#include "base/plain_locale.h"

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <string>

namespace base {

/// std::from_chars by the C library.
template <class Real>
std::from_chars_result fromCharsInC(const char* begin, const char* end, Real& value)
{
    // That one also skips white space, and reads a plus and hexadecimal digits.
    const std::string text(begin, std::find_if(begin, end, [](char c) { return c == 'x' || c == 'X'; }));
    char* stop = nullptr;
    const PlainLocale locale;
    errno = 0;
    const Real number =
        std::is_same_v<Real, float> ? std::strtof(text.c_str(), &stop) : std::strtod(text.c_str(), &stop);
    if (stop == text.c_str() || text[0] == '+' || std::isspace(text[0]))
        return {begin, std::errc::invalid_argument};
    const char* const after = begin + (stop - text.c_str());
    if (errno == ERANGE && (number == 0 || std::isinf(number)))
        return {after, std::errc::result_out_of_range};
    value = number;
    return {after, std::errc()};
}

/// std::from_chars for floating numbers, which some standard libraries lack.
template <class Real>
std::from_chars_result fromChars(const char* begin, const char* end, Real& value)
{
    if constexpr (requires { std::from_chars(begin, end, value); })
        return std::from_chars(begin, end, value);
    else
        return fromCharsInC(begin, end, value);
}

} // namespace base
