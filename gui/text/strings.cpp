/*
 * Converts between the library's strings, UTF-8, wide strings and numbers, and escapes text for
 * the mark-up parser. The UTF-8 conversions go through wide strings, except that pure ASCII is
 * copied directly, as its bytes equal its code points.
 */
#include "gui/text/strings.h"

#include "base/utf8.h"

#include <algorithm>
#include <cstdlib>

#include <algorithm>
#include <climits>

namespace gui {

String fromUtf8(std::string_view text)
{
    const bool isAscii = std::ranges::all_of(text, [](char c) { return c >= 0; });
    return isAscii ? String(text.data(), text.size()) : fromWide(base::toWide(text));
}

String fromWide(std::wstring_view text)
{
    String result(text.size(), CEGUI::utf32{0});
    std::ranges::copy(text, result.ptr());
    return result;
}

std::string toUtf8(const String& text)
{
    return base::toUtf8(toWide(text));
}

std::wstring toWide(const String& text)
{
    return {text.ptr(), text.ptr() + text.size()};
}

String escapeMarkup(const String& text)
{
    String escaped;
    // Room for the worst case, in which each character needs a backslash. "[a]" becomes "\[a]": a
    // closing bracket needs none.
    escaped.reserve(2 * text.size() + 1); // it moves whenever it grows
    for (const CEGUI::utf32 c : text) {
        if (c == '[' || c == '\\')
            escaped.push_back('\\');
        escaped.push_back(c);
    }
    return escaped;
}

int64_t stringToInt64(const String& text)
{
    // "12abc" gives 12. A number too large for 64 bits gives the nearest limit.
    return std::strtoll(text.c_str(), nullptr, 10);
}

int toInt(const Window& window)
{
    // Clamped before the cast, so 3000000000 gives 2147483647 instead of wrapping to a negative
    // number.
    return static_cast<int>(std::clamp<int64_t>(stringToInt64(window.getText()), INT_MIN, INT_MAX));
}

String int64_tToString(int64_t value)
{
    return std::to_string(value);
}

String ulongToString(unsigned long value)
{
    return std::to_string(value);
}

} // namespace gui
