#pragma once

#include "engine/effect/effect_handle.h"

#include <string>

// Effects on the battle ground. All take an empty name, and a missing world.
namespace battle_ground {

void playOnce(const std::wstring& effect, Lorivane::QZEFFECT_LAYER layer, Lorivane::CPOINT point, bool async = false);
/// Loops until it is removed, or the map changes.
Lorivane::EffectHandle lay(const std::wstring& effect, Lorivane::QZEFFECT_LAYER layer, Lorivane::CPOINT point,
                           bool async = false);
/// Empties the handle too.
void remove(Lorivane::EffectHandle& effect);

/// Where a point that the tables give for the smallest screen lies in the world.
Lorivane::CPOINT fromSmallScreen(Lorivane::CPOINT point);
/// The nearest point that lies inside the map's edge.
Lorivane::CPOINT insideMap(Lorivane::CPOINT point);

} // namespace battle_ground
