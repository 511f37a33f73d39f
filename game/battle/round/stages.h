#pragma once

#include "game/battle/battler/battler.h"
#include "game/battle/round/skill.h"

// The stages that act on the live battle. They name battlers by index; one that isn't there is passed over.

/// Ends early when its battler's sprite reports what it waits for.
class ListeningStage : public CSkillStage, public IActionListener {
public:
    ~ListeningStage() override { stopListening(); }
    void OnStageEnd() override { stopListening(); }

protected:
    ListeningStage(int life, int actor, int target);
    void listenTo(CBattler& battler);

    int m_actor;
    int m_target;

private:
    void stopListening();

    base::Weak<CBattler> m_heard;
};

/// Only an attack ends before its time. With a demo, an attack or a spell takes the caster's costs.
class CActionStage : public ListeningStage {
public:
    CActionStage(int life, int actor, int target, enumActionType action, DemoPtr paidDemo = nullptr)
        : ListeningStage(life, actor, target), m_action(action), m_paidDemo(std::move(paidDemo))
    {
    }

    void OnStageBegin() override;
    void OnUpdateAction(Lorivane::QZUSA_TYPE notice, enumActionType currentAction) override;

private:
    enumActionType m_action;
    DemoPtr m_paidDemo;
};

class CMoveStage : public ListeningStage {
public:
    CMoveStage(int life, int mover, int target, bool runsBack)
        : ListeningStage(life, mover, target), m_runsBack(runsBack)
    {
    }

    void OnStageBegin() override;
    void OnUpdateAction(Lorivane::QZUSA_TYPE notice, enumActionType currentAction) override;
    void OnStageEnd() override;

private:
    bool m_runsBack;
};

/// Applies the demo's results of one stage group.
class CResultStage : public CSkillStage {
public:
    CResultStage(int life, int group, DemoPtr demo) : CSkillStage(life), m_group(group), m_demo(std::move(demo)) {}

    void OnStageBegin() override;

private:
    int m_group;
    DemoPtr m_demo;
};

class CEffectStage : public CSkillStage {
public:
    enum class Place {
        onBattler,
        beforeBattler,
        atPoint,
        onGround, ///< at the point, until the round is cleared
        topRight
    };

    CEffectStage(int life, int battler, std::wstring effect, Place place, Lorivane::CPOINT point = {})
        : CSkillStage(life), m_battler(battler), m_effect(std::move(effect)), m_place(place), m_point(point)
    {
    }

    void OnStageBegin() override;

private:
    int m_battler;
    std::wstring m_effect;
    Place m_place;
    Lorivane::CPOINT m_point;
};

class CSoundEffectStage : public CSkillStage {
public:
    CSoundEffectStage(std::wstring path, int life) : CSkillStage(life), m_path(std::move(path)) {}

    void OnStageBegin() override;

private:
    std::wstring m_path;
};

class CMessageTipStage : public CSkillStage {
public:
    CMessageTipStage(int life, int tip) : CSkillStage(life), m_tip(tip) {}

    void OnStageBegin() override;

private:
    int m_tip;
};

class CTeleportStage : public CSkillStage {
public:
    CTeleportStage(int life, int battler, Lorivane::CPOINT point)
        : CSkillStage(life), m_battler(battler), m_point(point)
    {
    }

    void OnStageBegin() override;

private:
    int m_battler;
    Lorivane::CPOINT m_point;
};

/// Fades a battler in.
class CPetSummonStage : public CSkillStage {
public:
    CPetSummonStage(int life, int battler) : CSkillStage(life), m_battler(battler) {}

    void OnStageBegin() override;
    void OnStageTick(int now, int delta) override;
    void OnStageEnd() override;

private:
    /// Without one the stage is cut short.
    CBattler* pet();

    int m_battler;
    uint8_t m_fullAlpha = 0;
};

/// Null when it isn't in the live battle.
CBattler* liveBattler(int index);
