#pragma once

#include "gui/library.h"

#include <optional>

// A look's TextComponent may name window properties that give its text an outline or the two-tone default colours.
// The library's component can't be extended, so what a look names holds for all the text of its windows.

namespace gui {

struct XmlElement;

struct LookTextStyle {
    std::optional<Colour> border;
    /// In place of the look's own.
    std::optional<ColourRect> colours;
};

/// Notes the elements that name these properties, and takes them out of the look.
void takeTextStyleSources(XmlElement& look);

LookTextStyle lookTextStyleOf(const Window& window);

} // namespace gui
