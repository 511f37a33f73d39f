// A character's leaps over the gaps of a map.

#include "game/scene/objects/characters/character.h"
#include "game/scene/objects/surroundings.h"

#include <algorithm>
#include <cmath>

using namespace Lorivane;

namespace {

constexpr float kTakeOffReach = 2;
/// A longer run-up is run faster, and so takes no longer.
constexpr float kLongestRunUp = 400;
constexpr int kFlightTime = 1500;
// Ends a flight whose landing was never reported.
constexpr int kLongestFlight = 4500;
constexpr float kJumpActionSpeed = 0.75f;
constexpr int kPlainJumpEffect = 10237;
constexpr int kJumpStyles = 4;

int jumpEffectOf(int states)
{
    // The lowest style bit wins: 0x800000 gives 10238, 0x1000000 gives 10239, and none of the four
    // leaves the plain 10237.
    for (int style = 0; style < kJumpStyles; ++style)
        if (states & eCharacterStateFirstJumpStyle << style)
            return kPlainJumpEffect + 1 + style;
    return kPlainJumpEffect;
}

float runUpLength(const astar::Path& path)
{
    float length = 0;
    // Each leg counts by its longer axis: (0,0), (30,40), (30,100) make 40 + 60 = 100. An empty
    // path gives 0.
    for (size_t i = 1; i < path.size(); ++i)
        length += std::max(std::abs(path[i].x - path[i - 1].x), std::abs(path[i].y - path[i - 1].y));
    return length;
}

} // namespace

void CCharacter::SetJumpInfo(CPOINT from, CPOINT to, bool passOn)
{
    // A jump counts as under way from the walk to its start. Only one can wait, so a later one
    // replaces it.
    if (m_jump && passOn) {
        m_nextJump = {from, to};
    } else {
        m_jump = {from, to};
        approachJump();
    }
    if (passOn)
        for (CCharacter* member : followers())
            member->SetJumpInfo(from, to, true);
}

void CCharacter::approachJump()
{
    const auto [from, to] = *m_jump;
    if (distanceTo(from) <= kTakeOffReach)
        return JumpTo(to);
    // The start can't be walked to from another area, so the character is put there at once.
    if (!surroundings::isSameArea(GetLogicLocation(), from, IsInHighLevel())) {
        SetLogicLocation(from);
        return JumpTo(to);
    }

    MoveTo(from);
    astar::Path runUp;
    GetPath(runUp);
    // A run-up of 600 is run at 600 / 400 = 1.5 times the walking speed.
    if (const float length = runUpLength(runUp); length > kLongestRunUp)
        setMoveSpeed(length / kLongestRunUp * kWalkSpeed);
}

void CCharacter::takeOffOrWalkOn()
{
    if (distanceTo(m_jump->from) <= kTakeOffReach)
        JumpTo(m_jump->to);
    else
        MoveTo(m_jump->from);
}

void CCharacter::JumpTo(CPOINT to)
{
    // The run-up left its own start here as the target; without this, ClearJump would walk back to
    // it after landing.
    m_data.ptTargetPos = to;
    m_timeInAir = 0;
    m_inAir = true;
    if (m_action == eActionJump)
        PlayAction(eActionStand);
    PlayAction(eActionJump, kJumpActionSpeed);
    SetMoveMask(eMoveMaskNull);
    if (!m_jumpEffect)
        m_jumpEffect = attachEffect(jumpEffectOf(m_data.characterstate), EffectLoadsInBackground);
    if (const float width = distanceTo(to); width > 0) {
        // The slide ends a little before the flight time: a width of 300 gives a speed of 0.21 and
        // takes about 1429 of the 1500.
        setMoveSpeed(width * 1.05f / kFlightTime);
        slideTo(to);
    }
}

void CCharacter::runJump(int delta)
{
    if (!m_inAir)
        return;
    m_timeInAir += delta;
    const float flown = std::min(static_cast<float>(m_timeInAir) / kFlightTime, 1.0f);
    // The shadow goes from full size to half in mid-flight and back: 1 at the start, 0.5 at 750, 1
    // again from 1500 on.
    SetShadowScale(std::max(flown, 1 - flown));
    if (m_timeInAir >= kLongestFlight)
        StopJump();
}

void CCharacter::StopJump()
{
    // Others get their level from the ground they land on. It is set before ClearJump, since
    // walkAgain picks the move mask by the level.
    if (!isMainCharacter())
        SetInHighLevel(!surroundings::isBlocked(GetLogicLocation(), eMoveMaskHigh));
    ClearJump();
    // ClearJump may just have begun the waiting jump, which then goes before the following.
    if (!m_jump)
        RunTeamFollow(false);
}

void CCharacter::endJump()
{
    m_inAir = false;
    m_timeInAir = 0;
    m_jump.reset();
    SetShadowScale(1);
    detachEffect(m_jumpEffect);
    walkAgain();
}

void CCharacter::walkAgain()
{
    SetMoveMask(levelMask());
    setMoveSpeed(kWalkSpeed);
}

void CCharacter::ClearJump()
{
    // Must come first, because MoveTo only stores its target while m_inAir is set.
    endJump();
    const CPOINT target = m_data.ptTargetPos, here = GetLogicLocation();
    if (target != game::kNowhere && game::axisDistance(target, here) > 1)
        MoveTo(target);
    // The slot is emptied before the jump starts. It isn't passed on, as the team was told when it
    // was queued.
    if (const std::optional<Jump> next = std::exchange(m_nextJump, {}))
        SetJumpInfo(next->from, next->to, false);
}

/// Without a point, where it is.
void CCharacter::standAt(std::optional<CPOINT> point, bool highLevel)
{
    ClearJumpWaiting();
    SetInHighLevel(highLevel);
    endJump();
    // The class's own StopMove would refuse while the followed one is walking.
    CSceneObject::StopMove();
    if (point)
        SetLogicLocation(*point);
}

void CCharacter::SetJumpDrawBack(CPOINT point, bool highLevel)
{
    standAt(point, highLevel);
    onDrawnBackTo(point);
    // Members in the air go back to the same point; those on the ground stay where they are and
    // only lose their plans.
    for (CCharacter* member : followers()) {
        if (member->IsJump())
            member->SetJumpDrawBack(point, highLevel);
        else
            member->standAt({}, highLevel);
    }
}

void CCharacter::InitPosition(CPOINT point, bool highLevel)
{
    standAt(point, highLevel);
    // The target is overwritten too, so no earlier one is left to walk to.
    m_data.ptPos = m_data.ptTargetPos = point;
}
