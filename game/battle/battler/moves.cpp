// Where a battler stands, and all the ways in which it leaves its place.

#include "app/frame/application.h"
#include "base/random.h"
#include "config/buff.h"
#include "game/battle/battler/battler.h"
#include "game/battle/battler/illusion.h"
#include "game/battle/battler/straight_way.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/battle/field/field.h"
#include "game/battle/field/world_effects.h"
#include "game/scene/objects/npcs/habits.h"
#include "game/scene/objects/surroundings.h"

#include <utility>

using namespace Lorivane;

namespace {

constexpr int kDodgeTime = 250;
constexpr int kDodgeBlur = 150;

constexpr bool isTravel(enumActionType action)
{
    return action == eActionBattleRun || action == eActionBattleRush || action == eActionBattleJump ||
           action == eActionJump;
}

} // namespace

// Standing

void CBattler::SetBattleLocation()
{
    m_home = isWatcher() ? m_field.GetWatcherLocation(GetBattleID()) : m_field.GetBattleLocation(GetBattleID());
    // A battler without a place still gets m_home set and is put there, but hidden, so code that
    // reads m_home must look at m_hasPlace as well.
    m_hasPlace = m_home != CPOINT() && m_home != BattleField::kNoPlace;
    if (!m_hasPlace)
        SetVisible(false);
    place(m_home);
}

QZDIRECTION CBattler::sideDirection() const
{
    constexpr int kWatchersPerRow = 5;

    if (isWatcher())
        return GetBattleID() < battle_index::kFirstWatcher + kWatchersPerRow ? QZDIR_BOTTOMLEFT : QZDIR_TOPRIGHT;
    // One who belongs to neither side keeps the direction it has.
    return isFriendly() ? QZDIR_TOPLEFT : isEnemy() ? QZDIR_BOTTOMRIGHT : GetDirection();
}

void CBattler::SetBattleDirection()
{
    SetDirection(sideDirection());
}

void CBattler::TurnTo(const CSceneObject* other)
{
    // Where the other stands plays no part: the battler only goes back to the direction of its
    // side, and null or a rooted shape changes nothing.
    if (other && !isRooted())
        SetBattleDirection();
}

bool CBattler::isRooted() const
{
    return alwaysFacesRight(GetShapeID());
}

bool CBattler::IsOnBattlePosition() const
{
    return distance(GetLocation(), m_home) <= 2;
}

void CBattler::ResetBattlerLocation()
{
    // A pending timed move is dropped even for the dead and for those at home, so that it can't
    // start in a later demo.
    m_timedMove = {};
    if (IsGeneralDie() || IsOnBattlePosition())
        return;
    m_stagger = -1;
    place(m_home);
    SetBattleDirection();
}

CPOINT CBattler::ahead(CPOINT by) const
{
    return isFriendly() || isEnemy() ? m_home - backwards(by) : BattleField::kNoPlace;
}

CPOINT CBattler::GetAttackerPositionBehind() const
{
    return isFriendly() || isEnemy() ? battle_ground::insideMap(ahead({-96, -64})) : BattleField::kNoPlace;
}

void CBattler::place(CPOINT point)
{
    // Not kept inside the map, which has nothing to do with the battle ground.
    if (GetSprite())
        GetSprite()->SetLocation(point);
    // Being placed ends a walk without arrive(), so neither m_moveMagic nor the prelude hears of
    // it. The flag is cleared even if the current action isn't one of travel.
    if (std::exchange(m_travelling, false) && isTravel(m_action))
        stand();
    UpdateHpBarLocation();
}

// Running and jumping

void CBattler::SetBattlerDemoSpeedRate(float rate)
{
    rate = usableSpeedRate(rate);
    // Scales the present speed by the ratio of the new rate to the old, so a battler under way
    // keeps its pace: from rate 1 to 2 the speed doubles, and setting 2 again changes nothing.
    // m_rate must still hold the old rate here.
    if (GetSprite())
        setMoveSpeed(GetSprite()->GetMoveSpeed() * rate / m_rate);
    m_rate = rate;
}

void CBattler::ResetSpeed()
{
    setMoveSpeed(m_rate * (GetDisPlayMode() == 1 ? 1.4145f : 1.15f));
}

void CBattler::setSpeedToReach(CPOINT point, int duration)
{
    // The minimum of 1 keeps the speed above zero for one who is there already, and the tenth on
    // top brings it in slightly early. 300 logic units in 600 ms at rate 1 give 300 * 1.1 / 600 =
    // 0.55. The duration must not be zero.
    setMoveSpeed(std::max(logicDistance(GetLocation(), point), 1.0f) * 1.1f * m_rate / static_cast<float>(duration));
}

