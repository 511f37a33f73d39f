#pragma once

namespace game {

/// The portraits and the experience bar of the main screen, and the messages of the character's pages.
void registerCharacterPanels();

} // namespace game
