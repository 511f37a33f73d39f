#pragma once

#include "base/maybe.h"
#include "game/battle/round/skill.h"
#include "game/battle/scenery/scenery.h"

class CBattleManager;

/// Plays a round's demos one after the other, and then tells the server how long each took. Whatever it calls may end
/// the round or the battle.
class CBattleScriptPlayer : public base::Life {
public:
    explicit CBattleScriptPlayer(CBattleManager& battle) : m_battle(battle) {}

    // Filling it.
    void PushDemoScript(const stBattleDemoScript& demo)
    {
        m_demos.push_back(std::make_shared<stBattleDemoScript>(demo));
    }
    void AddAI(const stBattleAIAction& action) { m_aiActions.add(action); }
    void ClearRoundAIAction() { m_aiActions.clear(); }
    /// What the role and its pet have when the round is over.
    void setFinalAttributes(std::map<int, int> role, std::map<int, int> pet);
    /// The round isn't reported before such stages have run, one after the other.
    void AddPersistStage(const CSkillStage& stage) { m_persistStages.push_back(stage.copy()); }

    // Playing.
    void Play();
    void Run(int now, int delta);
    CSkill* GetCurrentSkill() const { return m_skill.get(); }
    /// 0 between demos.
    int playingAttacker() const;
    void OnDemoBegin() {}
    /// Applies what the stages of the first demo have left.
    void OnDemoEnd();
    /// Poison, healing and the like, all at once.
    void ProcessRoundEndScript(stBattleDemoScript& demo);

    // Ending.
    /// Applies at once all that has not been played.
    void DoRoundClear();
    void OnScriptFinished() { DoRoundClear(); }
    void DoBattleClear();
    /// Forgets all that has not been played.
    void ClearBattleDemoScript();

    // Effects that skills leave on the ground.
    void AddGroundEffect(Lorivane::IEffect* effect);
    void RemoveGroundEffect(Lorivane::IEffect* effect);
    void ClearGroundEffect();

    // AI actions. The two around a demo answer how many milliseconds are to be waited for them.
    void DealAIAction(const stBattleAIAction& action);
    int DealAIBeforeDemoExecute();
    /// Also counts the demo.
    int DealAIAfterDemoExecute();
    void DealAIActionWhileBattlerDie(int index);

private:
    void runPersistStage(int now, int delta);
    void runDemo(int now, int delta);
    void beginDemo();
    void finishDemo();
    /// False when it is no longer the first: the round has ended under it.
    bool takeOff(const DemoPtr& demo);
    void reportRound();
    int performAiAround(int executeTime);
    void ProcessResultOnly(stBattleDemoScript& demo);
    void ProcessDataChangeOnly(stBattleDemoScript& demo);

    CBattleManager& m_battle;
    std::deque<DemoPtr> m_demos;
    std::shared_ptr<CSkill> m_skill; ///< of the first demo
    std::deque<StagePtr> m_persistStages;
    RoundAiActions m_aiActions;
    std::vector<Lorivane::EffectHandle> m_groundEffects;
    std::map<int, int> m_finalRoleAttributes;
    std::map<int, int> m_finalPetAttributes;

    int m_demoIndex = 0;
    int m_aiWait = 0;
    int m_demoTime = 0;
    std::vector<int> m_playTimes;
    bool m_reported = false;
};

base::Maybe<CBattleScriptPlayer> GetBattleScriptPlayer();
