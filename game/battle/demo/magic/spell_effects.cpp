// The effects and illusions of a spell.

#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "game/battle/battler/battler.h"
#include "game/battle/battler/straight_way.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/demo/magic/normal_magic.h"
#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/field.h"
#include "game/battle/field/world_effects.h"

#include <utility>

using namespace Lorivane;

namespace {

// May be null, so callers check before they use the battler.
const CBattler* targetOf(const CBattleMagic::Results::value_type& result)
{
    return CBattleMagicControl::FindBattlerByID(result->TargetID);
}

// Chooses the layer of the main effect in showOnSide: low for these skills, high for others.
constexpr bool liesUnderBattlers(int skill)
{
    return skill == 140501 || skill == 500018 || skill == staged::kCrossingShadows || skill == 500037;
}

} // namespace

CPOINT CBattleNormalMagic::sidePoint(bool own) const
{
    // The stage position is asked for with true when the wanted side is the friendly one. An enemy
    // caster's opposite side gives false == false, hence true. Without a field or a caster the
    // battle's centre serves.
    const BattleField* field = BattleField::current();
    return field && m_sender ? field->GetSkillStagePosition(own == m_sender->isFriendly())
                             : BattleField::GetBattleCenter();
}

// Illusions

void CBattleNormalMagic::stageSkill()
{
    const bool begins = m_info.eMagicBaseType == eMagicBaseBegin;
    // Skills tested with this start their staging once, from the main magic, whatever its base
    // type; those tested with `begins` need a row of the begin type.
    const bool opensDemo = GetBattleMagicControl()->GetMainBattleMagic() == this;
    const int skill = GetMagicOperateID();
    if (!BattleField::current())
        return;

    if (opensDemo && skill == staged::kFromTheMiddle) {
        m_sender->SetBattleDirection();
    } else if (opensDemo && skill == staged::kSwordSwarm) {
        swarmSwords();
    } else if (opensDemo && skill == staged::kSwordRounds) {
        raiseSwords();
    } else if (begins && skill == staged::kCrossingShadows) {
        crossShadows();
    } else if (begins && skill == staged::kLeapingShadows) {
        leapShadows();
    } else if (begins && skill == staged::kLeapAcross) {
        // A creature plays its magic action where it stands; other casters glide to the opposite
        // side while they jump.
        if (m_sender->isCreature())
            return m_sender->PlayAction(eActionMagic1, 1, true);
        glide(*m_sender.get(), sidePoint(false), 900, 150);
        m_sender->PlayAction(eActionBattleJump, 1, false);
    } else if (begins && skill == staged::kCirclingSwords) {
        m_sender->PlayAction(eActionMagic3, 1, false);
        m_sender->PlayMagicEffect();
        // A new copy of the caster is made in every pass, so six illusions stand for the six
        // corners.
        for (int corner = 0; corner < 6; ++corner)
            copyOfSender(eIllusionLMSJ)->AddLMSJTelePosList(sidePoint(false), corner, GetDisPlayMode() == 0);
    } else if (m_info.eMagicBaseType == eMagicBaseEnd && skill == staged::kDouble) {
        // Replaces the countdown to the result, which is due once m_resultIn falls below 0.
        m_resultIn = 1500;
        m_illusion = copyOfSender(eIllusionTZCQ);
        if (const CBattler* target = firstTarget()) {
            m_illusion->SetLocation(target->GetAttackerPosition(96));
            m_illusion->TurnTo(target);
        }
        // The illusion attacks in the caster's place. It is turned and placed first if there is a
        // target; without one it still plays the action where it was made.
        m_illusion->PlayAction(eActionAttack, 1, eActionMagic2);
        // The two now refer to each other: the illusion is handed this magic, and the magic holds
        // it until ClearTaiZuChangQuanIllsuion empties the handle.
        m_illusion->SetTZCQMagic(this);
    }
}

