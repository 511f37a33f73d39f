#pragma once

// The fight with the beasts of the hills. Its scripts and rows stand in samples/features/fight.

#include "samples/server/game/game_server.h"

namespace sample {

/// The row of the NPC whom a player fights by visiting it, or by walking up to it.
inline constexpr int kWolfPack = 301;

/// Of the role and its pet against three. Nothing happens to a player who is fighting already.
void startFight(Player& player);

void teachFights(GameServer& server);

} // namespace sample
