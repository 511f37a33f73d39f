#pragma once

#include <string>
#include <string_view>

namespace gui {

/// `text` as the value of an attribute of rich-text mark-up: L"<T t=\"" + escapeRichText(name) + L"\"></T>".
/// Use it for whatever a player wrote.
std::wstring escapeRichText(std::wstring_view text);

} // namespace gui
