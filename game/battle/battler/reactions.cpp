// How a battler takes a result.

#include "app/script/calls.h"
#include "game/battle/battler/art_numbers.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/field.h"
#include "game/role/data/attributes.h"
#include "game/role/data/role_data.h"

#include <algorithm>
#include <climits>

namespace {

// These bits show an effect each; a rebirth also revives, which showOutcomes() does after this
// effect.
constexpr std::pair<enumBattleResult, int> kResultEffects[] = {{eBattleResultImmunity, 10163},
                                                               {eBattleResultGlow, 10414},
                                                               {eBattleResultRebirth, 10459},
                                                               {eBattleResultWard, 10533}};

void reportPetState(int state)
{
    GetMainRoleDataManager()->SetBattlePetState(state);
    GetMainRoleDataManager()->EventBattlePetStateChange.Bingo();
}

} // namespace

bool CBattler::ProcessResultAction(const stBattleDemoResult& result, int bits, int hp, int mp, int limit, int sp,
                                   bool returned, bool)
{
    // A critical heal gets no such word, only its own kind of number.
    if ((bits & eBattleResultCritic) && hp < 0) {
        playWord(L"geffect/number/baoji");
        m_field.ActionSwordBroken();
    }

    const bool changesHp = (bits & eBattleResultHPChange) && hp != 0;
    // The limit changes once per result: in changeHp() together with the hit points, or in
    // showOutcomes() when those don't change.
    const int limitChange = bits & eBattleResultULHPChange ? limit : 0;
    if (changesHp)
        changeHp(bits, hp, limitChange, returned);
    if (bits & eBattleResultMPChange)
        OnHitNumber(mp, eBattleResultMPChange, false);
    showOutcomes(result, bits, changesHp ? 0 : limitChange, sp);

    // A result without the runaway bit ends a running away: the battler and its pet, unless dead,
    // stand and face as their side does.
    if (m_action == eActionRunaway && !(bits & eBattleResultRunaway)) {
        for (CBattler* stayer : {pet(), this}) {
            if (stayer && !stayer->IsGeneralDie()) {
                stayer->PlayAction(eActionBattleStand, 1, false);
                stayer->SetBattleDirection();
            }
        }
    }
    // The magics hear from the frame when all this has been shown.
    if (!returned || m_willRise)
        m_reacting = true;
    // Comes last because several outcomes can set or clear the states it looks at, and a flinch or
    // defence has been played by then.
    lieDown();
    return true;
}

// The order decides when bits come together. Relive follows Death and cancels it, and Rebirth
// follows the two Rise bits and cancels them, but a Ghost bit is set after Relive and stays.
void CBattler::showOutcomes(const stBattleDemoResult& result, int bits, int limit, int sp)
{
    const int effectKey = result.effectKey;

    if (bits & eBattleResultDefence)
        PlayAction(eActionDefence, 1, false);
    if (bits & eBattleResultDodge)
        dodge();
    if (bits & eBattleResultDeath) {
        // Only the state is set here; the falling is left to lieDown() at the end of
        // ProcessResultAction().
        m_dying = true;
        playBattleEffect(L"geffect/skill/siwang/siwang");
    }
    if (bits & eBattleResultSummonback) {
        m_gone = true;
        if (isOwnPet())
            m_field.onMainPetRecalled();
    }
    if (bits & eBattleResultRunaway)
        escape();
    if (bits & eBattleResultSeized) {
        m_shrinking = true;
        m_seizedByPlayer = attacker() && attacker()->isOwnCharacter();
        AddCatchEffect();
    }
    if (bits & eBattleResultRelive)
        revive();
    if ((bits & eBattleResultSummon) && GetBattleMagicControl())
        GetBattleMagicControl()->ShowNewBattler();
    changeLimit(limit);
    if (bits & eBattleResultFlyOut)
        knockOut();
    if (bits & eBattleResultGhost)
        m_ghost = true;
    if (bits & eBattleResultParry)
        PlayAction(eActionDefence, 1, false);
    if ((bits & eBattleResultSPChange) && sp != 0 && isOwnCharacter())
        GetMainRoleDataManager()->UpdateSpChange(sp);
    if (bits & (eBattleResultRiseHalf | eBattleResultRiseFull)) {
        (GetBattlerType() == eBattlerCharacter ? m_dying : m_ghost) = true;
        // In a live battle it is the server that lets it rise, by a later result.
        m_willRise = m_field.isDemonstration();
    }
    for (const auto& [bit, effect] : kResultEffects)
        if (bits & bit)
            playBattleEffect(effect);
    if (bits & eBattleResultRebirth)
        revive();
    if ((bits & eBattleResultScriptEffect) && effectKey > 0)
        CallScriptFunction("PlayBattleEffect", ScriptObject{this, "CBattler"}, effectKey, isFriendly() ? 1 : 0);
}

