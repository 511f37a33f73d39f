#pragma once

#include "gui/library.h"

#include <cstdint>
#include <string>
#include <string_view>

// The library's String takes the bytes of a char string as code points, not as UTF-8: build it from anything but
// ASCII through these. Its c_str() fills a hidden buffer, so not even a const String may be shared between threads.

namespace gui {

String fromUtf8(std::string_view text);
String fromWide(std::wstring_view text);
std::string toUtf8(const String& text);
std::wstring toWide(const String& text);

/// `text` in a form that a window shows as it is. Use it for whatever other players wrote.
String escapeMarkup(const String& text);

/// The number that `text` begins with; 0 when there is none.
int64_t stringToInt64(const String& text);
/// The number in a window's text, within the limits of an int.
int toInt(const Window& window);
String int64_tToString(int64_t value);
String ulongToString(unsigned long value);

} // namespace gui
