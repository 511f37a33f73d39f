#pragma once

#include "samples/server/game/fight/round.h"

namespace sample {

/// What the fight leaves to a player who has left it: wounds, his catch, and what victory or defeat brings.
void settle(Player& player, const Melee& melee);
/// All that is left to one who wasn't there at the end.
void bringHomeCatch(const Player& player, const Melee& melee);

} // namespace sample
