#pragma once

// How a fight goes, from its opening to what it leaves to the players. The client plays what the server has reckoned.

#include "samples/server/game/fight/round.h"

namespace sample {

bool isFighting(const Player& player);
/// He has had a fight in the hills, and hasn't left them since.
bool hasTruce(const Player& player);

/// For all its members. None of them may be fighting already.
void beginFight(GameServer& server, Melee melee);
/// Only for one who looks on.
void stopWatching(Player& player);

void teachCourse(GameServer& server);

} // namespace sample