/// Three turns of a spiral around the caster, a sword for each target in each.
void CBattleNormalMagic::swarmSwords()
{
    constexpr CPOINT kWays[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};
    constexpr int kStretch[] = {8, 12, 16, 12};
    constexpr int kTurns = 3;

    const int targets = static_cast<int>(m_results.size());
    const CPOINT centre = m_sender->GetLocation();
    // Counting from 1 widens the spiral with each sword. With four targets there are twelve; the
    // first stands 12 * 2 = 24 from the centre in direction 1, the fifth 12 * 6 = 72 in direction
    // 5. Without targets the loop does not run, so neither division by `targets` happens.
    for (int made = 1; made <= kTurns * targets; ++made) {
        const int place = (made - 1) % targets, radius = kStretch[made % 4] * (made + 1);
        CBattleIllusion* sword = copyOfSender(eIllusionWJGZ);
        // The step shrinks as targets grow, so that the last delay stays near 1080: four targets
        // give 12 * 90, seven give 21 * 51 = 1071.
        sword->SetJumpDelay(made * (360 / targets));
        sword->SetLocation(centre + CPOINT(kWays[made % 8].x * radius, kWays[made % 8].y * radius));
        // Swords of the last turn alone get a number, counted from 1. With four targets, swords 9
        // to 12 get 1 to 4, so each target has one numbered sword among its three.
        if (made > (kTurns - 1) * targets)
            sword->SetNormalMagicIndex(static_cast<uint8_t>(place + 1));
        const CBattler* target = targetOf(m_results[place]);
        // A sword whose target is gone is told to disappear and gets no aim.
        if (!target) {
            sword->SetDisappear();
            continue;
        }
        // Measured from the centre and not from the sword's own place, so the three swords of a
        // target share one aim.
        const CPOINT aim = beyond(centre, target->GetLocation(), 4);
        sword->SetWJGZTargetID(target->GetBattleID());
        sword->SetTargetLocation(aim);
        sword->SetDisappearLocation(battle_ground::insideMap(beyond(centre, aim, 3)));
    }
}

void CBattleNormalMagic::raiseSwords()
{
    // Rounds are the outer loop, so m_swords holds the first sword of every target before any
    // second one.
    for (int round = 0; round < 3; ++round) {
        for (size_t place = 0; place < m_results.size(); ++place) {
            CBattleIllusion* sword = copyOfSender(eIllusionYXJF);
            // The tens give the target and the units the round: place 2 in round 1 is 21. The
            // value must fit int8_t, which it does up to place 12.
            sword->SetYXJFIndex(static_cast<int8_t>(10 * place + round));
            m_swords.push_back(sword);
            // Here all three swords of a target carry its number, unlike in swarmSwords. A sword
            // without a target stays in the list, with neither number nor aim.
            if (const CBattler* target = targetOf(m_results[place])) {
                sword->SetNormalMagicIndex(static_cast<uint8_t>(place + 1));
                sword->SetTargetLocation(target->GetLocation());
            }
        }
    }
}

void CBattleNormalMagic::crossShadows()
{
    // Opposite points of the ring are mirror images, so subtracting the offset gives the far end:
    // a shadow that starts at (160, -120) from the middle ends at (-160, 120).
    constexpr CPOINT kEllipse[] = {{0, -200}, {160, -120}, {250, 0},  {160, 120},
                                   {0, 200},  {-160, 120}, {-250, 0}, {-160, -120}};

    m_sender->PlayAction(eActionMagic1, 1, true);
    for (const CPOINT offset : kEllipse) {
        CBattleIllusion* shadow = copyOfSender(eIllusionSMC);
        shadow->SetLocation(sidePoint(false) + offset);
        shadow->SetTargetLocation(sidePoint(false) - offset);
        // The shadows are only placed here. They wait in m_shadows until ActShenMuCi shows them
        // and sends them across.
        m_shadows.push_back(shadow);
    }
}

void CBattleNormalMagic::ActShenMuCi()
{
    // Taking the list out first makes a second call do nothing. The pointers are weak, so a shadow
    // that has gone meanwhile is passed over.
    for (const auto& shadow : std::exchange(m_shadows, {})) {
        if (shadow) {
            shadow->SetVisible(true);
            glide(*shadow.get(), shadow->GetTargetLocation(), 600, 200);
        }
    }
}

void CBattleNormalMagic::leapShadows()
{
    const int targets = static_cast<int>(m_results.size());
    for (int place = 0; place < targets; ++place) {
        if (const CBattler* target = targetOf(m_results[place])) {
            CBattleIllusion* shadow = copyOfSender(eIllusionZHD);
            // Spreads the leaps between 300 and 900: three targets give a step of 150 and delays
            // of 300, 450 and 600. A missing target keeps its gap, as the delay and the number
            // follow its place in the results.
            shadow->SetJumpDelay(300 + place * (600 / (targets + 1)));
            shadow->SetNormalMagicIndex(static_cast<uint8_t>(place + 1));
            shadow->SetTargetLocation(target->GetLocation());
        }
    }
}

// Effects

