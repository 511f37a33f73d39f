#pragma once

#include "samples/server/game/fight/round.h"

namespace sample {

/// What the fight leaves to a player who has left it: wounds, and what victory or defeat brings.
void settle(Player& player, const Melee& melee);

} // namespace sample
