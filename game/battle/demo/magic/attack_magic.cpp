// What a stage of an attack waits for, and the results that its blows bring.

#include "game/battle/demo/magic/attack_magic.h"

#include "base/log.h"
#include "game/battle/battler/battler.h"
#include "game/battle/battler/straight_way.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/results.h"

#include <utility>

namespace {

// A result with one of these bits has its battler get up again, so the stage must wait for his
// `eEventRiseEnd`.
constexpr int kRiseBits = eBattleResultRiseHalf | eBattleResultRiseFull;
constexpr int kPushTime = 250, kPushBlur = 150;

} // namespace

CBattler* CBattleAttackMagic::GetProtecter() const
{
    return m_protecter.get();
}

CBattler* CBattleAttackMagic::GetAssister() const
{
    return m_assister.get();
}

void CBattleAttackMagic::PopFrontResultList()
{
    // The last result is kept, so this call cannot empty the list.
    if (m_results.size() >= 2)
        m_results.erase(m_results.begin());
}

void CBattleAttackMagic::Release()
{
    // One that is cut short must not leave its attacker hidden.
    if (m_sender && m_started && !m_done && staged::isElephantCharge(GetMagicOperateID()))
        m_sender->appear();
    CBattleMagic::Release();
}

// Links

void CBattleAttackMagic::SetRelevantBattler()
{
    CBattleMagic::SetRelevantBattler();
    const stBattleDemoResult* result = GetMagicResult();
    if (!result)
        return;
    m_protecter = CBattleMagicControl::FindBattlerByID(result->ProtecterID);
    m_assister = CBattleMagicControl::FindBattlerByID(result->AssisterID);
    // A dead assister is dropped, and the attack goes on as one without an assister.
    if (m_assister && m_assister->IsGeneralDie())
        m_assister = {};
    if (m_assister && m_stage == eStageMove)
        m_assister->ClearHitBack();
}

void CBattleAttackMagic::SetBattlerMoveMagic()
{
    // In this special the assister does not run but waits for the target to be knocked over to
    // him, so he counts as arrived from the start.
    m_bAssisterReach = m_special == eAssistRoundAttack;
    for (CBattler* battler : {m_sender.get(), m_protecter.get(), m_assister.get()})
        if (battler)
            battler->setMoveMagic(this);
}

void CBattleAttackMagic::SetBattlerAttackMagic()
{
    const stBattleDemoResult* result = GetMagicResult();
    if (!result)
        return;
    // The flying dragon has a stage for each target running at once with the same sender, so it is
    // linked through a call of its own instead of as the one current attack.
    for (CBattler* battler : {m_sender.get(), m_target.get(), m_protecter.get(), m_assister.get()})
        if (battler)
            GetMagicOperateID() == staged::kFlyingDragon ? battler->SetCurrentFeiLong(this)
                                                         : battler->SetCurrentAttack(this);

    // Each flag starts as true when there is nothing to wait for. Without a rise bit nobody
    // reports a rise, and a flag left false would hold the stage up.
    m_bRiseImmediately = !(result->eTargetResult & kRiseBits);
    m_bProtecterRise = !(result->eProtecterResult & kRiseBits);
    m_pAttackerRise = !(result->eAttackerResult & kRiseBits);
    // Without a blow in return, neither the target's revenge nor the attacker's recovery from it
    // is awaited.
    m_bAttackBackEnd = m_bAttackerHitEnd = result->AttackBackEffect == 0;
    // Any value above zero means that the recovery is still due; `onRecovery` takes it to zero in
    // one go, whether it was 1 or 2.
    m_iTargetHitTime = m_assister ? 2 : 1;
    m_iProtecterHitTime = m_protecter ? m_iTargetHitTime : 0;
}

void CBattleAttackMagic::ClearBattlerAttackMagic()
{
    // The sender forgets this magic but `m_sender` stays, as `GenerateNextAction` still needs him
    // for the next target or the way home.
    if (m_sender)
        m_sender->forgetMagic(*this);
    for (auto* battler : {&m_target, &m_protecter, &m_assister})
        unlink(*battler);
}

void CBattleAttackMagic::ClearBattler(CBattler* battler)
{
    for (auto* linked : {&m_sender, &m_target, &m_protecter, &m_assister})
        if (linked->get() == battler)
            unlink(*linked);
}

// Reports

void CBattleAttackMagic::UpdateBattlerAction(CBattler* battler, enumEventCallBack event)
{
    // Late reports, after the next stage has begun, are ignored.
    if (!battler || m_done)
        return;
    const bool isAttacker = battler == GetSender(), isTarget = battler == GetTarget();
    switch (event) {
    case eEventMoveEnd: onArrival(*battler); break;
    case eEventAttackHit: onBlow(*battler); break;
    case eEventOnHitEnd: onRecovery(*battler); break;
    case eEventAttackEnd:
        // The flags are only ever added to here, so a later report from somebody else cannot take
        // back what has been reached.
        m_bAttackerAttackEnd |= isAttacker;
        m_bAttackBackEnd |= isTarget;
        if (battler == GetAssister()) {
            m_bAssisterAttackEnd = true;
            battler->RunBack();
        }
        battler->ProcessSpecialAction();
        break;
    case eEventRiseEnd:
        m_bRiseImmediately |= isTarget;
        m_pAttackerRise |= isAttacker;
        m_bProtecterRise |= battler == GetProtecter();
        break;
    default: break;
    }
    goOnIfDone();
}

