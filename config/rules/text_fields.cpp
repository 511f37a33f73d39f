#include "config/rules/text_fields.h"

#include "base/numbers.h"
#include "base/utf8.h"

#include <cstdio>

namespace rules {

std::vector<int> numbersIn(std::wstring_view text, std::wstring_view separators)
{
    std::vector<int> numbers;
    for (size_t end = 0, start; (start = text.find_first_not_of(separators, end)) != text.npos;) {
        end = text.find_first_of(separators, start);
        numbers.push_back(_wtoi(text.substr(start, end - start)));
    }
    return numbers;
}

uint32_t colourIn(std::wstring_view text)
{
    uint32_t colour = 0xFF000000;
    std::sscanf(base::toUtf8(text).c_str(), "%8X", &colour);
    return colour;
}

} // namespace rules
