#pragma once

// For the bags' own requests; other features have role.h.

#include "samples/server/game/role/role.h"

#include <optional>

namespace sample {

inline constexpr int kAnyPosition = -1;

kestal::gsp::Item* itemAt(kestal::gsp::Bag& bag, int position);
/// The first from `first` on.
std::optional<int> freePosition(kestal::gsp::Bag& bag, int first = 0);
/// Lays a new stack on a position that is free.
void placeStack(const Player& player, int bag, int position, int item, int count, bool isNew = false);
/// At 0 the stack goes.
void setStackCount(const Player& player, int bag, int key, int count);

/// As much of them as there is room for.
void giveWaitingItems(const Player& player);

/// Something can't go where the player wants it.
void refuseMove(const Player& player, int bag, int key);

/// False when the weapon that is worn has a gem as good, or none is worn. That is told.
bool setIntoWeapon(const Player& player, int gem);

void teachBags(GameServer& server);
void teachEquipment(GameServer& server);

} // namespace sample
