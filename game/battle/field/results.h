#pragma once

#include "game/battle/field/records.h"

// How the outcome of a demo reaches the battlers of the current field. Those who aren't there are skipped. Scripts are
// called on the way, and may end the battle: none of these touches its record after that.

/// When the counter-attack and the deaths of a result are played.
enum class Aftermath { atOnce, byCaller };

/// Buffs, then target, protecter and attacker; marks the result as applied. One that is marked already is skipped.
void applyResult(stBattleDemoResult& result, int attacker, Aftermath aftermath = Aftermath::atOnce);

void applyBuffs(std::list<stBattleBuffResult> buffs);

/// The attacker pays, and the costs become 0: a second call takes nothing.
void payCosts(stBattleDemoAttack& casting);
