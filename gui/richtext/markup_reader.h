#pragma once

#include "gui/richtext/component.h"

#include <vector>

namespace gui {

class RichEditbox;

/// Appends the components of `markup` to the box: see RichEditbox::AppendParseText.
bool readMarkup(const String& markup, RichEditbox& box, bool masksWords);

/// The texts, pictures and go-to links of `markup`; other elements are logged.
std::vector<ComponentPtr> readMarkupRow(const String& markup, const CEGUI::Font* font);

} // namespace gui
