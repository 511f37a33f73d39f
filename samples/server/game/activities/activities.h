#pragma once

// Short rounds of what the herald offers.

#include "samples/server/game/game_server.h"

namespace sample {

/// Those whom the player has sent into battle, in his order, each with its values by AttrType.
std::vector<std::pair<int, std::map<int, float>>> companionsInBattle(const Player& player);

void teachExams(GameServer& server);
void teachCompanions(GameServer& server);
void teachPartnerZone(GameServer& server);
void teachMoneyTree(GameServer& server);

} // namespace sample