void CBattleAttackMagic::onArrival(CBattler& battler)
{
    m_bAttackerReach |= &battler == GetSender();
    m_bProtecterReach |= &battler == GetProtecter();
    m_bAssisterReach |= &battler == GetAssister();
    battler.TurnTo(GetTarget());
    if (&battler == GetSender() && m_target && GetMagicOperateID() != staged::kFlyingDragon)
        m_target->TurnTo(&battler);
}

CBattleAttackMagic::Blow CBattleAttackMagic::takeBlow(const CBattler& striker, bool fromIllusion)
{
    // The cases below depend on their order: arrows and palms first, then the striking illusions,
    // then the plain hits that are left.
    if (&striker != GetSender() || m_results.empty())
        return Blow::last;
    if (m_bowing && !fromIllusion) {
        // The attacker's own movement only looses an arrow; damage comes when this is called again
        // with `fromIllusion`. With three arrows the first two shots answer `moreFollow` and the
        // third `leftToIllusion`.
        SetBowingFly();
        return m_arrows.empty() ? Blow::leftToIllusion : Blow::moreFollow;
    }
    if (staged::isGreatPalm(GetMagicOperateID()) && !fromIllusion)
        return Blow::leftToIllusion;
    if (!m_strikers.empty()) {
        if (m_target)
            m_target->flinch();
        // Each blow sends the next illusion forward and makes the target flinch without damage.
        // Once the list is empty, the following blow falls through to the hit count below.
        ContinueShenGuiList();
        return Blow::leftToIllusion;
    }
    if (GetMagicResult()->hitnum <= 1)
        return Blow::last;
    // A result of three hits passes here twice, going from 3 to 2 to 1; the third blow is then
    // answered with `last` above.
    GenerateEveryHitResult();
    return Blow::moreFollow;
}

void CBattleAttackMagic::onBlow(CBattler& battler)
{
    if (&battler == GetSender()) {
        if (m_illusion && staged::isProudDragon(GetMagicOperateID()))
            m_illusion->SetVisible(true);
        if (!m_assister)
            return GenerateResult();
        // The result comes with the assister's blow.
        for (CBattler* hit : {m_target.get(), m_protecter.get()})
            if (hit)
                hit->flinch();
        if (m_special == eAssistRoundAttack && m_target) {
            // The target slides to the spot where an attacker would stand, and the assister
            // strikes him there at once. He slides back with the assister's blow.
            glide(*m_target.get(), m_assister->GetAttackerPosition(96), kPushTime, kPushBlur);
            sendAssister();
        }
    } else if (&battler == GetAssister()) {
        if (m_special == eAssistRoundAttack && m_target)
            glide(*m_target.get(), m_target->GetBattleLocation(), kPushTime, kPushBlur);
        GenerateResult();
    } else if (&battler == GetTarget() && m_sender && !m_results.empty() && !std::exchange(m_struckBack, true)) {
        // The target's blow in return hits the attacker. `m_struckBack` is tested last in the
        // condition above, so it is set only when the blow really counts, and a second report
        // changes nothing.
        const stBattleDemoResult result = *GetMagicResult();
        // From here on the stage no longer waits for the attacker's own `eEventAttackEnd`.
        m_bAttackerAttackEnd = true;
        m_sender->ProcessResultAction(result, result.eAttackerResult, result.AttackBackEffect, 0,
                                      result.ReturnHurtMaxHP, 0, false);
    }
}

void CBattleAttackMagic::sendAssister()
{
    // Reached both from the attacker's blow and from the target's recovery; the flag keeps the
    // assister from striking twice.
    if (m_assister && !std::exchange(m_assisterSent, true))
        m_assister->PlayAction(eActionAttack, 1, true);
}

void CBattleAttackMagic::onRecovery(CBattler& battler)
{
    const bool isTarget = &battler == GetTarget();
    // Until the result is applied, a recovery comes from a flinch or an earlier hit and must not
    // count as the final one. In a joint attack it is the cue for the assister, provided that no
    // further hits or illusions are to come.
    if (!m_resultApplied) {
        if (isTarget && GetMagicResult() && GetMagicResult()->hitnum <= 1 && m_strikers.empty())
            sendAssister();
        return;
    }
    // The attacker's recovery matters only after the target has struck back, unless he is his own
    // target.
    if (&battler == GetSender() && !isTarget && !m_struckBack)
        return;
    if (&battler == GetSender())
        m_bAttackerHitEnd = true;
    if (&battler == GetProtecter()) {
        m_iProtecterHitTime = 0;
        if (!battler.IsGeneralDie())
            battler.RunBack();
    }
    // The exchange stands first so that the recovery is booked even when no revenge is due. When
    // one is due, the target strikes now, and `m_bAttackBackEnd` holds the stage until he has
    // finished.
    if (isTarget && std::exchange(m_iTargetHitTime, 0) > 0 && !m_bAttackBackEnd) {
        battler.PlayAction(eActionAttack, 1, true);
        m_strikesBack = true;
        // The dead go down when they have struck back.
        return;
    }
    battler.ProcessSpecialAction();
}

