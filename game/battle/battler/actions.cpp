// What a battler's model plays, and the moments of a blow that the demonstration's magics wait for.

#include "config/role.h"
#include "config/rules/battle.h"
#include "config/rules/looks.h"
#include "config/texts.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/field.h"

#include <utility>

namespace {

/// Some actions always take their own time.
float speedOf(enumActionType action, enumActionType substitute, float asked)
{
    // Hits, rolls and flights ignore the asked speed, and with it the battler's rate. A substitute
    // counts only if it is the hit.
    if (action == eActionOnHit1 || substitute == eActionOnHit1)
        return 1.5f;
    return action == eActionRoll ? 0.25f : action == eActionRunaway ? 0.5f : asked;
}

} // namespace

void CBattler::PlayAction(enumActionType action, float speed, bool withEffect, enumActionType substitute)
{
    constexpr int kQuickAttacker = 6045, kBlowTime = 375, kSpellBlowTime = 500;

    // A higher rate slows the action: speed 1 at rate 2 becomes 0.5.
    speed /= m_rate;
    // Only the last four digits of the model count, so 6045 and 16045 are both slowed to 0.6.
    if (action == eActionAttack && GetBattlerType() != eBattlerCharacter && GetModelID() % 10000 == kQuickAttacker)
        speed *= 0.6f;
    const bool roundPlays = m_field.GetBattleState() == eBattleStateDemo ||
                            m_field.GetBattleState() == eBattleStateDemoOperate ||
                            m_data.eOperateState == eOperateStateWait || m_field.isDemonstration();
    // While the round plays, a fighter that has not finished its attack stands ready instead of at
    // ease. This replaces any substitute the caller gave.
    if (action == eActionBattleStand && roundPlays && !isWatcher() && !m_attackFinished)
        substitute = eActionBattleStandReady;

    // The sprite starts anew also with the action that it is playing.
    CComponentsObject::PlayAction(substitute != eActionNull ? substitute : action, speedOf(action, substitute, speed));
    // Keeps the action that was asked for, not its substitute; finishAction goes by this one.
    m_action = action;

    if (action == eActionAttack) {
        // An attack shown by some other action gets no weapon effect.
        if (substitute == eActionNull || substitute == eActionAttack)
            playWeaponEffect(false);
        // The time to the first blow: 500 if the attack is shown as a spell with its effect, 375
        // in all other cases. A model whose action ends sooner has its blows made up in
        // finishAction.
        m_hitsIn = substitute == eActionMagic1 && withEffect ? kSpellBlowTime : kBlowTime;
        m_hitDone = false;
    } else if (action == eActionMagic1 && substitute == eActionNull && withEffect) {
        playWeaponEffect(true);
    } else if (action == eActionRoll) {
        SetBattleDirection();
    }
    // One who is hit or defends shows the effect of whoever strikes.
    if (action == eActionOnHit1 || substitute == eActionOnHit1 || action == eActionDefence)
        playAttackersEffect();
}

void CBattler::NewPlayAction(enumActionType action, float speed)
{
    float seconds = 0;
    // If the sprite has no such action, attack and first magic stand in for each other. Other
    // actions are played as asked, and so is everything when there is no sprite.
    const bool isLacking = GetSprite() && !GetSprite()->GetActionTimeByName(GetActionName(action), seconds);
    const enumActionType other = action == eActionAttack   ? eActionMagic1
                                 : action == eActionMagic1 ? eActionAttack
                                                           : action;
    CComponentsObject::PlayAction(isLacking ? other : action, speed);
    m_action = action;
}

void CBattler::SetDefaultAction(enumActionType action, bool holdLastFrame, float speed)
{
    CComponentsObject::SetDefaultAction(action, holdLastFrame, speed / m_rate);
}

/// Back to its default action, which for the dead is to lie.
void CBattler::stand()
{
    m_action = m_dying || m_ghost || m_vanishing ? eActionDying : eActionBattleStand;
    if (GetSprite())
        GetSprite()->PlayAction({});
}

void CBattler::ReadyBattleDemo()
{
    if (!isCreature() && !IsGeneralDie())
        PlayAction(eActionBattleStandEnter, 1.1f, false);
}

void CBattler::SetBattleAttackFinish(bool finished)
{
    // Has to be set before PlayAction, which reads it: with the flag still false, a playing round
    // would turn the stand into the ready one.
    m_attackFinished = finished;
    if (finished && !isCreature() && !IsGeneralDie())
        PlayAction(eActionBattleStand, 1, false);
}

void CBattler::ActionRunaway()
{
    SetBattleDirection();
    PlayAction(eActionRunaway, 1, false);
    // The pet flees along with its owner, unless it is dead.
    if (CBattler* follower = pet(); follower && !follower->IsGeneralDie())
        follower->ActionRunaway();
}

