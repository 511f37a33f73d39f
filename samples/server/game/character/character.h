#pragma once

#include "samples/server/game/game_server.h"

namespace sample {

void fillHpReserve(const Player& player);
/// False for a role that is awake already.
bool awaken(Player& player);

/// Levels, acupoints, reserves and scores.
void teachCharacter(GameServer& server);
void teachAwakening(GameServer& server);
void teachHonours(GameServer& server);

} // namespace sample
