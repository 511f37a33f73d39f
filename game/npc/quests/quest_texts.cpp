/*
 * Builds the texts that the player reads about quests: names, a hint for the current step, the
 * time left and the label of an offer with its counter. The methods only read the task manager's
 * lists and the config tables and change no quest. Where nothing applies, the names, hints and
 * times come back empty, while AppendAcceptQuestName reports false.
 */
#include "app/frame/application.h"
#include "base/random.h"
#include "config/item.h"
#include "config/npc.h"
#include "config/pet.h"
#include "config/rules/quests.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/role.h"
#include "gui/text/strings.h"
#include "gui/widgets/columns/group_button_item.h"
#include "ui/tips/tips.h"

using namespace quests;

namespace {

constexpr wchar_t kUntouchedColours[] = L"[colrect='tl:FFFFFFFF tr:FFFFFFFF bl:FFFFFFFF br:FFFFFFFF']";
constexpr wchar_t kBegunColours[] = L"[colrect='tl:FFF8EFF0 tr:FFF8EFF0 bl:FF1A2E4F br:FF1A2E4F']";
constexpr wchar_t kFullColours[] = L"[colrect='tl:FF00FF00 tr:FF00FF00 bl:FF00FF00 br:FF00FF00']";

/// Each of the first four steps has ten ways to put it, in a row.
constexpr int kFirstTianZunTip = 140060, kWordings = 10;

struct TimeStrings {
    int expired;
    int beforeMinutes;
    int afterMinutes;
};
constexpr TimeStrings kSpecialTime{1251, 1252, 1253}, kReceivedTime{1254, 1255, 1256};

// Minutes are rounded up, so the last one is still shown as 1: with 60,000 ms left the text says
// 1, with 60,001 it says 2.
std::wstring timeLeftUntil(int64_t end, TimeStrings strings)
{
    constexpr int64_t kMinute = 60'000;
    if (end < GetServerTime())
        return StringText(strings.expired);
    const int64_t left = end - GetServerTime();
    const int64_t minutes = left / kMinute + (left % kMinute != 0);
    return StringText(strings.beforeMinutes) + std::to_wstring(minutes) + StringText(strings.afterMinutes);
}

std::wstring outOf(int count, int limit)
{
    return std::to_wstring(count) + L"/" + std::to_wstring(limit);
}

} // namespace

std::wstring CTaskManager::GetQuestName(int quest) const
{
    // These three are named after the step they are at, so they have no name here while they
    // aren't held. Any other id is looked up as a row itself, then as a scenario quest.
    if (isOneOf(quest, {Id::schoolquestid, Id::tianzunquestid, Id::zhenshouquestid})) {
        const stSpecialQuest* special = GetSpecialQuest(quest);
        return special ? stepOf(special->questtype).questname : L"";
    }
    const auto& row = stepOf(quest);
    return row.id != XMLCONFIG::kNoId ? row.questname : rules::scenarioQuestName(quest);
}

std::wstring CTaskManager::GetQuestMsg(int id) const
{
    using namespace kestal::gsp;
    const stSpecialQuest* quest = id == Id::tianzunquestid ? GetSpecialQuest(id) : nullptr;
    if (!quest || !Range{Step::TZFindNpc, Step::TZFight}.has(quest->questtype))
        return {};
    // The second step, one after TZFindNpc, draws from 140070 to 140079. The wording is drawn at
    // every call, so a caller that wants a steady text must keep the result.
    const int tip = kFirstTianZunTip + (quest->questtype - Step::TZFindNpc) * kWordings + base::randomBelow(kWordings);
    const std::wstring& npc = npc::GetCNPCConfigTableInstance().getRecorder(quest->dstnpcid).name;
    switch (quest->questtype) {
    // The item id is looked up in the item or the pet table depending on the step; the remaining
    // steps name only the NPC.
    case Step::TZBuyItem:
        return TipText(tip, {npc, item::GetCItemAttrTableInstance().getRecorder(quest->dstitemid).name});
    case Step::TZCatchPet:
        return TipText(tip, {npc, pet::GetCPetAttrTableInstance().getRecorder(quest->dstitemid).name});
    default: return TipText(tip, {npc});
    }
}

// A special quest with a running time limit goes first. One that is done, or has validtime 0,
// falls through to the received quests, where a failed quest shows no time either.
std::wstring CTaskManager::GetTaskLeftTimeStr(int id) const
{
    const stSpecialQuest* special = id != Id::factionbuildquestid ? GetSpecialQuest(id) : nullptr;
    if (special && special->validtime != 0 && special->queststate != State::DONE)
        return timeLeftUntil(special->validtime, kSpecialTime);
    const ReceivedQuest* received = IsTimeLimitedTask(id) ? GetReceiveQuest(id) : nullptr;
    if (received && received->queststate != State::FAIL)
        return timeLeftUntil(received->rewardmoney, kReceivedTime); // where these quests keep their end
    return {};
}

bool CTaskManager::AppendAcceptQuestName(int quest, gui::GroupBtnItem* item) const
{
    // On false the item is left as it was, so the caller can tell that it has no label yet.
    if (!item || offerOf(quest).id == XMLCONFIG::kNoId)
        return false;
    item->setText(gui::fromWide(m_times.contains(quest) ? countedLabel(quest) : offerOf(quest).name));
    return true;
}

// Two runs of techanquestid give 2/50 in the begun colours and 50 give the full ones. The school's
// quest has no allowance row, so its limit comes from the role's level.
std::wstring CTaskManager::countedLabel(int quest) const
{
    const int times = GetTaskTimes(quest);
    const Allowance* allowance = allowanceOf(quest);
    const bool isFull = allowance && times >= allowance->shownLimit;
    std::wstring counter;
    if (quest == Id::schoolquestid)
        counter = outOf(times, rules::schoolQuestLimit(mainRoleLevel()));
    else if (allowance)
        counter = outOf(isFull && allowance->labelStopsAtLimit ? allowance->shownLimit : times, allowance->shownLimit);
    return (times == 0 ? kUntouchedColours
            : isFull   ? kFullColours
                       : kBegunColours) +
           offerOf(quest).name + L"(" + counter + L")";
}
