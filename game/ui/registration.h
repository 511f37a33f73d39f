#pragma once

namespace game {

/// The tooltips, the reminders and the links of rich text.
void registerGameUi();

} // namespace game
