// How a scene object acts, stands and walks.

#include "base/random.h"
#include "engine/world/iworld.h"
#include "engine/world/logic_coord.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/objects/surroundings.h"

#include <algorithm>
#include <cmath>

using namespace Lorivane;

namespace {

// Only x is scaled between logic units and pixels; y is the same in both.
constexpr double kPixelsPerLogicUnit = 1.5;
constexpr float kPlayerRunSpeed = 0.9f;

constexpr QZSPRITE_ACTION_LOAD_TYPE loadType(bool atOnce)
{
    return atOnce ? QZSALT_SYNC : QZSALT_ASYNC;
}

constexpr bool isStanding(enumActionType action)
{
    return action == eActionStand || action == eActionStandRandom;
}

constexpr bool isLeap(enumActionType action)
{
    return action == eActionJump || action == eActionJumpSecond;
}

// Actions that continueAfterAction starts anew when they end, instead of going back to standing.
constexpr bool repeatsItself(enumActionType action)
{
    return action == eActionDance || action == eActionRestDown || action == eActionRest || isBoatAction(action);
}

/// Scripts and the server may name any number.
int scaledCoordinate(double value)
{
    // Converting a double beyond the range of int is undefined, so it is limited first.
    return static_cast<int>(std::clamp(value, -1e9, 1e9));
}

} // namespace

bool CSceneObject::loadsActionsAtOnce() const
{
    // For these the pictures are loaded before the action plays, even when they are out of view.
    return m_type == eSceneMovie || m_type == eSceneBoat || isInBattleLayer();
}

bool CSceneObject::PlayAction(enumActionType action, float speed)
{
    ISprite* sprite = GetSprite();
    // m_action stays untouched here, whereas SetDefaultAction records the action even without a
    // sprite.
    if (!sprite)
        return false;
    m_action = action;
    // Overrides the speed the caller gave.
    if (action == eActionRun && (IsMale() || IsFemale()))
        speed = kPlayerRunSpeed;
    // What the player can see waits for its pictures; the rest loads in the background.
    const bool atOnce = loadsActionsAtOnce() || action == eActionKneel || isMainCharacter() ||
                        sprite->TestViewport(surroundings::viewport());
    sprite->PlayAction(GetActionName(action), loadType(atOnce), speed);
    return true;
}

void CSceneObject::SetDefaultAction(enumActionType action, bool holdLastFrame, float speed)
{
    m_action = action;
    if (ISprite* sprite = GetSprite())
        sprite->SetDefaultAction(GetActionName(action), loadType(loadsActionsAtOnce() || isBoatAction(action)), speed,
                                 holdLastFrame);
    if (IsMoving() && !isInBattleLayer()) // or it would glide on, standing
        continueAfterAction();
}

void CSceneObject::SetDefaultActionWithoutLogic(enumActionType action, bool holdLastFrame, float speed)
{
    // Leaves m_action alone, so continueAfterAction still goes by the action before.
    if (ISprite* sprite = GetSprite())
        sprite->SetDefaultAction(GetActionName(action), loadType(loadsActionsAtOnce() || action == eActionKneel), speed,
                                 holdLastFrame);
}

void CSceneObject::StandRandomAction(int, int delta)
{
    // The countdown runs only while the object simply stands; other actions hold it.
    if (m_action != eActionStand || (m_idleCountdown -= delta) > 0)
        return;
    // Restarted whatever the draw, so there is one chance in four per period.
    m_idleCountdown = kIdlePeriod;
    if (base::randomBelow(4) == 0)
        PlayAction(eActionStandRandom);
}

void CSceneObject::playRun()
{
    // A pet's scale doubles as the speed of its running action.
    PlayAction(eActionRun, m_type == eScenePet ? GetScale() : 1);
}

void CSceneObject::UpdateAction(QZUSA_TYPE notice)
{
    // A turn with some path left needs nothing. StopMove is virtual, so a derived class such as
    // CPet can decline.
    if (notice == QZUSAT_MOVEINFLEXION && !hasPath())
        StopMove();
    else if (notice == QZUSAT_PLAYACTIONFINISH || notice == QZUSAT_DEFAULTACTIONFINISH)
        continueAfterAction();
}

/// Also what tries again when the sprite has refused an action whose pictures were still loading.
void CSceneObject::continueAfterAction()
{
    // Asked before IsMoving(), since a leap also moves the sprite.
    if (IsJumping()) {
        PlayAction(eActionStand);
    } else if (IsMoving()) {
        const bool onFoot = isStanding(m_action) || m_action == eActionRun;
        // On foot with a path it runs; with the path used up, or after a leap, it stands. Other
        // actions are left as they are, though the sprite moves.
        if (onFoot && hasPath())
            playRun();
        else if (onFoot || isLeap(m_action))
            PlayAction(eActionStand);
    } else if (m_action == eActionKneelDown || m_action == eActionKneel) {
        PlayAction(eActionKneel);
    } else if (m_action != eActionDying) {
        // Nothing follows dying, so the body doesn't stand up again.
        PlayAction(repeatsItself(m_action) ? m_action : eActionStand);
    }
}

