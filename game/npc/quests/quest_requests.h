#pragma once

#include "app/session/send.h"
#include "protocol/task.h"

namespace quests {

/// Accepts a scenario quest that isn't held, or hands one in. `option` is the branch that was chosen.
inline void commitQuest(int quest, int64_t npcKey, int option = 0)
{
    kestal::gsp::task::CCommitScenarioQuest request;
    request.questid = quest;
    request.npckey = npcKey;
    request.serviceid = option;
    Send(request);
}

inline void startQuestBattle(int quest, int64_t npcKey)
{
    kestal::gsp::task::CActiveScenarioQuestAIBattle request;
    request.questid = quest;
    request.npckey = npcKey;
    Send(request);
}

} // namespace quests
