/*
 * Reads a number from the start of a text. Integers are scanned here for both character types,
 * while reals try fromChars first and fall back to the C library's scanner; wide reals become
 * UTF-8 before that.
 */
#include "base/numbers.h"

#include "base/from_chars.h"
#include "base/utf8.h"

#include <cstdlib>
#include <limits>

namespace base {
namespace {

template <class Char>
int64_t scanInteger(std::basic_string_view<Char> text)
{
    auto at = text.begin();
    while (at != text.end() && (*at == ' ' || (*at >= '\t' && *at <= '\r')))
        ++at;
    const bool negative = at != text.end() && *at == '-';
    if (at != text.end() && (*at == '-' || *at == '+'))
        ++at;

    int64_t value = 0;
    for (; at != text.end() && *at >= '0' && *at <= '9'; ++at) {
        const int digit = *at - '0';
        // Each digit is added with the sign already applied, so "-9223372036854775808" is reached
        // exactly, though its positive counterpart wouldn't fit.
        if (__builtin_mul_overflow(value, 10, &value) ||
            __builtin_add_overflow(value, negative ? -digit : digit, &value))
            return negative ? std::numeric_limits<int64_t>::min() : std::numeric_limits<int64_t>::max();
    }
    return value;
}

template <class Real>
Real scanReal(std::string_view text, Real (*scanAnyForm)(const char*, char**))
{
    // Nearly every text is just a number, which needs neither a terminator nor a locale.
    Real value{};
    const char* end = text.data() + text.size();
    // Only a text that is used up to its last character ends here; "1.5px" goes on to the scan
    // below.
    if (const auto [stop, error] = fromChars(text.data(), end, value); stop == end && error == std::errc{})
        return value;
    // strtof and strtod heed the thread's locale, so this has to live until the scan returns.
    const PlainLocale locale;
    return scanAnyForm(std::string(text).c_str(), nullptr);
}

} // namespace

int64_t toInt64(std::string_view text)
{
    return scanInteger(text);
}

int64_t toInt64(std::wstring_view text)
{
    return scanInteger(text);
}

float toFloat(std::string_view text)
{
    return scanReal(text, std::strtof);
}

float toFloat(std::wstring_view text)
{
    return toFloat(toUtf8(text));
}

double toDouble(std::string_view text)
{
    return scanReal(text, std::strtod);
}

double toDouble(std::wstring_view text)
{
    return toDouble(toUtf8(text));
}

} // namespace base
