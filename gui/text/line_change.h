#pragma once

#include "gui/library.h"

namespace gui {

/// With blanks in place of line breaks, but for those at its ends: a copied line brings them along.
String inOneLine(const String& text);

/// How many characters two texts have in common at their start, or at their end.
size_t sharedStart(const String& one, const String& other);
size_t sharedEnd(const String& one, const String& other);

/// What was typed to turn one line into another: `typed` in place of `removed` characters, between the `ahead` and the
/// `behind` that stay.
struct LineChange {
    LineChange(const String& before, const String& after);

    /// Does the same to another text, at the same distance from its end.
    String doneTo(String text) const;

    size_t ahead;
    size_t behind;
    size_t removed;
    String typed;
};

} // namespace gui
