/*
 * Two constant tables and the lookups that read them tell the rest of the quest code which quests
 * differ from the ordinary. One table gives a received quest's family, time limit and finish
 * effect, the other how often a quest may be done. An id without an entry gets default traits but
 * no allowance at all, so callers must be ready for a null allowance.
 */
#include "game/npc/quests/quest_kinds.h"

#include <algorithm>

namespace quests {
namespace {

// The last id of kWuJueLing is left out, so it belongs to that range but has no time limit.
constexpr Range kTimedWuJueLing{Id::wujuelingtask1, Id::wujuelingtask21 - 1};

// clang-format off
constexpr Traits kTraits[] = {
    // id                     counted under      timed  finish effect
    {Id::laoyijieheid,        0,                 true},
    {Id::qbjjquestid,         0,                 true},
    {Id::ylfmquestid,         0,                 true},
    {Id::bingqibaojianmifang, 0,                 true},
    {Id::beginxiangshiid,     0,                 false, false},
    {Id::finishxiangshiid,    0,                 false, false},
    {Id::huishiid,            0,                 false, false},
    {Id::qingbaoquestid,      0,                 true},
    {Id::yuanjiuquestid,      0,                 true},
    {Id::touduquestid,        0,                 true},
    {Id::sidingzhongshenid,   Id::fuqitask,      true,  false},
    {Id::shengsixiangsuiid,   Id::fuqitask,      true,  false},
    {Id::chengjianchueid,     Id::fuqitask,      true,  false},
    {Id::xinyoulingxiid,      Id::fuqitask,      true,  false},
    {Id::queniaoguichaoid,    Id::fuqitask,      true,  false},
    {Id::wujuelingtask1,      Id::wujuelingtask, true},
    {Id::qingchuluzhangid,    Id::veskatask,     true},
    {Id::zhiyuanqianxianid,   Id::veskatask,     true},
    {Id::qiongtubixianid,     Id::veskatask,     true},
    {Id::xunshixiangyangid,   Id::veskatask,     true},
    {Id::huangyeshiyiid,      Id::veskatask,     true},
    {Id::baotuquestid,        0,                 true},
    {Id::dadangjiaid,         0,                 true},
    {Id::yabiaoquestid,       Id::techanquestid, false},
};

// Where the last value is false the label counts on past the shown limit: 12 runs of veskatask
// read 12/10, while 12 of qihuaquestid would read 10/10.
constexpr Allowance kAllowances[] = {
    {Id::qihuaquestid,       10,  10},
    {Id::techanquestid,      50,  50},
    {Id::demonslayerquestid, 5,   5},
    {Id::fuqitask,           10,  10, false},
    {Id::wujuelingtask,      3,   3},
    {Id::veskatask,          100, 10, false},
    {Id::mingdongjianghu,    5,   5},
    {Id::huaxiaziquestid,    1,   1},
};
// clang-format on

} // namespace

// Only wujuelingtask1 has a row of its own; the ids after it find none and get their time limit
// from the range, with no family to count under.
Traits traitsOf(int quest)
{
    const auto found = std::ranges::find(kTraits, quest, &Traits::id);
    return found != std::end(kTraits) ? *found : Traits{quest, 0, kTimedWuJueLing.has(quest)};
}

std::span<const Traits> allTraits()
{
    return kTraits;
}

// The pointer leads into the constant table, so it stays valid and is never to be freed.
const Allowance* allowanceOf(int quest)
{
    const auto found = std::ranges::find(kAllowances, quest, &Allowance::id);
    return found != std::end(kAllowances) ? found : nullptr;
}

} // namespace quests
