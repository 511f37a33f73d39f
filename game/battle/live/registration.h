#pragma once

namespace game {

/// The slot of the battle's manager, and the handlers of its messages.
void registerBattle();

void handleBattleMessages();

} // namespace game
