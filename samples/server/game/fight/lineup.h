#pragma once

// Who stands against whom.

#include "samples/server/game/fight/round.h"

namespace sample {

/// The player, his team and his companions against the beasts of the hills, whose strength follows the player's level.
Melee lineUpForHunt(const Player& player);
/// A fellow traveller has challenged the player, who so stands on the second side.
Melee lineUpForDuel(const Player& player, int64_t challenger);
/// Two travellers, with the player looking on.
Melee lineUpToWatch(const Player& player);

} // namespace sample
