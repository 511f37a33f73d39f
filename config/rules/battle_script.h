#pragma once

#include "config/battle.h"

#include <span>

// What the tables say about the playing of a round.
namespace rules {

struct AiEffect {
    std::wstring name;
    int x = 0;
    int y = 0;
    bool operator==(const AiEffect&) const = default;
};

/// Reads "name:x,y;name:x,y", with any of the three separators anywhere. An incomplete last group is left out.
std::vector<AiEffect> aiEffectsIn(std::wstring_view text);

/// At which step of its skill a result on a battler is shown.
struct ResultStep {
    int target = 0;
    int step = 1;
};

/// Stages that run side by side, or a single one.
struct StageGroup {
    bool parallel = false;
    std::vector<const kestal::gsp::battle::CStageInfo*> stages;
};

/// What a skill plays for these results, in order. Results that share a battler and a step are moved to later steps,
/// as far as the skill has them; the steps behind the last result are left out.
std::vector<StageGroup> planSkill(int skill, std::span<ResultStep> results);

} // namespace rules
