// How the stages of an attack begin, and which follows which.

#include "config/texts.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/field.h"
#include "game/battle/field/world_effects.h"

#include <algorithm>
#include <utility>

using Lorivane::CPOINT;

namespace {

constexpr int kReach = 96;
constexpr int kMostHits = 4;
constexpr int kLongBow = 1800, kSling = 2056;

bool wieldsAny(const CBattler& battler, std::initializer_list<int> weaponTypes)
{
    return std::ranges::any_of(weaponTypes, [&](int type) { return battler.IsWeaponType(type); });
}

// Leaves the remainder with the last hit. -100 over three hits gives -33 for each early hit, and
// `HPChange` keeps -100 + 66 = -34. Dodged and parried blows stay whole.
void splitDamage(stBattleDemoResult& result, int hits)
{
    if (hits <= 1 || (result.eTargetResult & (eBattleResultDodge | eBattleResultParry)))
        return;
    result.hitnum = hits;
    result.EveryHitHP = result.HPChange / hits;
    result.HPChange -= (hits - 1) * result.EveryHitHP;
    result.EveryProtectHitHP = result.ProtectHPChange / hits;
    result.ProtectHPChange -= (hits - 1) * result.EveryProtectHitHP;
}

/// Now and then, by chance as it seems, a swordsman jumps.
bool jumpsAt(const CBattler& attacker, const stBattleDemoResult& result)
{
    // Decided from the data alone, so the same result gives the same answer each time. The
    // remainder takes the sign of the damage: -125 % 10 is -5 and jumps. So do IDs 14 and 25, as 4
    // + 5 is 9.
    return wieldsAny(attacker, {264, 776}) &&
           (result.HPChange % 10 == -5 || result.TargetID % 10 + attacker.GetBattleID() % 10 == 9);
}

void recordDragonEffect(int magic, const CBattler& attacker, CPOINT point)
{
    const std::wstring name = effectForSide(magicRow(magic).effectname, attacker.isFriendly());
    GetBattleMagicControl()->AddBattleEffect(battle_ground::lay(name, Lorivane::QZEL_BATTLE_HEIGHT, point).get(), magic,
                                             attacker.isFriendly());
}

} // namespace

bool wieldsBow(const CBattler& battler)
{
    return wieldsAny(battler, {kLongBow, kSling});
}

void splitIntoHits(std::vector<stBattleDemoResult>& results, const CBattler& attacker, int round)
{
    std::vector<enumActionType> actions;
    for (int hits = kMostHits; hits >= 1; --hits)
        attacker.GetAttackActionTypeByHitNum(hits, actions);
    // A joint attack stays one blow, as the assister's strike brings its result.
    if (results.empty() || actions.empty() || results.front().AssisterID != 0)
        return;

    if (attacker.isCreature()) {
        // Creatures split every result by their first action, and `eUseAction` is left alone.
        // Others are split only for a single unprotected target.
        for (stBattleDemoResult& result : results)
            splitDamage(result, attacker.GetHitNumByAction(actions.front()));
    } else if (stBattleDemoResult& result = results.front(); results.size() == 1 && result.ProtecterID == 0 &&
                                                             result.HPChange < -3 &&
                                                             !(result.eTargetResult & eBattleResultDodge)) {
        // Turns through the actions by round instead of drawing one: ID 7 in round 2 with four
        // actions takes number 1, and round 3 takes number 2. Damage must be beyond -3 to get
        // here, because -3 over four hits would round to 0 for each early hit, while -4 still
        // gives -1.
        const enumActionType action = actions[(static_cast<size_t>(attacker.GetBattleID()) + round) % actions.size()];
        result.eUseAction = action;
        splitDamage(result, attacker.GetHitNumByAction(action));
    }
}

void joinHits(stBattleDemoResult& result)
{
    // Sets the count to 1 while reading it, so joining twice adds nothing. With -34 left, -33 for
    // each hit and a count of 3, the sum is -34 - 66 = -100, the undivided damage. A count of 0 is
    // taken as 1.
    const int64_t further = std::clamp(std::exchange(result.hitnum, 1), 1, kMostHits) - 1;
    result.HPChange = static_cast<int>(result.HPChange + further * result.EveryHitHP);
    result.ProtectHPChange = static_cast<int>(result.ProtectHPChange + further * result.EveryProtectHitHP);
}

