/*
 * Answers questions about the quests held, passes the server's changes on to the code for each
 * kind of quest, and keeps the list of traced quests. A change of state or data first goes to the
 * kind that holds the id; tellOfChange then refreshes the marks and raises the event, so listeners
 * find the lists up to date. Changes of single entries in the trace list are announced to
 * observers one by one, while a whole new list is announced by one script call.
 */
#include "game/npc/quests/task_manager.h"

#include "app/frame/application.h"
#include "app/script/calls.h"
#include "config/rules/quests.h"
#include "game/npc/quests/quest_rows.h"
#include "game/role/notify.h"
#include "game/scene/game_scene.h"

#include <algorithm>

using namespace quests;

namespace {

/// The quests of instance zones: while one is traced, the server's list is taken on trust.
constexpr Range kZoneQuests{401001, 401010};

} // namespace

enumQuestServerIconState CTaskManager::GetQuestState(int quest) const
{
    if (const ScenarioQuest* story = GetScenarioQuest(quest)) {
        // A fight mission counts as ready whatever its status, so it shows as eQuestReady even
        // before it is DONE.
        const bool isReady = missionOf(quest).MissionType == kFightMission || story->queststatus == State::DONE;
        return isReady ? eQuestReady : eQuestRunning;
    }
    if (const stSpecialQuest* special = GetSpecialQuest(quest))
        return special->queststate == State::DONE ? eQuestReady : eQuestRunning;
    return eQuestNotHeld;
}

bool CTaskManager::IsTakeQuest(int quest, int object) const
{
    const ReceivedQuest* received = GetReceiveQuest(quest);
    switch (quest) {
    // This is a step of the school's quest and not a quest id, so it is compared with questtype in
    // that family's record. The object must be the item that the step asks for.
    case Step::CaiJi: {
        const stSpecialQuest* school = GetSpecialQuest(Id::schoolquestid);
        return school && school->questtype == quest && school->dstitemid == object && school->queststate != State::DONE;
    }
    case Id::shengsixiangsuiid: return received && received->dstitemid == object && received->queststate != State::DONE;
    // Here the object is matched with the target NPC, where the case above matches the item.
    case Id::huangyeshiyiid: return received && received->dstnpcid == object && received->queststate != State::DONE;
    }
    const ScenarioQuest* story = GetScenarioQuest(quest);
    // A story quest that is DONE no longer counts as being worked on, but special and received
    // quests count in any state.
    return (story && story->queststatus != State::DONE) || GetSpecialQuest(quest) || received;
}

int CTaskManager::GetMainScenarioQuestId() const
{
    // With several main quests held, the first in the list's order is the answer.
    const auto found = std::ranges::find_if(m_scenario, IsMainScenarioQuest, &ScenarioQuest::questid);
    return found != m_scenario.end() ? found->questid : 0;
}

bool CTaskManager::IsHaveWuJueLingQuest() const
{
    return std::ranges::any_of(m_received, IsWuJueLingQuest, &ReceivedQuest::questid);
}

bool CTaskManager::IsHaveMingDongJiangHuTask() const
{
    return std::ranges::any_of(m_scenario, IsMingDongJiangHuQuest, &ScenarioQuest::questid);
}

bool CTaskManager::IsSpecialQuest(int quest)
{
    return isOneOf(quest, {Id::schoolquestid, Id::tianzunquestid, Id::zhenshouquestid, Id::factiondailyquestid,
                           Id::factionbuildquestid});
}

int CTaskManager::GetTaskType(int quest)
{
    return rules::taskTypeOf(quest);
}

bool CTaskManager::IsTaskVisible(int quest)
{
    return rules::isTaskVisible(quest);
}

void CTaskManager::RefreshQuestState(int quest, int state)
{
    // An id that is held neither as special nor as received goes to the story's code. The kind is
    // looked up before the change, which may remove the record.
    if (GetSpecialQuest(quest))
        RefreshSpecialQuestState(quest, state);
    else if (GetReceiveQuest(quest))
        RefreshReceiveQuestState(quest, state);
    else
        RefreshScenarioQuestState(quest, state);
    tellOfChange(quest);
}

void CTaskManager::RefreshQuestData(int quest, const std::map<int, int64_t>& values)
{
    // Values for a story quest aren't stored here, but the change is still told.
    if (GetSpecialQuest(quest))
        refreshSpecialData(quest, values);
    else if (GetReceiveQuest(quest))
        refreshReceivedData(quest, values);
    tellOfChange(quest);
}

void CTaskManager::tellOfChange(int quest)
{
    refreshGiverMarks();
    GetScene()->AddFossicNpcEffect();
    // Raised last, so that a subscriber sees marks that are already refreshed.
    EventUpdateLastQuest(quest);
}

int64_t CTaskManager::GetQuestTraceTime(int quest) const
{
    const auto found = m_traced.find(quest);
    return found != m_traced.end() ? found->second.acceptdate : 0;
}

void CTaskManager::AddNewQuestToTraceList(int quest)
{
    // A quest that is traced already keeps its first time, and observers hear nothing.
    if (IsQuestInTraceList(quest))
        return;
    m_traced[quest].acceptdate = GetServerTime();
    FireTaskTraceStateChange(quest);
}

void CTaskManager::RemoveQuestFromTraceList(int quest)
{
    // Observers are told only if an entry was really erased, so remove() can call this for quests
    // that aren't traced.
    if (m_traced.erase(quest))
        FireTaskTraceStateChange(quest);
}

void CTaskManager::AddTraceQuestsList(const std::map<int, TrackedQuest>& traced)
{
    const auto before = std::exchange(m_traced, traced);
    // Finds the first old entry from 401001 on. If 400500 and 401003 were traced, that is 401003:
    // it lies in the range, so it is put back with its old time and the new list isn't filtered.
    // If the first were 402000, the new list would instead lose each quest that isn't held.
    const auto inZone = before.lower_bound(kZoneQuests.first);
    if (inZone != before.end() && kZoneQuests.has(inZone->first))
        m_traced[inZone->first] = inZone->second;
    else
        std::erase_if(m_traced, [this](const auto& entry) { return !isHeld(entry.first); });
    CallScriptFunction("CTaskTracingDialog.InitTaskList");
}

void CTaskManager::FireTaskTraceStateChange(int quest)
{
    using Observer = CTaskTraceStateChangeNotify;
    kestal::notifySet<Observer>().FireNotify(&Observer::OnTaskTraceStateChangeNotify, quest);
}

void CTaskManager::RegisterLuaTaskDlgFunction(int handler, const std::string& name)
{
    // A second handler under the same name replaces the first.
    m_scriptCallbacks.insert_or_assign(name, base::ScriptHandler(handler));
}
