#pragma once

namespace game {

void registerBattleDemonstration();

} // namespace game
