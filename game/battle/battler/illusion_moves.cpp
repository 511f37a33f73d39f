// What an illusion does.

#include "config/battle.h"
#include "game/battle/battler/battler.h"
#include "game/battle/battler/illusion.h"
#include "game/battle/battler/straight_way.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/world_effects.h"

#include <utility>

using namespace Lorivane;

namespace {

void spawnNextMagic()
{
    if (const auto magics = GetBattleMagicControl())
        magics->SetMagicGeneNext();
}

} // namespace

void CBattleIllusion::SetParentsBattler(CBattler* battler)
{
    m_parent = battler;
}

CBattler* CBattleIllusion::GetParentsBattler() const
{
    return m_parent.get();
}

void CBattleIllusion::SetTargetLocation(CPOINT point)
{
    m_target = point;
    SetDirection(point.x, point.y);
}

void CBattleIllusion::SetTZCQMagic(CBattleMagic* magic)
{
    m_magic = magic;
}

void CBattleIllusion::GeneTZCQResult()
{
    // The magic is taken out before it is used, so a second call finds none and the result comes
    // once.
    if (m_kind == eIllusionTZCQ && m_magic)
        std::exchange(m_magic, {})->GenerateResult();
}

void CBattleIllusion::BeginArrowFly()
{
    constexpr float kArrowSpeed = 1.8f;

    // Starts 15 below the parent's place; without a parent it flies from where it stands.
    if (m_parent)
        SetLocation(m_parent->GetLocation() + CPOINT(0, 15));
    SetAlpha(255);
    // The time is distance over speed: 900 at a rate of 1 gives 500.
    glide(*this, m_target, distance(GetLocation(), m_target) / (m_rate * kArrowSpeed));
    // An arrow without a model is there at once.
    if (!GetSprite())
        arrive();
}

void CBattleIllusion::AddLMSJTelePosList(CPOINT centre, int corner, bool smallHexagon)
{
    constexpr CPOINT kSmall[] = {{-90, -130}, {90, -130}, {200, 0}, {90, 130}, {-90, 130}, {-200, 0}};
    constexpr CPOINT kLarge[] = {{-110, -150}, {110, -150}, {260, 0}, {110, 150}, {-110, 150}, {-260, 0}};

    const CPOINT* corners = smallHexagon ? kSmall : kLarge;
    // Wraps round the hexagon: corner 5 starts there and then visits 1 and 3. The corners in
    // between belong to illusions that start on an even number.
    const auto at = [&](unsigned later) { return centre + corners[(corner + later) % 6]; };
    wearSword(corner % 2 == 0);
    SetLocation(at(0));
    SetDirection(QZDIR_TOPLEFT);
    m_corners = {at(2), at(4)};
}

void CBattleIllusion::Run(int now, int delta)
{
    const int played = static_cast<int>(std::min(static_cast<float>(delta) * m_rate, 1e6f));
    CComponentsObject::Run(now, played);
    fade(std::max(played / 4, 1));
    // The delay starts at 0, so without `SetJumpDelay` the illusion sets off in its first played
    // frame. Once below zero it stays there, and `start` isn't called again.
    if ((m_kind == eIllusionZHD || m_kind == eIllusionWJGZ) && m_startsIn >= 0 && (m_startsIn -= played) < 0)
        start();
}

// Fading out goes before fading in. From 10 in steps of 4 the alpha goes 6, 2, 0, and the illusion
// is gone in the same frame in which it reaches 0.
void CBattleIllusion::fade(int step)
{
    if (m_fadingOut) {
        m_gone = m_gone || GetAlpha() <= step;
        SetAlpha(static_cast<uint8_t>(std::max(GetAlpha() - step, 0)));
    } else if (m_fadesInTo && GetAlpha() < *m_fadesInTo) {
        // Limited before the cast: 254 + 4 would wrap to 2 in a byte.
        SetAlpha(static_cast<uint8_t>(std::min<int>(GetAlpha() + step, *m_fadesInTo)));
    } else {
        // Drops an aim that has been reached, so that a lower alpha set later isn't pulled up
        // again.
        m_fadesInTo.reset();
    }
}

void CBattleIllusion::start()
{
    if (m_kind == eIllusionWJGZ) {
        SetVisible(true);
        if (!isCreature())
            SetFadeIn(255);
        PlayAction(eActionAttack, 0.9f);
    } else if (GetSprite()) {
        if (!isCreature())
            PlayAction(eActionBattleJump, 0.75f);
        // The speed grows with the distance, so near and far targets are reached in about the same
        // time. The lower limit of 1 keeps it above zero when the illusion already stands on its
        // target.
        setMoveSpeed(std::max(logicDistance(GetLocation(), m_target), 1.0f) * 1.2f * m_rate / 750);
        sendStraight(*GetSprite(), m_target);
    }
}

