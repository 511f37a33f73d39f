#pragma once

#include "game/battle/field/records.h"
#include "protocol/battle_records.h"

class BattleField;

// From the server's records to the client's, with the battle indices turned for `field`.

stBattlerData fighterOf(const kestal::gsp::battle::FighterInfo& sent, const BattleField& field);
stBattleDemoScript demoOf(const kestal::gsp::battle::NewResultItem& sent, const BattleField& field);
stBattleAIAction aiActionOf(const kestal::gsp::battle::AIAction& sent, const BattleField& field);
/// Rows of the AI table by battle index.
std::map<int, int> aiActionsOf(const std::map<int, int>& sent, const BattleField& field);
std::map<int, int> wholeAttributes(const std::map<int, float>& sent);
