/*
 * Copies the task manager's lists into vectors that the caller hands in. Story quests, special
 * quests and acceptable ids replace what the vector held, while received and traced quests are
 * added behind it. The manager itself isn't changed, and a copy doesn't follow what happens there
 * later.
 */
#pragma once

#include "base/log.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/notify.h"
#include "gui/widgets/columns/group_button_item.h"

// The quests as scripts get them: copied into vectors of their own.

/// Where each range of quest ids begins.
enum {
    eScenarioQuest = 100000,
    eBranchQuest = 200000,
    eDummyBranchQuest = 300000,
    eEctypeQuest = 400000,
    eOtherQuest = 500000,
    // No range is named at 700000, so a range's end can't be had by adding 100000 to its
    // beginning.
    eActivity = 600000,
    eDailyQuest = 800000,
};

inline void GetScenarioQuestListForLua(const CTaskManager* tasks, std::vector<CTaskManager::ScenarioQuest>& quests)
{
    quests.assign(tasks->GetScenarioQuests().begin(), tasks->GetScenarioQuests().end());
}

inline void GetSpecailQuestForLua(const CTaskManager* tasks, std::vector<stSpecialQuest>& quests)
{
    quests.assign(tasks->GetSpecialQuests().begin(), tasks->GetSpecialQuests().end());
}

inline void GetAcceptableQuestListForLua(const CTaskManager* tasks, std::vector<int>& ids)
{
    ids.assign(tasks->GetAcceptableQuests().begin(), tasks->GetAcceptableQuests().end());
}

// These two append.
inline void GetReceiveQuestListForLua(const CTaskManager* tasks, std::vector<CTaskManager::ReceivedQuest>& quests)
{
    for (const CTaskManager::ReceivedQuest& quest : tasks->GetReceiveQuests()) {
        quests.push_back(quest);
        base::logVerbose("get active questid=%d", quest.questid);
    }
}

inline void GetTraceQuestListForLua(const CTaskManager* tasks, std::vector<int>& ids,
                                    std::vector<CTaskManager::TrackedQuest>& traced)
{
    // One pass over the map fills both vectors in ascending order of id, so ids[i] belongs to
    // traced[i] as long as both came in equally long.
    for (const auto& [id, since] : tasks->GetTracedQuests()) {
        ids.push_back(id);
        traced.push_back(since);
    }
}
