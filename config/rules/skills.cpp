/*
 * Works out costs, conditions and descriptions of skills and acupoints from the tables and the
 * role's data that the caller passes in. Descriptions by proficiency and consumption factors both
 * rest on counting the thresholds reached. Nothing is stored between calls.
 */
#include "config/rules/skills.h"

#include "base/numbers.h"
#include "config/role.h"
#include "config/skill.h"

#include <algorithm>
#include <climits>
#include <ranges>

namespace rules {

using namespace kestal::gsp;
using base::truncated;
using XMLCONFIG::itemOr;
using XMLCONFIG::kNoId;

int thresholdsReached(const std::vector<int>& thresholds, int value)
{
    // Counting stops at the first threshold above the value, so the list has to rise. With 0, 100,
    // 300 and a value of 150 the answer is 2.
    const auto firstMissed = std::ranges::find_if(thresholds, [value](int threshold) { return value < threshold; });
    return static_cast<int>(firstMissed - thresholds.begin());
}

AcupointCost acupointCost(int acupoint, int level)
{
    const auto& info = role::GetAcupointInfoTableInstance().getRecorder(acupoint);
    // The check for INT_MAX keeps `level + 1` below from overflowing. An acupoint without a row
    // has no highest level to stop at.
    if (level == INT_MAX || (info.id != kNoId && level == info.maxlevel))
        return {};
    const auto& costs = role::GetAcupointLevelUpTableInstance().getRecorder(level + 1);
    // The tens digit selects the column of the cost lists: an acupoint ending in 23 gives 2 - 1,
    // the second entry.
    const int place = acupoint % 100 / 10 - 1;
    return {itemOr(costs.needExp, place), itemOr(costs.needMoney, place), itemOr(costs.needQihai, place)};
}

bool canRaiseAcupoint(int acupoint, const std::map<int, int>& levels)
{
    const auto& info = role::GetAcupointInfoTableInstance().getRecorder(acupoint);
    // An acupoint whose number ends in 11 can be raised without another one.
    const bool needsNoOther = acupoint % 100 == 11;
    if (info.id == kNoId)
        return needsNoOther;
    const auto own = levels.find(acupoint), needed = levels.find(info.dependAcupoint);
    // An acupoint missing from `levels` counts as level 0. The highest level stops even those that
    // depend on no other.
    if ((own == levels.end() ? 0 : own->second) == info.maxlevel)
        return false;
    // The needed acupoint must be present in `levels`, whatever level is asked of it.
    return needsNoOther || (needed != levels.end() && needed->second >= info.dependLevel);
}

std::vector<int> usableSkills(const std::set<int>& unlocked)
{
    constexpr int kInBattle = 1, kFirstHiddenType = 9, kLastHiddenType = 11;
    // The map sorts by place, which gives the result its order.
    std::map<int, int> byPlace;
    for (const int id : unlocked) {
        const bool inBattle = skill::GetCSkillitemTableInstance().getRecorder(id).bCanUseInBattle & kInBattle;
        const int type = skill::GetCSkillTypeConfigTableInstance().getRecorder(id).skilltype;
        const int place = skill::GetCSchoolSkillitemTableInstance().getRecorder(id).skillsort;
        // Place 0 keeps a skill out. When two share a place, the lower id stays, because the set
        // is walked upwards and try_emplace does not overwrite.
        if (inBattle && place != 0 && (type < kFirstHiddenType || type > kLastHiddenType))
            byPlace.try_emplace(place, id);
    }
    const auto skills = std::views::values(byPlace);
    return {skills.begin(), skills.end()};
}

std::optional<std::wstring> unlockedSkillDescription(int skill, int acupointLevel)
{
    const auto& row = role::GetSkillInfoConfigTableInstance().getRecorder(skill);
    // Searches from the last stage down, so the highest one reached wins. The signed size lets an
    // empty list start at -1 and skip the loop.
    for (auto stage = std::ssize(row.SkillLevelRequireList) - 1; stage >= 0; --stage)
        if (acupointLevel >= row.SkillLevelRequireList[stage])
            return itemOr(row.SkillDesList, stage);
    return {};
}

std::wstring skillStageDescription(int skill, int proficiency)
{
    const auto& row = skill::GetCSchoolSkillitemTableInstance().getRecorder(skill);
    // Thresholds 0, 50, 120 and proficiency 60 give 2 reached, hence stage 1. Below the first
    // threshold stage 0 still applies.
    const int stage = std::max(thresholdsReached(row.levellimit, proficiency) - 1, 0);
    return itemOr(row.leveldescribe, stage, skill::GetCSkillitemTableInstance().getRecorder(skill).skilldescribe);
}

int consumptionMultiple(int skill, int value)
{
    const auto& row = skill::GetCSkillConsumeTableInstance().getRecorder(skill);
    // A skill without a row keeps its plain consumption. With a row the factor is 0 until the
    // first threshold is reached.
    return row.id == kNoId ? 1 : thresholdsReached(row.numberrand, value);
}

SkillCost skillCost(int skill, int level)
{
    const auto& row = skill::GetCSkillitemTableInstance().getRecorder(skill);
    // Each cost grows in a straight line: with 2 and 10 as its parameters, level 3 costs 16.
    return {truncated(row.paramA * level + row.paramB), truncated(row.paramC * level + row.paramD)};
}

} // namespace rules
