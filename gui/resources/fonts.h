#pragma once

#include "gui/library.h"

namespace gui {

struct XmlElement;

/// Adds the font that a font file describes to the library's FontManager, unless one of its name is there.
/// Throws a CEGUI::Exception when the description or a file that it names is faulty.
CEGUI::Font& createFont(const XmlElement& description);

/// The same for an entry of a scheme. In place of a font that can't be made, which is logged, the standard font takes
/// its name: looks draw no text without the font that they ask for.
void createFontOrStandIn(const XmlElement& entry);
/// Likewise for the fonts that looks ask for and no scheme has declared. Call it after the last scheme.
void standInForUndeclaredFonts();

/// Frees its name. Windows may still show the font, which stays as long as the GUI.
void retireFont(const String& name);

/// Releases all glyphs and their textures. No text shows until updateAllFont.
void freeAllFont();
/// Starts every font afresh, without the glyphs that are no longer shown, and has all windows drawn anew.
void updateAllFont();

} // namespace gui
