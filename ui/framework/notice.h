#pragma once

#include <string_view>

namespace ui {

/// Shows the text as it is, at the top of the screen and for a few seconds, in place of the notice before it. It needs
/// no layout and no rich text, so the player learns why a login failed whatever the packages hold. An empty text shows
/// nothing. While the GUI runs.
void showNotice(std::wstring_view text);

} // namespace ui
