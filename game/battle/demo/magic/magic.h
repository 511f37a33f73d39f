#pragma once

#include "base/weak.h"
#include "game/battle/battler/illusion.h"

#include <memory>
#include <span>

enum enumEventCallBack : int {
    eEventNull,
    eEventAttackEnd,
    eEventAttackHit,
    eEventOnHitEnd,
    eEventMoveEnd,
    eEventRiseEnd
};

/// One step of a demo of the demonstration. The magics of a demo share its casting and results.
class CBattleMagic : public base::Life {
public:
    using Results = std::vector<std::shared_ptr<stBattleDemoResult>>;

    enum Kind { kBase, kAttack, kNormal };

    CBattleMagic(const CBattleMagic&) = delete;
    virtual ~CBattleMagic();

    virtual int GetAttackOrMagic() const = 0;
    // Both take a copy.
    void SetMagicCasting(const stBattleDemoAttack& casting);
    void AddMagicResult(const stBattleDemoResult& result);
    const stBattleDemoAttack* GetMagicCasting() const { return m_casting.get(); }
    Results GetResultList() const { return m_results; }
    /// The first, or null.
    const stBattleDemoResult* GetMagicResult() const { return m_results.empty() ? nullptr : m_results.front().get(); }
    int GetMagicOperateID() const { return m_casting ? m_casting->OperatorID : 0; }
    int operation() const { return m_casting ? m_casting->eBattleOperate : eNullOperate; }
    int attackerIndex() const { return m_casting ? m_casting->AttackerID : 0; }
    /// Forgets casting and results, and takes away what it still shows.
    virtual void Release();

    virtual void SetRelevantBattler();
    virtual void Execute() = 0;
    virtual void Run(int now, int delta) = 0;
    /// Applies the first result, once.
    virtual void GenerateResult() = 0;
    /// It has nothing more to start or to wait for.
    virtual bool isSpent() const = 0;
    virtual void PrintLog() const {}
    virtual bool IsBowing() const { return false; }
    void SetAlreadyGeneResult(bool applied) { m_resultApplied = applied; }
    bool IsAlreadyGeneResult() const { return m_resultApplied; }
    void SetTargetFinishResult();
    bool IsTargetFinishResult() const { return m_targetFinished; }

    CBattler* GetSender() const;
    CBattler* GetTarget() const;
    void ClearSender() { unlink(m_sender); }
    void ClearTarget() { unlink(m_target); }
    void SetBattleIllusion(CBattleIllusion* illusion) { m_illusion = illusion; }

protected:
    CBattleMagic() = default;

    /// Gives `next` this casting and those of its results.
    void handOn(CBattleMagic& next, std::span<const Results::value_type> results) const;
    /// Hands it to the controller, and starts it.
    static void launch(CBattleMagic& next);
    CBattler* firstTarget() const;
    /// Null without a sender.
    CBattleIllusion* copyOfSender(eBattleIllusionType type) const;
    void unlink(base::Weak<CBattler>& battler);
    /// Tells the player why an item has missed.
    void explainMissedItem(const stBattleDemoResult& result) const;

    std::shared_ptr<stBattleDemoAttack> m_casting;
    Results m_results;
    base::Weak<CBattler> m_sender;
    base::Weak<CBattler> m_target;
    base::Weak<CBattleIllusion> m_illusion;
    bool m_resultApplied = false;
    bool m_targetFinished = false;
};
