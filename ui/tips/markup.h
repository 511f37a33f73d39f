#pragma once

#include <string>

// Texts made fit for a rich-text box, which shows nothing of mark-up that is not well-formed.
// A colour is eight hex digits; without one the text is white.
namespace ui {

/// Mark-up that shows the text as it is.
std::wstring plainMarkup(std::wstring_view text, const wchar_t* colour = nullptr);
/// The same, unless it is one of the game's rich texts, and well-formed.
std::wstring markupOf(const std::wstring& text, const wchar_t* colour = nullptr);
bool isWellFormed(const std::wstring& markup);

} // namespace ui
