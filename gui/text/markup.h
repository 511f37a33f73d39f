#pragma once

#include "gui/library.h"

#include <optional>

namespace gui {

/// Draws `text` as Font::drawText does, inside a one-pixel outline when `border` is given. Returns where the text ends.
float drawText(const CEGUI::Font& font, CEGUI::GeometryBuffer& buffer, const String& text, const Vector2f& position,
               const Rectf* clip, const ColourRect& colours, std::optional<Colour> border, float spaceExtra = 0);

/// What a tag sets, given without its brackets: "colour" of "colour='FFFF0000'".
String tagVariable(const String& tag);

/// The parser of window texts. Beside the library's tags it knows [colrect='tl:… tr:… bl:… br:…'] and
/// [border='AARRGGBB'], and its text takes the outline of the window that draws it.
CEGUI::RenderedStringParser& markupParser();

/// The same for windows that show their text without looking for tags.
CEGUI::RenderedStringParser& plainTextParser();

/// For windows that draw their text by rules of their own: the library has every window's text parsed.
CEGUI::RenderedStringParser& idleParser();

} // namespace gui
