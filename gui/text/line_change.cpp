/*
 * Finds the single edit that lies between two versions of a line and repeats it on another text.
 * The constructor measures what both versions share at their ends, and `doneTo` uses only the
 * distance from the end.
 */
#include "gui/text/line_change.h"

#include <algorithm>

namespace gui {

String inOneLine(const String& text)
{
    String line;
    // For a text of nothing but line breaks, npos + 1 wraps to 0 and the loop doesn't run.
    const size_t end = text.find_last_not_of("\r\n") + 1;
    for (size_t index = text.find_first_not_of("\r\n"); index < end; ++index)
        if (text[index] != '\r')
            line += text[index] == '\n' ? ' ' : text[index];
    return line;
}

size_t sharedStart(const String& one, const String& other)
{
    size_t count = 0;
    while (count < std::min(one.size(), other.size()) && one[count] == other[count])
        ++count;
    return count;
}

size_t sharedEnd(const String& one, const String& other)
{
    size_t count = 0;
    while (count < std::min(one.size(), other.size()) && one[one.size() - 1 - count] == other[other.size() - 1 - count])
        ++count;
    return count;
}

// The shared end may not overlap the shared start. From "aa" to "aaa" both are 2 long, so `behind`
// is cut to 0 and `typed` is "a".
LineChange::LineChange(const String& before, const String& after)
    : ahead(sharedStart(before, after)),
      behind(std::min(sharedEnd(before, after), std::min(before.size(), after.size()) - ahead)),
      removed(before.size() - ahead - behind), typed(after.substr(ahead, after.size() - ahead - behind))
{
}

String LineChange::doneTo(String text) const
{
    // Both steps are clamped, so a text shorter than the edit expects is replaced from its start.
    const size_t end = text.size() - std::min(behind, text.size());
    const size_t start = end - std::min(removed, end);
    return text.replace(start, end - start, typed);
}

} // namespace gui