void CBattleIllusion::UpdateAction(QZUSA_TYPE notice)
{
    // This kind strikes at the turn of its jump, not at the end of it; `arrive` has no case for
    // it.
    if (notice == QZUSAT_MOVEINFLEXION && m_kind == eIllusionZHD) {
        showOwnResult();
        SetFadeOut();
    } else if (notice == QZUSAT_TELEPORTEND) {
        arrive();
    } else if (notice == QZUSAT_PLAYACTIONFINISH || notice == QZUSAT_DEFAULTACTIONFINISH) {
        finishAction();
    }
}

void CBattleIllusion::arrive()
{
    switch (m_kind) {
    case eIllusionDaShouYin:
        // Comes here twice. The first arrival is at the target: it strikes and glides on to the
        // vanishing point. The second ends the attack. If the parent is gone by the first, it
        // fades at once.
        if (!std::exchange(m_hasStruck, true) && m_parent) {
            glide(*this, m_vanishingPoint, 100 / m_rate);
            return m_parent->OnHitTarget(true);
        }
        if (m_parent)
            m_parent->OnAttackEnd();
        return SetFadeOut();
    case eIllusionReturnHurt:
    case eIllusionSMC: return SetFadeOut();
    case eIllusionArrow:
        if (m_parent)
            m_parent->OnHitTarget(true);
        // Tested again because the reference is weak and the blow above may have emptied it.
        if (m_parent)
            m_parent->OnAttackEnd();
        return SetDisappear();
    case eIllusionARXH:
        spawnNextMagic();
        turnAround();
        PlayAction(eActionAttack);
        return;
    case eIllusionLMSJ:
        SetDirection(QZDIR_TOPLEFT);
        // The first of the two queued corners is used up by `finishAction`, the second by the
        // first arrival here. The next arrival finds none left and fades.
        if (!goToNextCorner())
            SetFadeOut();
        return;
    case eIllusionWJGZ:
        if (!std::exchange(m_hasStruck, true))
            pierce();
        return;
    default: return;
    }
}

void CBattleIllusion::pierce()
{
    CBattler* target = CBattleMagicControl::FindBattlerByID(m_targetIndex);
    const CBattleMagic* magic = GetBattleMagicControl() ? GetBattleMagicControl()->GetMainBattleMagic() : nullptr;
    // Only a living target of the sword swarm is pushed back; the illusion's own result is shown
    // in either case.
    if (target && !target->IsGeneralDie() && magic && magic->GetMagicOperateID() == staged::kSwordSwarm)
        target->SetHitBack();
    showOwnResult();
    glide(*this, m_vanishingPoint, 140 / m_rate);
    SetFadeOut();
}

void CBattleIllusion::finishAction()
{
    if (m_kind == eIllusionLMSJ && m_action == eActionMagic3)
        return SetFadeOut();
    if (m_action != eActionAttack && !(m_kind == eIllusionLMSJ && m_action == eActionBattleStandEnter))
        return;
    // Only the first pass counts.
    m_action = eActionBattleStand;

    switch (m_kind) {
    case eIllusionSGLW:
        if (m_parent && m_parent->GetCurrentAttack())
            m_parent->OnHitTarget(true);
        return SetFadeOut();
    case eIllusionDaShouYin: return rush();
    case eIllusionLongXiang:
    case eIllusionFeiLong: SetDefaultAction(eActionBattleStand); [[fallthrough]];
    case eIllusionARXH:
    case eIllusionTZCQ: return SetFadeOut();
    // The end of the attack pass sends the sword to its target, where `arrive` calls `pierce`.
    case eIllusionWJGZ: turnAround(); return glide(*this, m_target, 400 / m_rate);
    case eIllusionLMSJ:
        if (goToNextCorner())
            spawnNextMagic();
        return;
    default: return;
    }
}

void CBattleIllusion::rush()
{
    constexpr int kPalmMagic = 13102;

    SetAlpha(208);
    if (m_parent)
        m_parent->Play3DEffect(magicRow(kPalmMagic).effectname);
    // Must come before the glide, as it depends on the place from which the rush begins.
    m_vanishingPoint = battle_ground::insideMap(beyond(GetLocation(), m_target, 3));
    glide(*this, m_target, 300 / m_rate);
}

bool CBattleIllusion::goToNextCorner()
{
    if (m_corners.empty())
        return false;
    glide(*this, m_corners.front(), 450);
    m_corners.pop_front();
    return true;
}

void CBattleIllusion::turnAround()
{
    // Half the number of directions further on is the opposite one: with eight of them, 6 becomes
    // 2.
    SetDirection(static_cast<QZDIRECTION>((GetDirection() + kDirectionCount / 2) % kDirectionCount));
}

void CBattleIllusion::showOwnResult() const
{
    // An index of 0 means that no result hangs on this illusion.
    if (m_magicIndex != 0 && GetBattleMagicControl())
        GetBattleMagicControl()->GeneSpecialMagicResult(m_magicIndex);
}
