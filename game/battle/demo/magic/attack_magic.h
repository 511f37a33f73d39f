#pragma once

#include "game/battle/demo/magic/magic.h"

#include <deque>

enum eAttackStage : int { eStageNull, eStageMove, eStageAttack, eStageBack };

enum eSpecialAttack : int {
    eSpecialNull,
    eContinueTwoAttack,
    eContinueThreeAttack,
    eContinueFourAttack,
    eJuJianJumpAttack,  ///< leaps from target to target
    eAssistRoundAttack, ///< knocks the target over to the assister
    eShenGuiLuanWu,     ///< illusions strike in turn
    eSpecialAttackMax
};

bool wieldsBow(const CBattler& battler);
/// Spreads the damage of a plain attack over as many hits as the attacker's model deals.
void splitIntoHits(std::vector<stBattleDemoResult>& results, const CBattler& attacker, int round);
/// Makes one hit of those that are left.
void joinHits(stBattleDemoResult& result);

/// One stage of an attack or a catch on one target: the run, or the blows. When all who take part have reported, or
/// have gone, it starts the next.
class CBattleAttackMagic : public CBattleMagic {
public:
    enum class Blow { last, moreFollow, leftToIllusion };

    CBattleAttackMagic() { m_targetFinished = true; }

    int GetAttackOrMagic() const override { return kAttack; }
    void SetAttackStage(eAttackStage stage) { m_stage = stage; }
    void SetSpecialAttack(eSpecialAttack special) { m_special = special; }
    eSpecialAttack GetSpecialAttack() const { return m_special; }
    void SetBowing(bool bowing) { m_bowing = bowing; }
    bool IsBowing() const override { return m_bowing; }
    void SetAttackerReach(bool reached) { m_bAttackerReach = reached; }
    CBattler* GetProtecter() const;
    CBattler* GetAssister() const;
    void PopFrontResultList();

    // Starting a stage: attack_stages.cpp.
    void Execute() override;
    void GenerateNextAction();
    void DealingProtecterMove();
    void SetBowingFly();
    bool IsShenGuiListEmpty() const { return m_strikers.empty(); }
    void ContinueShenGuiList();

    // Waiting for its end: attack_magic.cpp.
    void Release() override;
    void SetRelevantBattler() override;
    void SetBattlerMoveMagic();
    void SetBattlerAttackMagic();
    void ClearBattlerMoveMagic() { ClearBattlerAttackMagic(); }
    void ClearBattlerAttackMagic();
    void ClearBattler(CBattler* battler);
    void UpdateBattlerAction(CBattler* battler, enumEventCallBack event);
    void Run(int now, int delta) override;
    bool isSpent() const override { return m_done; }
    /// Shows a blow that is not the last; the last one is reported as `eEventAttackHit`.
    Blow takeBlow(const CBattler& striker, bool fromIllusion);
    void GenerateEveryHitResult();
    void GenerateResult() override;
    void PrintLog() const override;

private:
    void approach();
    void strike();
    void showSkill();
    void nockArrows();
    CBattleAttackMagic& follower(std::span<const Results::value_type> results, eAttackStage stage) const;
    void turnToNextTarget();
    void sendAttackerHome();

    void onArrival(CBattler& battler);
    void onBlow(CBattler& battler);
    void onRecovery(CBattler& battler);
    void sendAssister();
    void excuseAbsentees();
    void finishCutOffRevenge();
    void goOnIfDone();

    eAttackStage m_stage = eStageMove;
    eSpecialAttack m_special = eSpecialNull;
    bool m_bowing = false;
    /// How many targets came before this one.
    int m_turn = 0;
    bool m_started = false;
    bool m_done = false;
    base::Weak<CBattler> m_protecter;
    base::Weak<CBattler> m_assister;
    std::deque<base::Weak<CBattleIllusion>> m_arrows;
    std::deque<base::Weak<CBattleIllusion>> m_strikers;

    // What the run waits for.
    bool m_bAttackerReach = false;
    bool m_bAssisterReach = false;
    bool m_bProtecterReach = false;

    // What the blows wait for.
    bool m_bAttackerAttackEnd = false;
    bool m_bAssisterAttackEnd = false;
    bool m_bAttackBackEnd = false;
    bool m_bAttackerHitEnd = false;
    int m_iTargetHitTime = 1;
    int m_iProtecterHitTime = 0;
    bool m_bRiseImmediately = true;
    bool m_bProtecterRise = true;
    bool m_pAttackerRise = true;
    bool m_assisterSent = false;
    bool m_strikesBack = false; ///< since the target began to
    bool m_struckBack = false;
};