void CBattleAttackMagic::Execute()
{
    constexpr int kLeapingModel = 6010;

    // A stage begins once; a second call must not reset its links and flags.
    if (std::exchange(m_started, true))
        return;
    if (!m_sender || !m_target)
        SetRelevantBattler();
    // The next frame goes on without them.
    if (!m_sender || !m_target || m_results.empty()) {
        // What can still block the stage is marked as done and the links are dropped, so that
        // `excuseAbsentees` settles the rest in `Run` and the usual way to the next stage is kept.
        m_bAttackerReach = m_bAttackerAttackEnd = m_bAttackBackEnd = m_bAttackerHitEnd = true;
        m_protecter = m_assister = m_target = {};
        return;
    }

    stBattleDemoResult& result = *m_results.front();
    // The cap also protects the cast below: 2, 3 and 4 hits become the specials 1, 2 and 3, but 5
    // would turn into `eJuJianJumpAttack`.
    result.hitnum = std::min(result.hitnum, kMostHits);
    if (operation() != eCatchOperate && m_special == eSpecialNull) {
        if (result.hitnum > 1) {
            m_special = static_cast<eSpecialAttack>(result.hitnum - 1);
        } else if (m_sender->GetModelID() == kLeapingModel && m_results.size() == 1) {
            m_special = eJuJianJumpAttack;
            // The leap covers the distance during the blow itself, so the run is skipped. The
            // stage has to change before the choice below is made.
            m_stage = eStageAttack;
            result.eUseAction = eActionNull;
        }
    }
    if (m_stage == eStageMove)
        approach();
    else if (m_stage == eStageAttack)
        strike();
}

void CBattleAttackMagic::approach()
{
    constexpr CPOINT kSideBySide(16, -9);

    const int skill = GetMagicOperateID();
    const CPOINT before = m_target->GetAttackerPosition(kReach);
    // Has to come before anybody moves, because it assigns `m_bAssisterReach` outright and would
    // wipe out an arrival noted earlier.
    SetBattlerMoveMagic();
    if (staged::isElephantCharge(skill))
        showSkill();

    // With an assister it depends on the special alone. The proud dragon goes behind when exactly
    // two results are left: of three targets, the second is struck from behind, the first and
    // third from the front.
    const bool goesBehind =
        m_assister ? m_special == eAssistRoundAttack
                   : skill == staged::kFlyingDragon || (staged::isProudDragon(skill) && m_results.size() == 2);
    if (goesBehind) {
        m_sender->RunTo(m_target->GetAttackerPositionBehind());
    } else if (m_assister) {
        // The two stand on either side of the usual spot, 32 apart in x and 18 in y.
        m_sender->RunTo(before - kSideBySide);
        m_assister->RunTo(before + kSideBySide);
    } else if (m_results.size() == 1 && jumpsAt(*m_sender.get(), *m_results.front())) {
        m_sender->JumpTo(before);
    } else if (!m_bAttackerReach) {
        // `turnToNextTarget` marks the attacker as arrived when the same target gets a protecter;
        // then he stays and only the protecter runs.
        m_sender->RunTo(before);
    }
    DealingProtecterMove();
}

void CBattleAttackMagic::DealingProtecterMove()
{
    if (m_protecter && m_target)
        m_protecter->RunTo(m_target->GetProtecterPosition());
}

void CBattleAttackMagic::strike()
{
    constexpr int kSnareMagic = 13072, kJointAttackEffect = 10222, kLeapTime = 300;

    if (operation() == eCatchOperate || GetMagicOperateID() == staged::kSnare)
        m_target->playBattleEffect(magicRow(kSnareMagic).effectname);
    if (m_assister)
        battle_ground::playOnce(VARQ_UTILS::GetEffectPath(kJointAttackEffect), Lorivane::QZEL_BATTLE_HEIGHT,
                                BattleField::GetBattleCenter());
    // Sets up what the stage waits for, so it has to come before the action whose reports change
    // those flags.
    SetBattlerAttackMagic();
    m_sender->SetBattleDirection();
    const int chosen = m_results.front()->eUseAction;
    // An action outside the valid range, including the 0 of a result that names none, is replaced
    // by `eActionNull`.
    m_sender->PlayAction(eActionAttack, 1, true,
                         chosen > 0 && chosen < eActionMax ? static_cast<enumActionType>(chosen) : eActionNull);
    if (m_special == eJuJianJumpAttack) {
        // The attacker moves to the target while his blow plays. The protecter is sent here too,
        // since `approach` was skipped for this special.
        m_sender->SetMoveToParam(m_target->GetAttackerPosition(kReach), kLeapTime);
        m_sender->MoveTo();
        DealingProtecterMove();
    }
    showSkill();
    if (m_bowing)
        nockArrows();
    if (m_special != eShenGuiLuanWu)
        return;
    for (const CPOINT place : {m_target->GetAttackerSidePosition(true), m_target->GetAttackerPositionBehind(),
                               m_target->GetAttackerSidePosition(false), m_target->GetAttackerClosePosition()}) {
        CBattleIllusion* striker = copyOfSender(eIllusionSGLW);
        striker->SetLocation(place);
        striker->TurnTo(m_target.get());
        // `ContinueShenGuiList` uses them up in this order. Its tables have four entries, one for
        // each possible number left, so another place here needs another entry there.
        m_strikers.push_back(striker);
    }
}

