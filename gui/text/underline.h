#pragma once

#include "gui/library.h"

namespace gui {

/// Underlines a text of that width which was drawn at `position`.
void drawUnderline(const CEGUI::Font& font, CEGUI::GeometryBuffer& buffer, const Vector2f& position, float width,
                   const Rectf* clip, const ColourRect& colours);

} // namespace gui
