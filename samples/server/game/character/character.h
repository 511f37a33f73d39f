#pragma once

#include "samples/server/game/game_server.h"

namespace sample {

/// What a jar holds.
inline constexpr int kFullReserve = 20'000;

/// Of the hero's HP or MP, or of the pet's.
void fillReserve(const Player& player, int jar);
/// Makes good what the hero and these pets lack, as far as the reserves last.
void drawOnReserves(const Player& player, const std::vector<kestal::gsp::Pet*>& pets);
/// Tells the player of the titles that his level brings.
void earnTitles(const Player& player);
/// The one that he wears; -1 for none.
int titleOf(const Player& player);
/// As bought; 0 for none.
int vipRankOf(const Player& player);
/// False for a role that is awake already.
bool awaken(Player& player);

/// Levels, acupoints, reserves and scores.
void teachCharacter(GameServer& server);
void teachAwakening(GameServer& server);
void teachHonours(GameServer& server);

} // namespace sample
