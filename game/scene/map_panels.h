#pragma once

#include "config/map.h"

// The panels that belong to certain maps.
namespace game {

/// Nothing on a map that holds no contest.
void openContestPanels(int map);
void switchMapPanels(const kestal::gsp::map::CMapConfig& from, const kestal::gsp::map::CMapConfig& to);

} // namespace game