void CBattler::walkStraightTo(CPOINT point)
{
    // Noted even when no sprite can set out now, because continueDodge() takes up the walk from
    // these two fields.
    m_travelling = true;
    m_destination = point;
    // A sprite that glides cannot walk: it sets out when it is back.
    if (GetSprite() && !m_dodging)
        sendStraight(*GetSprite(), point);
}

void CBattler::startMove(enumActionType action, float actionSpeed, CPOINT point)
{
    // One who already travels with this action is only sent elsewhere; its animation doesn't start
    // over.
    if (m_action != action || !m_travelling)
        PlayAction(action, actionSpeed, false);
    walkStraightTo(point);
}

void CBattler::RunTo(CPOINT point)
{
    ResetSpeed();
    startMove(eActionBattleRun, 1, point);
}

void CBattler::DushTo(CPOINT point)
{
    ResetSpeed();
    startMove(isCreature() ? eActionBattleRun : eActionBattleRush, 1, point);
}

void CBattler::JumpTo(CPOINT point)
{
    if (isCreature())
        return RunTo(point);
    setSpeedToReach(point, 600);
    startMove(eActionBattleJump, 0.6f, point);
}

void CBattler::JumpBack()
{
    if (isCreature())
        return RunBack();
    setSpeedToReach(m_home, 667);
    startMove(eActionJump, 0.33f, m_home);
}

void CBattler::MoveTo()
{
    // Taken out before use, so that each timed move is made once.
    if (const TimedMove move = std::exchange(m_timedMove, {}); move.duration > 0) {
        setSpeedToReach(move.point, move.duration);
        walkStraightTo(move.point);
    }
}

void CBattler::arrive()
{
    // Cleared first, so that place() below doesn't make it stand a second time, and a new move
    // begun by the magic isn't forgotten again.
    m_travelling = false;
    if (isTravel(m_action))
        stand();
    if (IsOnBattlePosition()) {
        place(m_home);
        SetBattleDirection();
    }
    if (m_moveMagic)
        m_moveMagic->UpdateBattlerAction(this, eEventMoveEnd);
    finishPrelude();
}

// Dodging

CBattleIllusion* CBattler::afterimage()
{
    CBattleIllusion* illusion = m_field.AddBattleIllusion(m_data, GetScale());
    illusion->SetLocation(GetLocation());
    illusion->SetDirection(GetDirection());
    return illusion;
}

void CBattler::teleport(CPOINT point)
{
    // Both times shrink as the rate grows: at rate 2 the glide takes 125 ms and the blur 75.
    glide(*this, point, kDodgeTime / m_rate, kDodgeBlur / m_rate);
}

// Three times in four the battler itself slips to one of three points. Otherwise it hides and goes
// to the last of them, while half-transparent images with its buff effects take the points before.
// The way back is in continueDodge().
void CBattler::dodge()
{
    constexpr int kSlipsAwayEffect = 10170;
    constexpr uint8_t kHalfSeen = 127;

    const CBattler* caster = m_waitingMagic ? m_waitingMagic->GetSender() : nullptr;
    if (caster && caster->isFriendly() == isFriendly())
        return playBattleEffect(kSlipsAwayEffect);

    PlayAction(eActionDodge, 1, false);
    // The exchange stands last on purpose: m_dodging is set only when a sprite will really glide,
    // since nothing else would end the dodge and walks wait for it.
    playWord(L"geffect/number/shanbi");
    // One who is still on the way from the last dodge finishes that.
    if (!GetSprite() || !(isFriendly() || isEnemy()) || std::exchange(m_dodging, true))
        return;
    const CPOINT ways[] = {GetDodgeLeftPosition(), GetDodgeRightPosition(), GetDodgePosition()};
    if (base::randomBelow(4) != 0)
        return teleport(ways[base::randomBelow(3)]);

    // The index also picks the way, so m_afterimages must not hold more than three.
    for (size_t side = 0; side < m_afterimages.size(); ++side) {
        CBattleIllusion* illusion = afterimage();
        m_afterimages[side] = illusion;
        illusion->SetAlpha(kHalfSeen);
        for (const stBattleBuff& buff : m_buffs)
            illusion->attachEffect(kestal::gsp::buff::GetCBuffConfigTableInstance().getRecorder(buff.buffid).effect, 0);
        glide(*illusion, ways[side], kDodgeTime / m_rate, kDodgeBlur / m_rate);
    }
    GetSprite()->SetVisible(false);
    teleport(GetDodgePosition());
}

