#pragma once

// Fights with the beasts of the hills, and between players. Their scripts and rows stand in samples/features/fight.

#include "samples/server/game/game_server.h"

namespace sample {

/// The row of the NPC whom a player fights by visiting it, or by walking up to it.
inline constexpr int kWolfPack = 301;

/// With the beasts of the hills, for the player and his company. Nothing happens to a player who is fighting already.
void startFight(Player& player);

void teachFights(GameServer& server);

} // namespace sample
