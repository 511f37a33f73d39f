/*
 * Runs the timing of stages and the queue of a skill. `CSkill` gives each call to its first stage;
 * a stage starts its clock, sits out its delay, begins, ticks, and ends by trigger or age. A
 * parallel stage passes its ticks on to its children and is triggered once all are complete.
 */
#include "game/battle/round/skill.h"

#include "engine/base/milliseconds.h"

#include <algorithm>

void CSkillStage::Run(int now, int delta)
{
    if (m_iBeginTick == 0) {
        m_iBeginTick = now;
        return;
    }
    m_iExecuteTicks += delta;
    if (m_iDelayTicks >= 0) {
        // With a delay of 300 and calls of 16, the stage begins at the 19th counted call, at 304.
        // The -1 below keeps it from beginning twice.
        if (m_iDelayTicks > 0 && m_iDelayTicks >= m_iExecuteTicks)
            return;
        m_iDelayTicks = -1;
        OnStageBegin();
    }
    // Age runs from the first call, so a delay uses up part of the life.
    const int age = Lorivane::elapsedBetween(m_iBeginTick, now);
    if (m_bIsStageComplete || age <= 0)
        return;
    // Decided before the tick: a trigger set in `OnStageBegin` can end the stage in the same call,
    // one set in the tick only in the next.
    const bool ends = (m_bIsTriggerStage && m_bIsTriggered) || age >= m_iLifeTicks;
    m_bIsStageComplete = ends;
    OnStageTick(now, delta);
    if (ends)
        OnStageEnd();
}

void CSkillStage::Begin(int now)
{
    m_iBeginTick = now;
    OnStageBegin();
}

CParallelSkillStage::CParallelSkillStage(int life, std::vector<StagePtr> stages)
    : CSkillStage(life), m_stages(std::move(stages))
{
    // Callers may pass null for a part they don't need; the tick dereferences each entry.
    std::erase(m_stages, nullptr);
    awaitTrigger();
}

void CParallelSkillStage::OnStageTick(int now, int delta)
{
    for (const StagePtr& stage : m_stages)
        stage->Run(now, delta);
    m_bIsTriggered = std::ranges::all_of(m_stages, &CSkillStage::m_bIsStageComplete);
}

void CSkill::push(StagePtr stage)
{
    if (stage)
        m_stages.push_back(std::move(stage));
}

void CSkill::Run(int now, int delta)
{
    if (m_stages.empty())
        return;
    if (const StagePtr stage = m_stages.front(); stage->m_bIsStageComplete)
        m_stages.pop_front();
    else
        stage->Run(now, delta);
}
