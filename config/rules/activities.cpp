/*
 * Finds the table rows for zone stages and for ranks, and derives progress, level and reward text
 * from them. Rank bounds are inclusive, and where ranges overlap the smallest row id wins. A miss
 * gives the default record, whose zeros the other functions then work with.
 */
#include "config/rules/activities.h"

#include "base/numbers.h"
#include "config/game.h"
#include "config/texts.h"

namespace rules {

using namespace kestal::gsp;

namespace {

const game::COffLinePvpPaiMingAward& arenaRangeOf(int rank)
{
    const auto holdsIt = [rank](const auto& row) { return row.minpaiming <= rank && rank <= row.maxpaiming; };
    return game::GetCOffLinePvpPaiMingAwardTableInstance().findFirst(holdsIt);
}

} // namespace

const fuben::CEnChouLuAwardCfg& zoneReward(int zone, int rank)
{
    const auto fits = [=](const auto& row) {
        return row.fubenid == zone && row.minrank <= rank && rank <= row.maxrank;
    };
    return fuben::GetCEnChouLuAwardCfgTableInstance().findFirst(fits);
}

const fuben::CEnChouLuNewConfig& zoneStage(int zone, int stage)
{
    // Stage 3 of zone 12 is row 1203, so a stage must stay below 100 to keep clear of the next
    // zone's rows.
    return fuben::GetCEnChouLuNewConfigTableInstance().getRecorder(zone * 100 + stage);
}

float zoneProgress(int zone, int stage)
{
    const int stages = zoneStage(zone, stage).levelall;
    // A missing row has 0 stages, which must not be divided by; stage 3 of 4 gives 0.75.
    return stages == 0 ? 0 : static_cast<float>(stage) / static_cast<float>(stages);
}

int arenaLevelOfRank(int rank)
{
    return arenaRangeOf(rank).npclevel;
}

std::wstring arenaRewardText(int rank)
{
    constexpr int kNoRewardText = 2953, kRewardUnitText = 2954;
    const int reward = arenaRangeOf(rank).wuxun;
    if (reward == 0)
        return VARQ_UTILS::GETSTRING(kNoRewardText);
    return StringCover::NumTowstring(reward) + VARQ_UTILS::GETSTRING(kRewardUnitText);
}

} // namespace rules
