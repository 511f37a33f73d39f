#pragma once

#include "engine/base/geometry.h"

class CSceneObject;
namespace Lorivane {
class IWorld;
}

// What scene objects ask about the place where they stand, safe without a world or a scene. Points are logic ones.
namespace surroundings {

Lorivane::IWorld* world();
Lorivane::CRECT viewport();
/// In pixels: that of the map which a cut-scene shows, or of the one which all others stand on. (0, 0) without one.
Lorivane::CPOINT mapSize(bool ofCutScene);

bool isCutScenePlaying();
/// The last touch was on that object.
bool isTouched(const CSceneObject& object);
/// Neither a battle nor a demonstration hides it.
bool isSceneShown();
/// With its speech bubbles, which are windows.
void showScene(bool shown);
/// Whether whoever stands there is half hidden by the map.
bool isMasked(Lorivane::CPOINT point);
bool isBlocked(Lorivane::CPOINT point, int moveMask);
/// Whether one can walk from the one to the other.
bool isSameArea(Lorivane::CPOINT a, Lorivane::CPOINT b, bool highLevel);

} // namespace surroundings
