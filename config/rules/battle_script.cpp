/*
 * Reads effect texts and plans which stages of a skill are played together. planSkill takes the
 * largest stagenum as the limit, lets spreadOverSteps move clashing results up to it, and then
 * groups the stages. The new steps are written into the caller's results.
 */
#include "config/rules/battle_script.h"

#include "base/numbers.h"
#include "config/rules/battle.h"

#include <algorithm>

namespace rules {

namespace {

constexpr int kRunsInParallel = 1;

/// Answers the highest step that has a result.
int spreadOverSteps(std::span<ResultStep> results, int lastStep)
{
    int highest = 0;
    for (const ResultStep& result : results) {
        highest = std::max(highest, result.step);
        // Three results on one battler at step 1 end at 1, 2 and 3 if the skill has three steps;
        // with two, the last two share step 2.
        for (ResultStep& other : results)
            if (&other != &result && other.target == result.target && other.step == result.step &&
                other.step < lastStep)
                ++other.step;
    }
    return highest;
}

} // namespace

std::vector<AiEffect> aiEffectsIn(std::wstring_view text)
{
    constexpr std::wstring_view separators = L":,;";
    std::vector<std::wstring_view> pieces;
    // A run of separators counts as one, so an empty field moves the later ones up. The text
    // a:1,2;b:3 gives five pieces and one effect.
    for (size_t end = 0, start; (start = text.find_first_not_of(separators, end)) != text.npos;) {
        end = text.find_first_of(separators, start);
        pieces.push_back(text.substr(start, end - start));
    }
    std::vector<AiEffect> effects;
    for (size_t at = 0; at + 2 < pieces.size(); at += 3)
        effects.push_back({std::wstring(pieces[at]), _wtoi(pieces[at + 1]), _wtoi(pieces[at + 2])});
    return effects;
}

std::vector<StageGroup> planSkill(int skill, std::span<ResultStep> results)
{
    const auto& table = kestal::gsp::battle::GetCStageInfoTableInstance();
    const std::vector<int> ids = skillStages(skill);
    int lastStep = 0;
    for (const int id : ids)
        lastStep = std::max(lastStep, table.getRecorder(id).stagenum);
    const int highest = spreadOverSteps(results, lastStep);

    std::vector<StageGroup> groups;
    for (const int id : ids) {
        const auto& stage = table.getRecorder(id);
        // A missing stage has stagenum 0 and would pass the step test, so its id is checked as
        // well.
        if (stage.id == XMLCONFIG::kNoId || stage.stagenum > highest)
            continue;
        const bool parallel = stage.executetype == kRunsInParallel;
        // A parallel stage joins the group before it if that is parallel too: parallel, parallel,
        // single, parallel makes groups of 2, 1 and 1.
        if (!parallel || groups.empty() || !groups.back().parallel)
            groups.push_back({parallel, {}});
        groups.back().stages.push_back(&stage);
    }
    return groups;
}

} // namespace rules
