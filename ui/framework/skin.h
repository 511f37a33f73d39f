#pragma once

// The look of the GUI, from the game's packages. Whatever is missing is logged by name, and the GUI does without it.

namespace ui {

/// The main scheme, and from it the default font, pictures and tooltips.
void loadSkin();
/// The second scheme; a repeated call changes nothing.
void loadRestOfSkin();

} // namespace ui
