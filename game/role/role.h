#pragma once

#include <cstdint>

// The commonest questions about the player's own role. Outside the world they answer 0, false or null.

class CRoleItem;
struct stMainCharacterData;
struct stMainPetData;

/// Outside the world, an empty record.
const stMainCharacterData& mainRole();
int64_t mainRoleId();
bool isMainRole(int64_t roleId);
int mainRoleLevel();
/// By attr::AttrType; 0 for one that the role doesn't have.
int mainRoleAttribute(int attribute);

/// A pet that the role carries. Good until the next message: keep the key.
stMainPetData* carriedPet(int key);
stMainPetData* fightingPet();

/// An item of the main bag. Good until the next message: keep an `ItemRef`.
CRoleItem* bagItem(int key);
/// How many of that kind the main bag holds.
int bagItemCount(int baseId);
int64_t packMoney();
