#pragma once

#include "gui/library.h"

namespace gui {

/// Adds the font that a font file describes to the library's FontManager, unless one of its name is there. Null for
/// a picture font, which the library makes itself. Throws a CEGUI::Exception for a missing or faulty file.
CEGUI::Font* createFreeTypeFont(const String& file, const String& resourceGroup = {});

/// Releases all glyphs and their textures. No text shows until updateAllFont.
void freeAllFont();
/// Starts every font afresh, without the glyphs that are no longer shown, and has all windows drawn anew.
void updateAllFont();

} // namespace gui
