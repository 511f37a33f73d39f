#pragma once

namespace game {

/// The floating numbers and the magics.
void registerBattlers();

} // namespace game