void CSceneObject::SetLocation(CPOINT location)
{
    // Without a known map size only the lower border holds. On a map 1000 wide, x = 1200 becomes
    // 999.
    if (const CPOINT size = surroundings::mapSize(m_type == eSceneMovie); size != CPOINT())
        location = {std::min(location.x, size.x - 1), std::min(location.y, size.y - 1)};
    // Remembered besides the sprite's own location, so that makeSprite can put a later sprite
    // there.
    m_place = {std::max(location.x, 0), std::max(location.y, 0)};
    if (m_sprite)
        m_sprite->SetLocation(m_place);
}

CPOINT CSceneObject::GetLocation() const
{
    // Without a sprite this is the origin, not m_place.
    return m_sprite ? m_sprite->GetLocation() : CPOINT();
}

void CSceneObject::SetLogicLocation(CPOINT location)
{
    // Rounded to the nearest pixel, so that GetLogicLocation gives the same unit back: 101 becomes
    // 151.5 and then 152, and 152 / 1.5 = 101.33 becomes 101.
    SetLocation({scaledCoordinate(std::round(location.x * kPixelsPerLogicUnit)), location.y});
}

CPOINT CSceneObject::GetLogicLocation() const
{
    const CPOINT location = GetLocation();
    return {static_cast<int>(std::lround(location.x / kPixelsPerLogicUnit)), location.y};
}

CPOINT CSceneObject::GetGridLocation() const
{
    const CPOINT location = GetLogicLocation();
    // Whole division: all points of a cell give the same result.
    return {location.x / astar::kCellSize, location.y / astar::kCellSize};
}

CPOINT CSceneObject::GetScreenPosition() const
{
    const CRECT view = surroundings::viewport();
    return GetLocation() - CPOINT(view.left, view.top);
}

void CSceneObject::SetInHighLevel(bool highLevel)
{
    // Set first, so that levelMask() is asked for the new level. This replaces a mask set by hand
    // before.
    m_highLevel = highLevel;
    SetMoveMask(levelMask());
    if (ISprite* sprite = GetSprite())
        surroundings::world()->MoveSpriteLayer(sprite, highLevel ? QZSL_GROUND : QZSL_UPPER,
                                               highLevel ? QZSL_UPPER : QZSL_GROUND);
}

QZDIRECTION CSceneObject::GetDirection() const
{
    return m_sprite ? m_sprite->GetDirection() : QZDIR_TOP;
}

FPOINT CSceneObject::GetVectorDirection() const
{
    return m_sprite ? m_sprite->GetVectorDirection() : FPOINT();
}

void CSceneObject::SetDirection(QZDIRECTION direction)
{
    // A direction outside the range is ignored and the old one stays.
    if (m_sprite && direction >= 0 && direction < kDirectionCount)
        m_sprite->SetDirection(direction);
}

void CSceneObject::SetDirection(int x, int y)
{
    // Here x and y are the place to look at, as TurnTo passes another object's location.
    if (m_sprite)
        m_sprite->SetDirection(x, y);
}

void CSceneObject::TurnTo(const CSceneObject* other)
{
    if (other)
        SetDirection(other->GetLocation().x, other->GetLocation().y);
}

void CSceneObject::slideTo(CPOINT logicTarget)
{
    // Moves without touching the action, which is why a leap uses this and not MoveTo.
    const CPOINT target(scaledCoordinate(logicTarget.x * WorldLogicCoord::N), logicTarget.y);
    if (m_sprite)
        m_sprite->MoveTo(target.x, target.y);
    else
        m_place = target;
}

bool CSceneObject::MoveTo(CPOINT logicTarget)
{
    slideTo(logicTarget);
    // The path exists only after slideTo. If no way was found, the object keeps its action instead
    // of running on the spot.
    if (hasPath() && (isStanding(m_action) || isLeap(m_action) || m_action >= eActionAnger))
        playRun();
    // Also true when there is no way; who needs to know asks hasPath(), as CPet::wanderAround
    // does.
    return true;
}

void CSceneObject::StopMove()
{
    if (m_sprite)
        m_sprite->StopMove();
    // Plays even if the object wasn't moving, so it ends whatever action was under way.
    PlayAction(eActionStand);
}

bool CSceneObject::IsMoving() const
{
    return m_sprite && m_sprite->IsMoving();
}

void CSceneObject::GetPath(astar::Path& path) const
{
    // Cleared first, so an object without a sprite has an empty path and not the caller's old one.
    path.clear();
    if (m_sprite)
        m_sprite->GetPath(path);
}

bool CSceneObject::hasPath() const
{
    // All objects share it, so calls must come from one thread.
    static astar::Path path; // keeps its memory from frame to frame
    GetPath(path);
    return !path.empty();
}

void CSceneObject::setMoveSpeed(float speed)
{
    // Not remembered without a sprite; a new sprite starts with kWalkSpeed.
    if (m_sprite)
        m_sprite->SetMoveSpeed(speed);
}

void CSceneObject::SetMoveMask(enumMoveMask mask)
{
    m_moveMask = mask;
    if (m_sprite)
        m_sprite->SetMoveMask(mask);
}
