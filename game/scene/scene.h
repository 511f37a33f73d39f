#pragma once

#include "base/maybe.h"
#include "engine/base/geometry.h"

#include <cstdint>

// The commonest questions about the scene. Outside the world they answer 0, false or null. An object is good until
// the next message or frame: keep its id, or a `base::Weak`.

class CCharacter;
class CGameScene;
class CMainCharacter;
class CNpc;

base::Maybe<CGameScene> GetScene();
base::Maybe<CMainCharacter> GetMainCharacter();

int currentMapId();
bool isInDream();
/// A map is being loaded, or the old one is still shown.
bool isChangingMap();

/// A role in view, the player's own included.
CCharacter* sceneCharacter(int64_t roleId);
CNpc* sceneNpc(int64_t npcKey);
/// The first one of that row of the NPC table.
CNpc* sceneNpcOfBase(int baseId);

/// In logic units.
Lorivane::CPOINT mainCharacterPosition();
/// Ends the player's walk for good, also one that leads to another map.
void stopMainCharacter();
