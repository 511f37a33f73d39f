#pragma once

// What the healer does for pets. The rows are in samples/features/pet_services.

#include "samples/server/game/game_server.h"

namespace sample {

/// False when the item is none for a pet, or does nothing for this one.
bool useOnPet(const Player& player, int item, int petKey);
/// A newborn of that kind and grade, with these skills in place of its kind's. Null when the role carries all it can.
kestal::gsp::Pet* giveCub(const Player& player, int kind, int grade, const std::list<int>& skills = {});

void teachPetServices(GameServer& server);
void teachPetIslands(GameServer& server);

} // namespace sample
