#pragma once

#include "config/npc.h"

#include <cstdint>

// What the client puts into a scene by itself.
namespace rules {

/// The ids of the characters that CSceneNPCConfig places on a map.
std::vector<int> sceneNpcsOn(int map);

/// Whether characters of this row of CSceneNPCBase show at a server time, in milliseconds.
bool isSceneNpcVisible(int base, int64_t now);

/// Of a row's `scale`, which knows no percentages as a `bodytype` does.
float sceneNpcScale(int scale);

/// A step of the scene animation; the default record where it ends.
const kestal::gsp::npc::CSenceAnimation& sceneAnimationStep(int step);

} // namespace rules
