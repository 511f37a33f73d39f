#pragma once

#include "gui/library.h"

namespace gui {

class RichEditbox;

/// Appends the components of `markup` to the box: see RichEditbox::AppendParseText.
bool readMarkup(const String& markup, RichEditbox& box, bool masksWords);

} // namespace gui
