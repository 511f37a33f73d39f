/*
 * Turns table texts into numbers, colours and times. Splitting is the base of time reading, which
 * needs exactly six pieces.
 */
#include "config/rules/text_fields.h"

#include "base/numbers.h"
#include "base/time_text.h"
#include "base/utf8.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

namespace rules {

std::vector<int> numbersIn(std::wstring_view text, std::wstring_view separators)
{
    std::vector<int> numbers;
    // Once `end` is npos, the next search finds nothing and ends the loop.
    for (size_t end = 0, start; (start = text.find_first_not_of(separators, end)) != text.npos;) {
        end = text.find_first_of(separators, start);
        numbers.push_back(_wtoi(text.substr(start, end - start)));
    }
    return numbers;
}

uint32_t colourIn(std::wstring_view text)
{
    // Stays as it is when sscanf converts nothing. Fewer digits fill the low end: "FF00" becomes
    // 0x0000FF00, with alpha 0.
    uint32_t colour = 0xFF000000;
    std::sscanf(base::toUtf8(text).c_str(), "%8X", &colour);
    return colour;
}

std::optional<int64_t> timeIn(std::wstring_view text)
{
    const std::vector<int> numbers = numbersIn(text, L"- :");
    if (numbers.size() != 6)
        return {};
    // `tm` counts months from 0 and years from 1900. Raising negative numbers to 0 first bounds
    // both subtractions, and -1 leaves summer time to the conversion.
    std::tm time{.tm_sec = numbers[5],
                 .tm_min = numbers[4],
                 .tm_hour = numbers[3],
                 .tm_mday = numbers[2],
                 .tm_mon = std::max(numbers[1], 0) - 1,
                 .tm_year = std::max(numbers[0], 0) - 1900,
                 .tm_isdst = -1};
    return StringCover::timeOf(time);
}

} // namespace rules
