#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace base {

/// Towards zero, and stopping at the type's limits, where a plain cast is undefined; 0 for what is not a number.
template <std::integral Integer = int>
Integer truncated(double value)
{
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(value))
        return 0;
    if (value >= static_cast<double>(Limits::max()))
        return Limits::max();
    return value <= static_cast<double>(Limits::min()) ? Limits::min() : static_cast<Integer>(value);
}

// Numbers from text: leading white space is skipped, trailing text ignored, and no number answers 0.
// The locale has no say.

/// Stops at the limits of 64 bits.
int64_t toInt64(std::string_view text);
int64_t toInt64(std::wstring_view text);
float toFloat(std::string_view text);
float toFloat(std::wstring_view text);
double toDouble(std::string_view text);
double toDouble(std::wstring_view text);

} // namespace base

// The 32-bit readers keep the low bits of a larger number. A long has 32 bits on the device.

inline int _wtoi(std::wstring_view text)
{
    return static_cast<int>(base::toInt64(text));
}

inline int32_t _wtol(std::wstring_view text)
{
    return _wtoi(text);
}

inline uint32_t _wtou(std::wstring_view text)
{
    return static_cast<uint32_t>(base::toInt64(text));
}

inline int64_t _wtoi64(std::wstring_view text)
{
    return base::toInt64(text);
}

inline float _wtof(std::wstring_view text)
{
    return base::toFloat(text);
}

namespace StringCover {

template <class Number>
Number WStrToNum(std::wstring_view text)
{
    if constexpr (std::integral<Number>)
        return static_cast<Number>(base::toInt64(text));
    else
        return static_cast<Number>(base::toDouble(text));
}

template <std::integral Number>
std::wstring NumTowstring(Number value)
{
    const std::string digits = std::to_string(value);
    return {digits.begin(), digits.end()};
}

inline std::string intToString(int value)
{
    return std::to_string(value);
}

} // namespace StringCover
