#pragma once

#include "base/events.h"
#include "base/singleton.h"
#include "game/npc/quests/quest_kinds.h"
#include "game/npc/quests/quest_records.h"
#include "protocol/task_records.h"

#include <list>
#include <map>

namespace gui {
class GroupBtnItem;
}
namespace kestal::gsp::task {
struct CMainMissionInfo;
}

/// The player's quests, as the server tells them: those of the story, the repeatable "special" ones, those received
/// from activities, and those that could be accepted now. Every change refreshes the marks of the NPCs concerned.
/// It is made last on entering the world, so test `GetTaskManager()`. GL thread only.
class CTaskManager : public CSingleton<CTaskManager> {
public:
    using ScenarioQuest = kestal::gsp::task::ScenarioQuestInfo;
    using ReceivedQuest = kestal::gsp::specialquest::ActiveQuestData;
    using TrackedQuest = kestal::gsp::task::TrackedQuest;
    using Mission = kestal::gsp::task::CMainMissionInfo;

    /// With the id of a quest that has come, changed or gone.
    CEvent<int> EventUpdateLastQuest;

    // Questions: task_manager.cpp. Null for a quest that isn't held; a record is good until the next message.
    const ScenarioQuest* GetScenarioQuest(int quest) const { return held(m_scenario, quest); }
    const stSpecialQuest* GetSpecialQuest(int quest) const { return held(m_special, quest); }
    const ReceivedQuest* GetReceiveQuest(int quest) const { return held(m_received, quest); }
    const std::list<ScenarioQuest>& GetScenarioQuests() const { return m_scenario; }
    const std::list<stSpecialQuest>& GetSpecialQuests() const { return m_special; }
    const std::list<ReceivedQuest>& GetReceiveQuests() const { return m_received; }
    int GetCurTaskNum() const { return static_cast<int>(m_scenario.size() + m_special.size() + m_received.size()); }
    /// Received quests count as not held.
    enumQuestServerIconState GetQuestState(int quest) const;
    /// Whether the player is at work on it. Some gathering quests also ask for the point's row, `object`.
    bool IsTakeQuest(int quest, int object = 0) const;
    /// 0 without one.
    int GetMainScenarioQuestId() const;
    bool IsHaveWuJueLingQuest() const;
    bool IsHaveMingDongJiangHuTask() const;

    static bool IsSpecialQuest(int quest);
    static bool IsMainScenarioQuest(int quest) { return quests::kMainScenario.has(quest); }
    static bool IsMasterStrokeQuest(int quest) { return quests::kMasterStroke.has(quest); }
    static bool IsMingDongJiangHuQuest(int quest) { return quests::kMingDongJiangHu.has(quest); }
    static bool IsWuJueLingQuest(int quest) { return quests::kWuJueLing.has(quest); }
    static bool IsTimeLimitedTask(int quest) { return quests::traitsOf(quest).isTimeLimited; }
    static bool IsRecievedTaskPlayFinishEffect(int quest) { return quests::traitsOf(quest).hasFinishEffect; }
    /// 1 to 6; 0 for a quest of no kind.
    static int GetTaskType(int quest);
    static bool IsTaskVisible(int quest);

    // A quest of any kind.
    void RefreshQuestState(int quest, int state);
    /// New values by the kinds of `SRefreshQuestData`.
    void RefreshQuestData(int quest, const std::map<int, int64_t>& values);

    // The quests that are traced at the screen's edge.
    const std::map<int, TrackedQuest>& GetTracedQuests() const { return m_traced; }
    bool IsQuestInTraceList(int quest) const { return m_traced.contains(quest); }
    int64_t GetQuestTraceTime(int quest) const;
    void AddNewQuestToTraceList(int quest);
    void RemoveQuestFromTraceList(int quest);
    void AddTraceQuestsList(const std::map<int, TrackedQuest>& traced);
    static void FireTaskTraceStateChange(int quest);

    // The story: scenario_quests.cpp.
    /// One that is held already stays as it is.
    void AddScenarioQuest(const ScenarioQuest& quest);
    void RefreshScenarioQuestState(int quest, int state);
    void RefreshScenarioQuestValue(int quest, int value, int round);
    /// What follows a finished quest's last words.
    static void FinishScenarioQuest(const Mission& mission);
    /// Commits the first quest whose goal is the place where the player stands.
    void CheckAreaQuest() const;
    /// Opens the bag's quest page if a quest's item is to be used here.
    bool CheckUseItemQuest() const;

    // special_quests.cpp
    void AddSpecialQuest(const stSpecialQuest& quest);
    /// Adds, changes or, for step 0, removes it.
    void RefreshSpecialQuest(stSpecialQuest quest);
    void RefreshSpecialQuestState(int family, int state);

    // received_quests.cpp
    void AddReceiveQuest(const ReceivedQuest& quest);
    void RefreshReceiveQuestState(int quest, int state);

