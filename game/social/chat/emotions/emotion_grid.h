#pragma once

#include "gui/richtext/rich_editbox.h"

#include <functional>

namespace talk {

/// Replaces the box's content by the emotions of a pack. `prepare` gets each one before it is laid out.
void showEmotionPack(gui::RichEditbox& box, int pack,
                     const std::function<void(gui::RichEditboxEmotionComponent&, int id)>& prepare);

} // namespace talk
