#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace rules {

/// How many leading entries of `thresholds` the value reaches.
int thresholdsReached(const std::vector<int>& thresholds, int value);

struct AcupointCost {
    int64_t experience = 0;
    int64_t money = 0;
    int64_t qihai = 0;
    bool operator==(const AcupointCost&) const = default;
};

/// What raising an acupoint from `level` costs; nothing at its highest level.
AcupointCost acupointCost(int acupoint, int level);

/// `levels` holds the role's level of each acupoint that it has.
bool canRaiseAcupoint(int acupoint, const std::map<int, int>& levels);

/// Those of a role's unlocked skills that a battle offers, in their order; the first is the one for auto-fight.
std::vector<int> usableSkills(const std::set<int>& unlocked);

/// A school skill's description at an acupoint level; none while the skill is locked.
std::optional<std::wstring> unlockedSkillDescription(int skill, int acupointLevel);
/// A school skill's description at a proficiency.
std::wstring skillStageDescription(int skill, int proficiency);

/// The factor on a skill's consumption, by a role's proficiency or a pet's level.
int consumptionMultiple(int skill, int value);

struct SkillCost {
    int a = 0;
    int b = 0;
};

SkillCost skillCost(int skill, int level);

} // namespace rules
