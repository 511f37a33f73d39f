#pragma once

#include "config/specialquest.h"
#include "config/task.h"

// Each answers for an unknown id as the default row does.
namespace quests {

inline const kestal::gsp::task::CMainMissionInfo& missionOf(int quest)
{
    return kestal::gsp::task::GetCMainMissionInfoTableInstance().getRecorder(quest);
}

inline const kestal::gsp::task::CAcceptableTask& offerOf(int quest)
{
    return kestal::gsp::task::GetCAcceptableTaskTableInstance().getRecorder(quest);
}

inline const kestal::gsp::specialquest::CSpecialQuestConfig& stepOf(int step)
{
    return kestal::gsp::specialquest::GetCSpecialQuestConfigTableInstance().getRecorder(step);
}

} // namespace quests
