#pragma once

#include "samples/server/game/game_server.h"

namespace sample {

void fillHpReserve(const Player& player);

/// Levels, acupoints, reserves and scores.
void teachCharacter(GameServer& server);

} // namespace sample