void CBattleAttackMagic::Run(int, int)
{
    if (!m_started || m_done)
        return;
    // Has to come before `finishCutOffRevenge`, which uses `m_target` without a test: for a target
    // that has gone, this sets `m_bAttackBackEnd`, and that makes the other return early.
    excuseAbsentees();
    finishCutOffRevenge();
    goOnIfDone();
}

void CBattleAttackMagic::excuseAbsentees()
{
    if (!m_sender)
        m_bAttackerReach = m_bAttackerAttackEnd = m_bAttackerHitEnd = m_pAttackerRise = true;
    if (!m_assister)
        m_bAssisterReach = m_bAssisterAttackEnd = true;
    if (!m_protecter) {
        m_bProtecterReach = m_bProtecterRise = true;
        m_iProtecterHitTime = 0;
    }
    if (!m_target) {
        m_bAttackBackEnd = m_bAttackerHitEnd = m_bRiseImmediately = true;
        m_iTargetHitTime = 0;
    }
    // With either of them gone the blow may never be reported, so the result is applied here.
    // `GenerateResult` works once, so later frames add nothing.
    if (m_stage == eStageAttack && (!m_sender || !m_target))
        GenerateResult();
}

/// One of several blows at once may have the target do something else before he has struck back.
void CBattleAttackMagic::finishCutOffRevenge()
{
    if (!m_strikesBack || m_bAttackBackEnd || m_target->GetCurAction() == eActionAttack)
        return;
    m_bAttackBackEnd = true;
    // Treated as if the blow had landed, so that the attacker still gets his share of the result.
    // If it had landed already, `m_struckBack` stops it there.
    onBlow(*m_target.get());
}

void CBattleAttackMagic::goOnIfDone()
{
    const bool haveArrived = m_bAttackerReach && m_bProtecterReach && m_bAssisterReach;
    const bool haveStruck = m_bAttackerAttackEnd && m_bAssisterAttackEnd && m_bAttackBackEnd && m_bAttackerHitEnd;
    const bool haveRecovered =
        m_iTargetHitTime == 0 && m_iProtecterHitTime == 0 && m_bRiseImmediately && m_bProtecterRise && m_pAttackerRise;
    // The run needs only the arrivals; the blows need both the strikes and the recoveries.
    if (m_stage == eStageMove ? haveArrived : haveStruck && haveRecovered)
        GenerateNextAction();
}

void CBattleAttackMagic::PrintLog() const
{
    if (m_done)
        return;
    if (m_stage == eStageMove)
        return base::logVerbose("attack: arrived %d, protecter %d, assister %d", m_bAttackerReach, m_bProtecterReach,
                                m_bAssisterReach);
    base::logVerbose("attack: struck %d, assisted %d, struck back %d and taken %d; hits left %d and %d; risen %d %d %d",
                     m_bAttackerAttackEnd, m_bAssisterAttackEnd, m_bAttackBackEnd, m_bAttackerHitEnd, m_iTargetHitTime,
                     m_iProtecterHitTime, m_bRiseImmediately, m_bProtecterRise, m_pAttackerRise);
}

// Results

void CBattleAttackMagic::GenerateEveryHitResult()
{
    if (m_results.empty() || m_results.front()->hitnum <= 1)
        return;
    const auto result = m_results.front();
    // This lowers the count in the queued result itself, so `takeBlow` and `joinHits` see how many
    // hits are left.
    --result->hitnum;
    // Deaths and the like belong to the last hit.
    constexpr int kOfEveryHit = eBattleResultHPChange | eBattleResultDefence;
    if (m_target)
        m_target->ProcessResultAction(*result, result->eTargetResult & kOfEveryHit, result->EveryHitHP, 0, 0, 0, false);
    if (m_protecter)
        m_protecter->ProcessResultAction(*result, result->eProtecterResult & kOfEveryHit, result->EveryProtectHitHP, 0,
                                         0, 0, false);
}

void CBattleAttackMagic::GenerateResult()
{
    // The flag is set even when there is no result, which lets `onRecovery` go past its early
    // return.
    if (std::exchange(m_resultApplied, true) || m_results.empty())
        return;
    const auto result = m_results.front();
    // Hits that were not shown are added to the last one, so the total damage stays the same when
    // an attack is cut short.
    joinHits(*result);
    if (operation() == eCatchOperate && m_target) {
        // One that is not caught shrinks too, and grows back.
        m_target->setEscapesCapture(!(result->eTargetResult & eBattleResultSeized));
        result->eTargetResult |= eBattleResultSeized;
    }
    applyResult(*result, attackerIndex(), m_sender && m_target ? Aftermath::byCaller : Aftermath::atOnce);
    explainMissedItem(*result);
}
