#pragma once

#include "gui/resources/xml_document.h"

// The game's schemes, looks, imagesets, fonts and layouts are written for version 0.7 of the library, which 0.8
// refuses. They are told by their root element having no version.

namespace gui {

/// Whether this is the root of a kind of file that the library wants a version for.
bool hasVersions(const String& rootName);
/// Old attribute names begin with a capital.
String currentAttributeName(String name);
/// The present word for an alignment of text; any other as it is.
String currentFormattingName(const String& name);
/// Rewrites a document whose attributes already have their current names.
void convertOldForm(XmlElement& root);

} // namespace gui