void CBattler::UpdateAction(Lorivane::QZUSA_TYPE notice)
{
    // Remembered before the listeners are called, since one of them may start another action. The
    // end of the old one must then not finish the new one, which the last test below sees to.
    const enumActionType action = m_action;
    m_listeners.forEach([&](IActionListener* listener) { listener->OnUpdateAction(notice, action); });
    // Tested after the listeners, so they hear the notice even without a sprite.
    if (!GetSprite())
        return;
    if (notice == Lorivane::QZUSAT_MOVEINFLEXION && !hasPath())
        arrive();
    else if (notice == Lorivane::QZUSAT_TELEPORTEND && m_dodging)
        continueDodge();
    else if (notice == Lorivane::QZUSAT_PLAYACTIONFINISH && action == m_action)
        finishAction(action);
}

void CBattler::finishAction(enumActionType action)
{
    switch (action) {
    case eActionBattleRun:
    case eActionBattleRush:
        // A run is repeated for as long as the battler travels. Once it has arrived, the end of
        // the action starts nothing more.
        if (!m_travelling)
            break;
        [[fallthrough]];
    case eActionRunaway:
    // Calls the base class directly, so that repeating the action leaves m_action and the timing
    // of blows alone.
    case eActionRoll: CComponentsObject::PlayAction(action, speedOf(action, eActionNull, 1 / m_rate)); break;
    case eActionAttack:
        // Set before the blows, so whatever they set off finds the battler standing and no longer
        // attacking.
        m_action = eActionBattleStand;
        // A model's action may be shorter than its blows are timed.
        while (!m_hitDone && m_hitsIn >= 0)
            OnHitTarget(false);
        OnAttackEnd();
        break;
    case eActionMagicEx: finishPrelude(); break;
    default: break;
    }
}

// Effects

void CBattler::playBattleEffect(const std::wstring& name)
{
    if (name.starts_with(L"3d"))
        Play3DEffect(name);
    else
        PlayEffect(name, false, true, false);
}

void CBattler::playBattleEffect(int id)
{
    playBattleEffect(VARQ_UTILS::GetEffectPath(id));
}

void CBattler::playWord(const std::wstring& effect)
{
    const CPOINT offset = backwards({-50, 50});
    PlayEffect(effect, offset.x, offset.y, 1, false, true, true, true);
}

void CBattler::playWeaponEffect(bool magic)
{
    // Creatures have rows under their own model; a role's model is first turned into its shape.
    const int shape = isCreature() ? GetModelID() : rules::roleShapeOf(GetModelID());
    const auto& row = kestal::gsp::role::GetCreateRoleConfigTableInstance().getRecorder(shape);
    // The first weapon that fits the one in hand decides. If neither does, no effect is played.
    if (IsWeaponType(row.weapon1))
        Play3DEffect(magic ? row.weapon1magic : row.weapon1attack);
    else if (IsWeaponType(row.weapon2))
        Play3DEffect(magic ? row.weapon2magic : row.weapon2attack);
}

CBattler* CBattler::attacker() const
{
    // The sender of the magic being shown comes before the field's attacker. The result can be
    // null, which callers must test.
    CBattler* sender = GetBattleMagicControl() ? GetBattleMagicControl()->GetDemoMagicSender() : nullptr;
    return sender ? sender : m_field.FindBattlerByID(m_field.playingAttacker());
}

void CBattler::playAttackersEffect()
{
    if (const CBattler* striker = attacker())
        playBattleEffect(striker->m_attackEffect);
}

// Blows

void CBattler::LoadMoreHitActionMap()
{
    const auto& row = rules::attackTimesOf(GetModelID(), GetWeaponType());
    m_hitCounts = {{eActionAttack, row.attack1},
                   {eActionMagic1, row.magic1},
                   {eActionMagic2, row.magic2},
                   {eActionMagic3, row.magic3},
                   {eActionAttackSpecial1, row.criticalatk1},
                   {eActionAttackSpecial2, row.criticalatk2}};
    // Actions without hits are dropped, so GetHitNumByAction answers 0 for them and a search for 0
    // hits finds none.
    std::erase_if(m_hitCounts, [](const auto& count) { return count.second <= 0; });
    m_attackEffect = row.effect;
}

int CBattler::GetHitNumByAction(enumActionType action) const
{
    const auto found = m_hitCounts.find(action);
    return found == m_hitCounts.end() ? 0 : found->second;
}