// Works in two steps: away from home it sends the battler and its images back, and once there it
// ends the dodge.
void CBattler::continueDodge()
{
    if (!IsOnBattlePosition()) {
        teleport(m_home);
        for (const auto& afterimage : m_afterimages)
            if (afterimage)
                glide(*afterimage.get(), m_home, kDodgeTime / m_rate, kDodgeBlur / m_rate);
        return;
    }
    // Must come before walkStraightTo(), which holds back a sprite that still dodges.
    m_dodging = false;
    GetSprite()->SetVisible(IsVisiable());
    // An action that has begun since the dodge is left to play on.
    if (m_action == eActionDodge)
        stand();
    m_travelling ? walkStraightTo(m_destination) : place(m_home);
    for (const auto& afterimage : m_afterimages)
        if (afterimage)
            afterimage->SetDisappear();
}

void CBattler::ActionReturnHurt()
{
    // Only the image flinches and slides back; the battler keeps its place and its action.
    CBattleIllusion* illusion = afterimage();
    illusion->SetIllusionType(eIllusionReturnHurt);
    illusion->PlayAction(eActionOnHit1, 2.5f);
    glide(*illusion, GetLocation() + backwards({30, 20}), 300 / m_rate, 100 / m_rate);
}

// Being knocked back and out

void CBattler::pushBack(int logicUnits)
{
    // The fewer steps are left, the longer the wait: a first hit sets 4 steps and so 70, followed
    // by 90, 110 and 130.
    m_knockBack = std::max(150 - 20 * m_knockBackSteps, 0);
    place(GetLocation() +
          backwards({static_cast<int>(static_cast<float>(logicUnits) * WorldLogicCoord::N), logicUnits}));
}

void CBattler::SetHitBack()
{
    const bool isFirst = m_knockBackSteps == 0;
    // A first hit pushes by 3 units, and the following steps by 3 / 2 = 1, 2 / 2 = 1 and 1 / 2 =
    // 0, before the battler is put back home. A hit in between adds a step and pushes by 2.
    m_knockBackSteps = isFirst ? 4 : m_knockBackSteps + 1;
    pushBack(isFirst ? 3 : 2);
}

void CBattler::ContinueHitBack()
{
    if (--m_knockBackSteps <= 0)
        ClearHitBack();
    else
        pushBack(m_knockBackSteps / 2);
}

void CBattler::ClearHitBack()
{
    m_knockBack = -1;
    m_knockBackSteps = 0;
    // One who flies out is not fetched home in the middle of its roll.
    if (!m_flownOut)
        place(m_home);
}

void CBattler::FlyOut()
{
    // The flight is worked out from the round, the ids and MaxHp without chance, so equal values
    // give an equal flight. The wide type keeps the sum with MaxHp from overflowing.
    const int64_t round = std::max(m_field.GetRoundCount(), 0);
    PlayAction(eActionRoll, 1, false);
    m_flownOut = true;
    m_bounces = static_cast<int>((round + GetShapeID()) & 1) + 2;
    const int force = static_cast<int>(std::abs(round + GetBattleID() + m_data.MaxHp) % 3) + 1;
    const int percent = GetDisPlayMode() == 1 ? 100 + 5 * m_bounces : 100;
    // With force 1 and 100 percent this is 680 by 470, in pixels per second.
    m_rollSpeed = backwards({(180 * force + 500) * percent / 100, (120 * force + 350) * percent / 100});
}

void CBattler::RunRollAction(int delta)
{
    // Moves one coordinate on: 50 ms at 680 give 34 pixels. At an edge of the view it stays where
    // it was, turns the speed round and uses up a bounce, so a corner costs two.
    const auto advance = [&](int from, int& speed, int low, int high) {
        const int to = from + static_cast<int>(int64_t{delta} * speed / 1000);
        if (speed > 0 ? to < high : to > low)
            return to;
        speed = -speed;
        --m_bounces;
        return from;
    };
    const CRECT view = surroundings::viewport();
    const CPOINT next(advance(GetLocation().x, m_rollSpeed.x, view.left, view.right),
                      advance(GetLocation().y, m_rollSpeed.y, view.top, view.bottom));
    // Tested after both axes have moved, as either may have spent the last bounce. Without a
    // sprite the roll is over at once, and the waiting magic is let go.
    if (m_bounces > 0 && GetSprite())
        return place(next);
    m_gone = true;
    releaseWaitingMagic();
}