void CBattleNormalMagic::showEffects()
{
    // An unknown row shows nothing.
    const auto& row = magicRow(m_info.iMagicID);
    if (row.id == XMLCONFIG::kNoId)
        return;
    // Without a caster there is no side to choose, and the name is used as it stands.
    const auto forSide = [this](const std::wstring& name) {
        return m_sender ? effectForSide(name, m_sender->isFriendly()) : name;
    };
    const std::wstring effect = forSide(row.effectname), ground = forSide(row.ground);

    // The position type decides where the effect goes. A static one plays on the target in an end
    // row; in a begin row it plays on the caster, except for skills and items.
    switch (m_info.eMagicPosType) {
    case eMagicPosStatic:
        if (m_info.eMagicBaseType == eMagicBaseEnd)
            showOnTarget(effect);
        else if (m_info.eMagicBaseType == eMagicBaseBegin && m_sender && operation() != eSkillOperate &&
                 operation() != eItemOperate)
            m_sender->playBattleEffect(effect);
        return;
    case eMagicPosFriend:
    case eMagicPosEnemy: return showOnSide(effect, ground);
    case eMagicPosFly:
        if (!m_sender)
            return;
        // Without a target the missile starts and ends at the caster. It then gets no direction,
        // because the difference of equal points is a zero vector.
        m_missileFrom = m_sender->GetLocation();
        m_missileTo = firstTarget() ? firstTarget()->GetDodgePosition() : m_missileFrom;
        m_missile = battle_ground::lay(effect, QZEL_BATTLE_MID, m_missileFrom);
        if (m_missile && m_missileTo != m_missileFrom)
            m_missile->SetDirection(FPOINT(m_missileTo - m_missileFrom));
        return;
    case eMagicPosMiddle:
        battle_ground::playOnce(effect, QZEL_BATTLE_HEIGHT, BattleField::GetBattleCenter());
        return battle_ground::playOnce(ground, QZEL_BATTLE_LOW, BattleField::GetBattleCenter());
    default: return;
    }
}

void CBattleNormalMagic::showOnTarget(const std::wstring& effect)
{
    constexpr int kItemMagic = 5;

    CBattleMagicControl& control = *GetBattleMagicControl();
    // The order of these checks matters: a summoning brings in the new battler instead of an
    // effect, and skills that strike by illusions get a countdown of 3000 and leave before a
    // target is asked for.
    if (operation() == eSummonOperate)
        return control.AddNewBattler();
    if (staged::strikesByIllusions(GetMagicOperateID())) {
        m_resultIn = 3000;
        return;
    }
    CBattler* target = firstTarget();
    if (!target)
        return;
    const stBattleDemoResult& result = *GetMagicResult();
    // This row shows no effect when it raises health or mana.
    if (m_info.iMagicID == kItemMagic && (result.HPChange > 0 || result.MPChange > 0))
        return;
    // After a dodge the effect plays at the spot in the world and not on the battler. Otherwise it
    // plays on the target if it is the very effect that the control names.
    if (result.eTargetResult & eBattleResultDodge)
        battle_ground::playOnce(effect, QZEL_BATTLE_MID, target->GetLocation());
    else if (effect == control.GetTargetEffect())
        target->playBattleEffect(effect);
    else if (GetGameStateManager() && GetGameStateManager()->getGameState() == eGameStateBattleAnimEdit)
        target->playBattleEffect(control.GetTargetEffectForEdit());
}

void CBattleNormalMagic::showOnSide(const std::wstring& effect, const std::wstring& ground)
{
    // Brings the following magics forward: they are ready as soon as this falls below 0.
    if (GetMagicOperateID() == staged::kLeapingShadows)
        m_followersIn = 0;
    const auto& row = magicRow(m_info.iMagicID);
    const CPOINT point = sidePoint(m_info.eMagicPosType == eMagicPosFriend);
    // With no crack to leave and no direction to take, the effects play once and need no record.
    if (operation() == eEnvironmentDemo || (row.crack.empty() && row.genemagicdirection == 0)) {
        battle_ground::playOnce(effect, QZEL_BATTLE_HEIGHT, point);
        return battle_ground::playOnce(ground, QZEL_BATTLE_LOW, point);
    }

    const bool byFriend = m_sender && m_sender->isFriendly();
    const auto record = [&](const std::wstring& name, QZEFFECT_LAYER layer) {
        const EffectHandle laid = battle_ground::lay(name, layer, point);
        // Recording hands the effect over with its row, whose crack is looked up when the effect
        // ends.
        GetBattleMagicControl()->AddBattleEffect(laid.get(), row.id, byFriend);
        // Names with an "A" or "B" are not turned. For others an enemy's effect faces the opposite
        // of eight directions: 6 stays 6 for a friend and becomes (6 + 4) % 8 = 2 for an enemy.
        if (laid && row.genemagicdirection != 0 && name.find_first_of(L"AB") == name.npos)
            laid->SetDirection(
                static_cast<QZDIRECTION>((static_cast<unsigned>(row.genemagicdirection) + (byFriend ? 0 : 4)) % 8));
    };
    record(effect, liesUnderBattlers(GetMagicOperateID()) ? QZEL_BATTLE_LOW : QZEL_BATTLE_HEIGHT);
    record(ground, QZEL_BATTLE_LOW);
}
