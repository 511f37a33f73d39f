#pragma once

#include <string>

namespace gui {
class RichEditbox;
}

namespace ui {

/// Replaces the box's content by one of the game's texts: mark-up if it has a "<T" and can be read, else plain.
void setRichText(gui::RichEditbox& box, const std::wstring& text);
/// What is no mark-up, or broken, shows as it was written.
void appendAnyText(gui::RichEditbox& box, const std::wstring& text, bool masksWords);

} // namespace ui