    // What could be accepted, and how often it was: acceptable_quests.cpp.
    const std::list<int>& GetAcceptableQuests() const { return m_acceptable; }
    bool IsAcceptableTask(int quest) const;
    bool IsAcceptQuestNpc(int npcBaseId) const;
    void AddAcceptableQuest(const std::list<int>& quests);
    void RemoveAcceptQuest(int quest);
    int GetTaskTimes(int quest) const;
    int GetSchoolQuestTime() const { return GetTaskTimes(quests::Id::schoolquestid); }
    int GetWuJueLingTimes() const { return GetTaskTimes(quests::Id::wujuelingtask); }
    void SetSchoolQuestTime(int times) { m_times[quests::Id::schoolquestid] = times; }
    void SetBoSiQuestTime(int times);
    void AddQuestReceiveTimes(int quest);
    /// A single counter is set; several replace all.
    void RefreshAccecptableQuestTimes(const std::map<int, int>& times);
    /// True also for a quest that has no allowance.
    static bool IsAcceptQuestFinished(int quest, int times);
    bool HasAllowanceLeft(int quest) const { return !IsAcceptQuestFinished(quest, GetTaskTimes(quest)); }
    static void SetCiqiWarningShow();

    // The marks over NPCs: quest_marks.cpp.
    /// An `enumNpcQuestState`. The key may be 0.
    int GetNpcStateByID(int64_t npcKey, int npcBaseId) const;
    /// Of the NPC with that key, and of all of that row. Either may be 0.
    void RefreshNpcState(int64_t npcKey, int npcBaseId) const;
    void RefreshScenarioDisplayNpcState(int npcBaseId) const { RefreshNpcState(0, npcBaseId); }

    // Texts: quest_texts.cpp. Empty when there is nothing to tell.
    std::wstring GetQuestName(int quest) const;
    std::wstring GetQuestMsg(int quest) const;
    std::wstring GetTaskLeftTimeStr(int quest) const;
    /// Writes its name and counter on the item; false for a quest without a row of CAcceptableTask.
    bool AppendAcceptQuestName(int quest, gui::GroupBtnItem* item) const;

    // For the scripts' dialogs.
    /// Takes over the reference `handler`.
    void RegisterLuaTaskDlgFunction(int handler, const std::string& name);
    int GetLastSelectedTask() const { return 0; }
    bool GetIsTaskTraceDlgVisible() const { return m_isTraceDialogVisible; }
    void SetIsTaskTraceDlgVisible(bool visible) { m_isTraceDialogVisible = visible; }
    int GetClearQuestTime() const { return 0; }
    int GetScenarioQuestTeamSummonID(int) const { return 0; }
    void SetWujueWarningShow() {}

    /// The first one after the world was entered, in the server's milliseconds; 0 until the server has told its time.
    int64_t nextMidnight = 0;

private:
    class MarkSearch;

    template <class List>
    static auto held(List& list, int id) -> decltype(&list.front())
    {
        for (auto& quest : list)
            if (quest.questid == id)
                return &quest;
        return nullptr;
    }

    template <class Quest>
    void remove(std::list<Quest>& list, int id)
    {
        RemoveQuestFromTraceList(id);
        list.remove_if([id](const Quest& quest) { return quest.questid == id; });
    }

    /// For each quest that has come, changed or gone, once all is up to date.
    void tellOfChange(int quest);
    bool isHeld(int quest) const { return GetScenarioQuest(quest) || GetSpecialQuest(quest) || GetReceiveQuest(quest); }
    void refreshSpecialData(int family, const std::map<int, int64_t>& values);
    void refreshReceivedData(int quest, const std::map<int, int64_t>& values);
    void addNewReceivedQuest(const ReceivedQuest& quest);
    std::wstring countedLabel(int quest) const;
    void refreshAvailableWarning() const;
    void refreshGiverMark(int acceptableQuest) const;
    /// Of all quests that are on offer, and the school's.
    void refreshGiverMarks() const;
    void refreshTargetMarks(const ReceivedQuest& quest) const;
    void refreshMasterMark() const;
    void refreshDisplayMarks(const Mission& mission) const;

    std::list<ScenarioQuest> m_scenario;
    std::list<stSpecialQuest> m_special;
    std::list<ReceivedQuest> m_received;
    std::list<int> m_acceptable;
    std::map<int, TrackedQuest> m_traced;
    std::map<int, int> m_times;
    std::map<std::string, base::ScriptHandler> m_scriptCallbacks;
    bool m_isTraceDialogVisible = true;
};

/// Null outside the world, and while it is being entered.
inline base::Maybe<CTaskManager> GetTaskManager()
{
    return CTaskManager::GetInstance();
}

namespace game {

/// The task manager's slot, and the handlers of its messages.
void registerQuests();

} // namespace game
