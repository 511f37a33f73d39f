#pragma once

namespace ui {

/// Gives the application its GUI, its login screens and its loading screen. Before the start.
void registerUi();

} // namespace ui