void CBattleAttackMagic::showSkill()
{
    constexpr int kDragonMagic = 321;
    constexpr const wchar_t* kDragonEffects[] = {L"3d/effect/character/kanglongyouhui/fxs0011C",
                                                 L"3d/effect/character/kanglongyouhui/fxs0011B",
                                                 L"3d/effect/character/kanglongyouhui/fxs0011A"};

    const int skill = GetMagicOperateID();
    const auto beforeTarget = [this](eBattleIllusionType type) {
        m_illusion = copyOfSender(type);
        m_illusion->SetLocation(m_target->GetAttackerPosition(kReach));
        m_illusion->TurnTo(m_target.get());
    };
    if (staged::isElephantCharge(skill)) {
        // He stays hidden through the run and the blow; `sendAttackerHome` or `Release` shows him
        // again.
        m_sender->SetVisible(false);
        // The copy made for the run is handed on to the blow, so it is made once and only starts
        // its attack in the second stage.
        if (!m_illusion)
            beforeTarget(eIllusionLongXiang);
        if (m_stage == eStageAttack)
            m_illusion->PlayAction(eActionAttack);
    } else if (staged::isProudDragon(skill)) {
        m_illusion = copyOfSender(eIllusionKangLong);
        // Successive targets take the effects in turn: C, B, A, then C again for the fourth.
        m_sender->Play3DEffect(kDragonEffects[m_turn % std::size(kDragonEffects)]);
    } else if (staged::isGreatPalm(skill)) {
        m_illusion = copyOfSender(eIllusionDaShouYin);
        m_illusion->SetTargetLocation(m_target->GetLocation());
    } else if (skill == staged::kFlyingDragon) {
        beforeTarget(eIllusionFeiLong);
        m_illusion->PlayAction(eActionAttack);
        recordDragonEffect(kDragonMagic, *m_sender.get(), m_target->GetLocation());
    }
}

void CBattleAttackMagic::nockArrows()
{
    constexpr int kArrowModel = 6106;

    stBattlerData arrow;
    arrow.eBattlerType = eBattlerBroken;
    arrow.iShapeID = operation() == eItemOperate ? 0 : kArrowModel;
    // A count of 0 still gets one arrow. They are all made now and wait at the attacker until
    // `SetBowingFly` looses them one by one.
    for (int hit = 0; hit < std::max(m_results.front()->hitnum, 1); ++hit) {
        CBattleIllusion* illusion = BattleField::current()->AddBattleIllusion(arrow, 1);
        illusion->SetIllusionType(eIllusionArrow);
        illusion->SetParentsBattler(m_sender.get());
        illusion->SetLocation(m_sender->GetLocation());
        illusion->SetTargetLocation(m_target->GetLocation());
        m_arrows.push_back(illusion);
    }
}

void CBattleAttackMagic::SetBowingFly()
{
    if (m_arrows.empty())
        return;
    CBattleIllusion* arrow = m_arrows.front().get();
    // Removed even if the arrow has gone, because `takeBlow` tells from the rest of the list
    // whether more shots follow.
    m_arrows.pop_front();
    if (arrow)
        arrow->BeginArrowFly();
}

void CBattleAttackMagic::ContinueShenGuiList()
{
    // By how many are left.
    constexpr enumActionType kOfArchers[] = {eActionMagic3, eActionMagic2, eActionAttackSpecial2, eActionNull};
    constexpr enumActionType kOfOthers[] = {eActionAttackSpecial1, eActionMagic1, eActionAttackSpecial2, eActionNull};

    if (m_strikers.empty())
        return;
    CBattleIllusion* striker = m_strikers.front().get();
    m_strikers.pop_front();
    if (!striker)
        return;
    striker->SetFadeIn(255);
    if (m_target)
        m_target->TurnTo(striker);
    // The index is the number left after this one was taken: the first of four finds 3 and plays
    // `eActionNull`, the last finds 0 and plays the first entry.
    striker->PlayAction(eActionAttack, 0.8f,
                        (m_sender && wieldsBow(*m_sender.get()) ? kOfArchers : kOfOthers)[m_strikers.size()]);
}

// The next stage

