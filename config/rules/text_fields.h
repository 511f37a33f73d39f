#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// The folder holds the plain questions that one table answers; what a screen does with the answer lives with the
// screen. This file reads the numbers that tables keep inside texts.
namespace rules {

/// The pieces of "1;2;3" between any of `separators`; empty pieces are left out.
std::vector<int> numbersIn(std::wstring_view text, std::wstring_view separators = L";");

/// Up to eight hexadecimal digits, AARRGGBB; opaque black when there are none.
uint32_t colourIn(std::wstring_view text);

} // namespace rules