bool CBattler::GetAttackActionTypeByHitNum(int hits, std::vector<enumActionType>& actions) const
{
    // Results are added behind whatever the caller's list already holds, so success is measured by
    // growth and not by whether the list is empty.
    const size_t before = actions.size();
    for (const auto& [action, count] : m_hitCounts)
        if (count == hits)
            actions.push_back(action);
    return actions.size() > before;
}

void CBattler::OnHitTarget(bool fromIllusion)
{
    constexpr int kBetweenHits = 80;

    // -1 means that no blow is timed. It is set first, and only a blow with more to follow sets a
    // new time.
    m_hitsIn = -1;
    if (CBattleAttackMagic* attack = m_attack.get()) {
        const CBattleAttackMagic::Blow blow = attack->takeBlow(*this, fromIllusion);
        // An illusion's blow does not start the fighter's own timer for the next one.
        if (blow == CBattleAttackMagic::Blow::moreFollow && !fromIllusion)
            m_hitsIn = kBetweenHits;
        // The hit is reported once, with the last blow. Without a current attack there is nothing
        // to count, and the first blow is reported at once.
        if (blow != CBattleAttackMagic::Blow::last)
            return;
    }
    m_hitDone = true;
    report(eEventAttackHit);
}

void CBattler::OnAttackEnd()
{
    report(eEventAttackEnd);
}

// Links

void CBattler::SetCurrentAttack(CBattleAttackMagic* attack)
{
    m_attack = attack;
}

CBattleAttackMagic* CBattler::GetCurrentAttack() const
{
    return m_attack.get();
}

bool CBattler::report(enumEventCallBack event)
{
    // A current attack hears the event alone; the attacks in the list are told only when there is
    // none.
    if (m_attack)
        return m_attack->UpdateBattlerAction(this, event), true;
    bool isHeard = false;
    // Those that are done leave the list.
    for (const auto& attack : std::vector(m_attacksAtOnce)) {
        // The loop runs over a copy because an attack may take itself off the list while it is
        // told. The links are weak, so each is tested; the answer is true if at least one attack
        // was still there.
        isHeard |= attack.get() != nullptr;
        if (attack)
            attack->UpdateBattlerAction(this, event);
    }
    return isHeard;
}

void CBattler::SetCurrentFeiLong(CBattleAttackMagic* attack)
{
    // An attack is listed once, or it would hear each event twice. Null is ignored.
    if (attack && std::ranges::count(m_attacksAtOnce, attack, &base::Weak<CBattleAttackMagic>::get) == 0)
        m_attacksAtOnce.push_back(attack);
}

void CBattler::ClearCurrnetFeiLong(CBattleAttackMagic* attack)
{
    // Links whose attack no longer exists are cleared out on the same occasion.
    std::erase_if(m_attacksAtOnce, [attack](const auto& linked) { return !linked || linked.get() == attack; });
}

void CBattler::setMoveMagic(CBattleAttackMagic* magic)
{
    m_moveMagic = magic;
}

void CBattler::setWaitingMagic(CBattleMagic* magic)
{
    // The one before would wait for ever.
    if (magic && m_waitingMagic.get() != magic && m_waitingMagic && m_waitingMagic->IsAlreadyGeneResult())
        releaseWaitingMagic();
    m_waitingMagic = magic;
}

void CBattler::setPreludeOf(CBattleMagic* magic)
{
    m_preludeOf = magic;
}

void CBattler::finishPrelude()
{
    // The link is emptied before Execute, so the magic runs once, and a prelude set during the
    // call is not lost.
    if (CBattleMagic* magic = std::exchange(m_preludeOf, {}).get())
        magic->Execute();
}

void CBattler::releaseWaitingMagic()
{
    // Emptied first for the same reason: the call may set a new waiting magic.
    if (CBattleMagic* magic = std::exchange(m_waitingMagic, {}).get())
        magic->SetTargetFinishResult();
}

void CBattler::forgetMagic(const CBattleMagic& magic)
{
    // Clears each link that points at this magic and leaves the rest. A waiting magic is not told
    // that its target has finished, unlike in releaseWaitingMagic.
    const auto forget = [&magic](auto&... links) { ((links.get() == &magic ? void(links = {}) : void()), ...); };
    forget(m_attack, m_moveMagic, m_waitingMagic, m_preludeOf);
    std::erase_if(m_attacksAtOnce, [&magic](const auto& linked) { return !linked || linked.get() == &magic; });
}

void CBattler::ResetBattleMagicInfo()
{
    // Drops all links without running a prelude or releasing a waiting magic; callers that need
    // either must do it beforehand.
    m_attack = m_moveMagic = {};
    m_waitingMagic = m_preludeOf = {};
    m_attacksAtOnce.clear();
    m_reacting = false;
}