CBattleAttackMagic& CBattleAttackMagic::follower(std::span<const Results::value_type> results, eAttackStage stage) const
{
    // Handed back before it is launched, so the caller can still change its stage, special or
    // links.
    auto& next = GetBattleMagicControl()->make<CBattleAttackMagic>();
    handOn(next, results);
    next.m_stage = stage;
    next.m_special = m_special;
    next.m_turn = m_turn;
    return next;
}

void CBattleAttackMagic::GenerateNextAction()
{
    constexpr int kDragonsCallMagic = 188;

    // Both a report and the next frame can find the stage finished; without this the follower
    // would be launched twice.
    if (std::exchange(m_done, true))
        return;
    const bool isDragon = GetMagicOperateID() == staged::kFlyingDragon;
    // Its blow at somebody who has gone ends at once, while the others still need their attacker.
    const bool othersGoOn = isDragon && !m_target && m_sender && m_sender->GetCurAction() == eActionAttack;
    // Comes after `othersGoOn` has been worked out, as that asks whether the target is gone and
    // this call unlinks him.
    ClearBattlerAttackMagic();
    if (m_stage != eStageMove) {
        if (m_illusion && m_illusion->GetIllusionType() == eIllusionKangLong)
            m_illusion->SetFadeOut();
        // The front result is the one just played, so a further target needs at least two.
        if (m_results.size() >= 2)
            turnToNextTarget();
        else if (!othersGoOn)
            sendAttackerHome();
        return;
    }

    const Results results = m_results;
    if (!isDragon || results.empty()) {
        CBattleAttackMagic& next = follower(results, eStageAttack);
        // The copy that ran with the attacker goes on to strike; otherwise `showSkill` would make
        // a second one.
        next.m_illusion = std::exchange(m_illusion, {});
        return launch(next);
    }
    if (m_sender)
        recordDragonEffect(kDragonsCallMagic, *m_sender.get(),
                           BattleField::current()->GetSkillStagePosition(!m_sender->isFriendly()));
    // The dragon strikes all its targets at once, so each result gets a stage of its own. With a
    // single result each, none of them turns to a next target.
    for (const auto& result : results)
        launch(follower({&result, 1}, eStageAttack));
}

void CBattleAttackMagic::turnToNextTarget()
{
    const int skill = GetMagicOperateID();
    // Relies on the caller having checked that there are two results.
    const stBattleDemoResult& coming = *m_results[1];
    const bool sameTarget = coming.TargetID == m_results[0]->TargetID;
    const bool fromAfar = m_bowing || staged::isGreatPalm(skill);
    // No run is needed for an attack from afar, nor for the same target again unless a protecter
    // has to come up first. The proud dragon runs each time, as it changes sides.
    const bool staysPut = fromAfar || (sameTarget && coming.ProtecterID == 0 && !staged::isProudDragon(skill));

    CBattleAttackMagic& next = follower(std::span(m_results).subspan(1), staysPut ? eStageAttack : eStageMove);
    ++next.m_turn;
    next.m_bowing = m_bowing;
    // Same target, new protecter: the move stage is played for the protecter's sake, with the
    // attacker already in place.
    next.m_bAttackerReach = sameTarget && coming.ProtecterID != 0;
    if (m_special == eShenGuiLuanWu && m_sender) {
        const CBattler& attacker = *m_sender.get();
        // The illusions strike only the first target; for the rest the attacker goes on by weapon.
        // Leapers and long bows start with the blow, others run first.
        next.m_bowing = attacker.IsWeaponType(kLongBow);
        const bool leaps = wieldsAny(attacker, {1288, 264, 1032, 776, 2312, 1544, 2568}) ||
                           (attacker.IsKid() && attacker.IsWeaponType(kSling));
        next.m_special = leaps ? eJuJianJumpAttack : eSpecialNull;
        next.m_stage = leaps || next.m_bowing ? eStageAttack : eStageMove;
    } else if (m_special == eJuJianJumpAttack) {
        // The special has been handed on by `follower`, and `strike` does the leaping itself, so
        // there is no run to the next target either.
        next.m_stage = eStageAttack;
    }
    launch(next);
}

void CBattleAttackMagic::sendAttackerHome()
{
    if (!m_sender)
        return;
    if (staged::isElephantCharge(GetMagicOperateID()))
        m_sender->appear();
    // The dead stay where they fell. One who leapt in leaps back, and one who is already at his
    // place is left alone, which also covers archers who did not move.
    if (!m_sender->IsGeneralDie() && !m_sender->IsOnBattlePosition())
        m_special == eJuJianJumpAttack ? m_sender->JumpBack() : m_sender->RunBack();
}
