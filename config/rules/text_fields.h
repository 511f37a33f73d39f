#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

// The folder holds the plain questions that one table answers; what a screen does with the answer lives with the
// screen. This file reads the numbers that tables keep inside texts.
namespace rules {

/// The pieces of "1;2;3" between any of `separators`; empty pieces are left out.
std::vector<int> numbersIn(std::wstring_view text, std::wstring_view separators = L";");

/// Up to eight hexadecimal digits, AARRGGBB; opaque black when there are none.
uint32_t colourIn(std::wstring_view text);

/// Seconds since 1970 for a local time, "2014-3-7 9:05:00" or "2014-3-7 9-05-00"; none unless it has all six numbers.
std::optional<int64_t> timeIn(std::wstring_view text);

} // namespace rules