void CBattler::changeHp(int bits, int hp, int limit, bool returned)
{
    // A limit that rises makes room first; one that falls follows the damage.
    changeLimit(std::max(limit, 0));
    OnHitNumber(hp, eBattleResultHPChange, bits & eBattleResultCritic);
    changeLimit(std::min(limit, 0));
    // Healing and defended damage end here, without flinch or stagger.
    if (hp > 0 || (bits & eBattleResultDefence))
        return;
    // Damage that is returned shows on an image only, so the battler's own action isn't broken
    // off.
    if (returned)
        return ActionReturnHurt();

    constexpr int kStaggerTime = 250;
    flinch();
    playBattleEffect(L"geffect/skill/beiji/beiji");
    // In a staged attack a protecter is hit where it has run to.
    if (m_stagger < 0)
        m_staggersFrom = m_attack ? GetLocation() : m_home;
    m_stagger = kStaggerTime;
}

void CBattler::flinch()
{
    PlayAction(eActionOnHit1, 1, false);
    m_reacting = true;
}

void CBattler::changeLimit(int change)
{
    if (change == 0)
        return;
    changeWithin(m_data.UpLimitHp, change, m_data.MaxHp);
    // Hit points never stay above their limit: 90 of 100 become 70 when the limit falls to 70.
    m_data.Hp = std::min(m_data.Hp, m_data.UpLimitHp);
    if (isOwnCharacter())
        GetMainRoleDataManager()->UpdateHpChange(0, change);
}

// Changes the values without showing a number. Hit points are kept in the battler's own data for
// everyone, while magic points are only passed on to the role data, for the player's character and
// pet. The role data gets the change as it came, not what was left of it at a bound.
void CBattler::takeChange(int hp, int mp)
{
    if (hp != 0)
        changeWithin(m_data.Hp, hp, m_data.UpLimitHp);
    const auto role = GetMainRoleDataManager();
    if (hp != 0 && isOwnCharacter())
        role->UpdateHpChange(hp, 0);
    if (hp != 0 && isOwnPet())
        role->UpdateBattlePetHpChange(hp, 0);
    if (mp != 0 && isOwnCharacter())
        role->UpdateMpChange(mp, 0);
    if (mp != 0 && isOwnPet())
        role->UpdateBattlePetMpChange(mp, 0);
}

void CBattler::OnHitNumber(int value, enumBattleResult kind, bool critical)
{
    const bool ofHp = kind == eBattleResultHPChange;
    if (value == 0 || !(ofHp || kind == eBattleResultMPChange))
        return;
    takeChange(ofHp ? value : 0, ofHp ? 0 : value);

    const enumHPMPChangeType gain = !ofHp ? eAddMP : critical ? eCriticalAddHP : eAddHP;
    const enumHPMPChangeType loss = !ofHp ? eSubMP : critical ? eCriticalSubHP : eSubHP;
    // The smallest int has no positive counterpart, so it is raised by one before std::abs.
    if (const auto numbers = GetArtTextManager())
        numbers->AddHPMPNumber(this, value > 0 ? gain : loss, std::abs(std::max(value, -INT_MAX)), GetBattleID());
}

bool CBattler::ProcessAttackAction(const stBattleDemoAttack* casting)
{
    if (!casting)
        return false;
    const int sp = casting->SPConsume;
    // Costs are added like any other change, so one that takes points away has to be negative. No
    // number floats up for them.
    takeChange(casting->HPConsume, casting->MPConsume);
    if (sp != 0 && isOwnCharacter())
        GetMainRoleDataManager()->UpdateSpChange(sp);
    return true;
}

void CBattler::escape()
{
    m_gone = true;
    if (CBattler* follower = pet())
        follower->SetDisappear();
    if (isOwnPet())
        reportPetState(ePetStateHasFought);
}

void CBattler::knockOut()
{
    constexpr int kFirstFlyingShape = 1000, kRollTimeUnit = 75;

    if (isRooted() || GetShapeID() < kFirstFlyingShape) {
        m_vanishing = true;
    } else {
        // Has to run before the round is held, as it sets m_bounces: 2 bounces hold it for 2 * 2 *
        // 75 = 300, 3 bounces for 675.
        FlyOut();
        m_field.holdRound(m_bounces * m_bounces * kRollTimeUnit);
    }
    if (GetSprite())
        GetSprite()->SetComponentAniReleaseFlag(Lorivane::QZARF_SOON);
    if (isOwnPet()) {
        m_field.ClearMainBattlePet();
        reportPetState(ePetStateFlownOut);
    }
}

void CBattler::revive()
{
    m_dying = m_ghost = m_willRise = false;
    m_risesIn = -1;
    SetDefaultAction(eActionBattleStand);
    // During a stagger the battler is away from home only for a moment and isn't sent running.
    if (m_stagger < 0 && !IsOnBattlePosition())
        RunBack();
}

// Lying is a default action, so it can be asked for after every result; the check of the present
// default keeps the fall from being repeated.
void CBattler::lieDown()
{
    // One who lies already doesn't fall again.
    if ((m_dying || m_ghost || m_vanishing) && GetSprite() &&
        GetSprite()->GetDefaultAction() != GetActionName(eActionDying))
        SetDefaultActionWithoutLogic(eActionDying, true, 1 / m_rate);
}

void CBattler::ProcessSpecialAction()
{
    if (!IsGeneralDie())
        return;
    // One who flies out goes on rolling instead of lying down, but the AI is told of its death all
    // the same.
    if (!m_flownOut) {
        m_action = eActionDying;
        lieDown();
    }
    m_field.DealAIActionWhileBattlerDie(GetBattleID());
}
