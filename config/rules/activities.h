#pragma once

#include "config/fuben.h"

namespace rules {

/// The reward for a rank in a partner zone, or the default record.
const kestal::gsp::fuben::CEnChouLuAwardCfg& zoneReward(int zone, int rank);

/// A stage of a partner zone, or the default record.
const kestal::gsp::fuben::CEnChouLuNewConfig& zoneStage(int zone, int stage);
/// 0 to 1.
float zoneProgress(int zone, int stage);

/// The level shown for an arena rank that no player holds.
int arenaLevelOfRank(int rank);
std::wstring arenaRewardText(int rank);

} // namespace rules
