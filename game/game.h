#pragma once

namespace game {

/// Registers every feature's managers and message handlers, and fills the hooks of the layers below.
/// After `ui::registerUi`.
void registerGame();

/// The part of `registerGame` that fills the hooks.
void fillHooks();

} // namespace game
