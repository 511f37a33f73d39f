#pragma once

#include "base/life.h"
#include "game/battle/field/records.h"

#include <deque>
#include <memory>

class CSkillStage;

using StagePtr = std::shared_ptr<CSkillStage>;
/// Shared, since a script may end the round while one of its demos is being applied.
using DemoPtr = std::shared_ptr<stBattleDemoScript>;

/// One timed step of what a demo shows; by itself a wait. The first `Run` only starts its clock.
class CSkillStage : public base::Life {
public:
    explicit CSkillStage(int life) : m_iLifeTicks(life) {}
    virtual ~CSkillStage() = default;

    void Run(int now, int delta);
    void Begin(int now);
    virtual void OnStageBegin() {}
    virtual void OnStageEnd() {}
    virtual void OnStageTick(int /*now*/, int /*delta*/) {}
    /// Of the kinds that scripts can make: what they hand over stays theirs.
    virtual StagePtr copy() const { return std::make_shared<CSkillStage>(*this); }

    int m_iBeginTick = 0;  ///< 0 before the first `Run`
    int m_iDelayTicks = 0; ///< counts within the life; -1 once begun
    int m_iExecuteTicks = 0;
    int m_iLifeTicks;
    bool m_bIsStageComplete = false;
    bool m_bIsTriggerStage = false; ///< ends before its time when it is triggered
    bool m_bIsTriggered = true;

protected:
    void awaitTrigger()
    {
        m_bIsTriggerStage = true;
        m_bIsTriggered = false;
    }
};

/// Stages side by side. It ends with the last of them, or cuts them off when its own time is up.
class CParallelSkillStage : public CSkillStage {
public:
    /// Null stages are left out.
    explicit CParallelSkillStage(int life, std::vector<StagePtr> stages = {});

    void AddStage(const CSkillStage& stage) { m_stages.push_back(stage.copy()); }
    void OnStageTick(int now, int delta) override;
    StagePtr copy() const override { return std::make_shared<CParallelSkillStage>(*this); }

private:
    std::vector<StagePtr> m_stages;
};

/// The stages of one demo, played one after the other.
class CSkill : public base::Life {
public:
    explicit CSkill(DemoPtr demo) : m_demo(std::move(demo)) {}
    explicit CSkill(const stBattleDemoScript& demo) : CSkill(std::make_shared<stBattleDemoScript>(demo)) {}

    /// Null is left out.
    void push(StagePtr stage);
    void PushStageBack(const CSkillStage& stage) { push(stage.copy()); }
    /// Taking off a stage that has ended costs a frame, which is part of the play times that the server gets.
    void Run(int now, int delta);
    bool IsComplete() const { return m_stages.empty(); }
    stBattleDemoScript GetScript() const { return *m_demo; }

    // Scripts call these; they have no effect.
    void Begin() {}
    void SetLimitTime() {}

private:
    DemoPtr m_demo;
    std::deque<StagePtr> m_stages;
};
