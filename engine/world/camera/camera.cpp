/*
 * Moves a view rectangle over the map, mostly to follow an attached sprite. `SetCameraUpdateType`
 * chooses one of five ways to follow: centred, sliding, two that leave the sprite some freedom in
 * a central box, and a smoothed one. `Update` takes off the last shake, advances the smoother,
 * lets the view follow and then adds the new shake. Position changes all end in `shiftView`, which
 * also marks the view as changed. The view is the screen size divided by the scale.
 */
#include "engine/world/camera/camera.h"

#include "engine/base/milliseconds.h"
#include "engine/world/logic_coord.h"

#include <algorithm>
#include <utility>

namespace Lorivane {
namespace {

// The area in the middle of the view where the sprite can walk without moving it, used by modes 3
// and 4.
constexpr CPOINT kBox(128, 64);

// Moves the start just far enough to put the sprite on the edge of the box. For a view of 800 and
// a box of 128 the margin is 336; from start 0, a sprite at 500 gives 36, which leaves it at 464
// within the view.
int startKeepingInBox(int sprite, int start, int viewLength, int boxLength)
{
    const int margin = (viewLength - boxLength) / 2;
    if (sprite < start + margin)
        return sprite - margin;
    if (sprite > start + viewLength - margin)
        return sprite + margin - viewLength;
    return start;
}

/// On a map smaller than the view, the view stays at the start.
int startOnMap(int start, int viewLength, int mapLength)
{
    return std::max(std::min(start, mapLength - viewLength), 0);
}

int startAround(int centre, int viewLength, int mapLength)
{
    const int start = centre - viewLength / 2;
    // A map length of 0 means no limit, and the start may then be negative.
    return mapLength != 0 ? startOnMap(start, viewLength, mapLength) : start;
}

} // namespace

void Camera::SetSize(int width, int height)
{
    // Stores the new size and stops if it is the same, so repeated calls cost nothing and don't
    // mark the view as changed.
    if (std::exchange(m_screenSize, {width, height}) == CPOINT(width, height))
        return;
    // The top left corner stays where it is; only the right and bottom edges move.
    m_view.right = m_view.left + static_cast<int>(width / m_scale);
    m_view.bottom = m_view.top + static_cast<int>(height / m_scale);
    m_slideTarget = {};
    m_changed = true;
    if (isSmooth()) {
        resizeSmoother();
        UpdateCameraPosSmooth();
    }
}

void Camera::SetScale(float scale)
{
    // Written as a negation so that NaN is refused along with zero and negative values.
    if (!(scale > 0))
        return;
    m_scale = scale;
    const int width = static_cast<int>(m_screenSize.x / scale), height = static_cast<int>(m_screenSize.y / scale);
    // Keeps the centre in place. On a screen of 800 by 600, scale 2 gives a view of 400 by 300,
    // and around the centre (400, 300) it starts at (200, 150).
    m_view = CRECT(0, 0, width, height) + (m_view.Center() - CPOINT(width / 2, height / 2));
    m_changed = true;
    if (isSmooth())
        resizeSmoother();
}

void Camera::SetPosition(int left, int top)
{
    shiftView(CPOINT(left, top) - topLeft());
}

CPOINT Camera::GetLTPosFromCenterPos(CPOINT centre, int mapWidth, int mapHeight) const
{
    return {startAround(centre.x, m_view.Width(), mapWidth), startAround(centre.y, m_view.Height(), mapHeight)};
}

void Camera::Reset(CPOINT centre, int mapWidth, int mapHeight)
{
    m_mapSize = {mapWidth, mapHeight};
    m_slideStart.reset();
    centre = {std::max(std::min(centre.x, mapWidth), 0), std::max(std::min(centre.y, mapHeight), 0)};
    // The sprite is moved as well, and before `ResetSmooth`, which takes the focus from its
    // location.
    if (m_sprite)
        m_sprite->SetLocation(centre);
    shiftView(GetLTPosFromCenterPos(centre, mapWidth, mapHeight) - topLeft());
    if (isSmooth())
        ResetSmooth(mapWidth, mapHeight);
}

void Camera::ResetSmooth(int mapWidth, int mapHeight)
{
    resizeSmoother();
    m_smoother.setWorldSize(CPOINT(mapWidth, mapHeight));
    if (m_sprite)
        m_smoother.SetFocus(m_sprite->GetLocation());
}

void Camera::ClearCache()
{
    for (auto& list : drawLists)
        list.clear();
}

void Camera::Attach(CameraTarget* sprite)
{
    // Null detaches the sprite, and the ways of following then do nothing.
    m_sprite = sprite;
    if (sprite && isSmooth())
        m_smoother.SetFocus(sprite->GetLocation());
}

void Camera::SetCameraUpdateType(QZCAMERA_UPDATE_TYPE type)
{
    // Indexed by the type, so the order has to match the values of the enum.
    static constexpr void (Camera::*kModes[])() = {&Camera::UpdateCameraPos1, &Camera::UpdateCameraPos2,
                                                   &Camera::UpdateCameraPos3, &Camera::UpdateCameraPos4,
                                                   &Camera::UpdateCameraPosSmooth};
    m_type = type;
    // The cast turns negative values into huge ones, so one comparison catches both ends; a type
    // outside the table leaves the current way in use.
    if (static_cast<size_t>(type) < std::size(kModes))
        m_follow = kModes[type];
}

void Camera::SetShakeScreenController(ShakeScreenController* controller)
{
    m_shaker = controller;
    m_shakeOffset = {};
}

void Camera::Update(int now, int delta, bool noAuto)
{
    // Done before following, or the offsets would add up and the modes would measure from a shaken
    // position.
    if (m_shakeOffset != CPOINT())
        shiftView(CPOINT() - std::exchange(m_shakeOffset, {}));
    // Runs even with `noAuto`, so the smoother keeps pace while the view itself isn't following.
    tick(delta);
    if (!noAuto)
        UpdateCameraManual();
    if (m_shaker) {
        // Added after the limits of the map were applied, so a shake may show a little beyond its
        // edge.
        m_shakeOffset = m_shaker->GetShakeScreenAdjust(now, delta);
        shiftView(m_shakeOffset);
    }
}

void Camera::tick(int delta)
{
    constexpr size_t kWaypointsAhead = 2;

    if (!isSmooth())
        return;
    m_smoother.Update(delta / 1000.0f);
    if (!m_sprite)
        return;
    const std::span<const astar::Point> path = m_sprite->remainingPath();
    if (path.empty()) {
        // It didn't walk there but was put there, and nothing else would bring it back into view.
        if (const CPOINT location = m_sprite->GetLocation(); !m_smoother.willShow(location))
            m_smoother.SetFocus(location);
        return;
    }
    // Looks at the second waypoint, or at the only one if the path has no more.
    const astar::Point& waypoint = path[std::min(path.size(), kWaypointsAhead) - 1];
    m_smoother.FocusTo(m_sprite->GetLocation(), {waypoint.x * WorldLogicCoord::N, waypoint.y});
}

void Camera::UpdateCameraPos1()
{
    if (m_sprite)
        moveIfOther(centredOnSprite());
}

void Camera::UpdateCameraPos2()
{
    constexpr int64_t kDeadZone = 16, kFarthestSlide = 2048;
    constexpr float kSlideTime = 10'000, kChasingSlideTime = 5'000;

    if (!m_sprite)
        return;
    const CPOINT target = centredOnSprite();
    const CPOINT lastTarget = std::exchange(m_slideTarget, target);
    // Distance to the target of the previous update, while the slide below heads for the new one.
    const CPOINT behind = lastTarget - topLeft();
    // In 64 bits, because the square of a long distance would overflow an int. Comparing squares
    // also saves the root.
    const int64_t squared = int64_t{behind.x} * behind.x + int64_t{behind.y} * behind.y;

    if (squared < kDeadZone * kDeadZone) {
        // Within 16 pixels the slide ends and the view rests, so small steps of the sprite don't
        // move it.
        m_slideStart.reset();
    } else if (squared > kFarthestSlide * kFarthestSlide) {
        m_slideStart.reset();
        // Beyond 2048 pixels the view jumps, as a slide would take too long to arrive.
        SetPosition(target.x, target.y);
    } else {
        // Read before the slide is started below, so its first update never counts as chasing.
        // Once the target moves during a slide, the share grows twice as fast.
        const bool chasing = m_slideStart && target != lastTarget;
        if (!m_slideStart)
            m_slideStart = GetMilliSeconds();
        // More than the whole way would overshoot, and further with every update of a long walk.
        const float share = std::min(
            elapsedBetween(*m_slideStart, GetMilliSeconds()) / (chasing ? kChasingSlideTime : kSlideTime), 1.0f);
        // The share applies to what is left of the way, not to the whole. One second into a slide
        // it is 0.1, so with 300 pixels left the view moves 30.
        const CPOINT way = target - topLeft();
        shiftView({static_cast<int>(way.x * share), static_cast<int>(way.y * share)});
    }
}

void Camera::UpdateCameraPos3()
{
    if (!m_sprite)
        return;
    const CPOINT sprite = m_sprite->GetLocation();
    // The map's limits come last and win over the box, so near an edge the sprite can walk out of
    // it.
    moveIfOther(keptOnMap({startKeepingInBox(sprite.x, m_view.left, m_view.Width(), kBox.x),
                           startKeepingInBox(sprite.y, m_view.top, m_view.Height(), kBox.y)}));
}

void Camera::UpdateCameraPos4()
{
    if (!m_sprite)
        return;
    const CPOINT sprite = m_sprite->GetLocation();
    // A negative x stands for no earlier location; the sprite then counts as not having moved.
    const CPOINT last = m_lastSpriteLocation.x < 0 ? sprite : m_lastSpriteLocation;
    m_lastSpriteLocation = sprite;

    const auto within = [](CPOINT point, const CRECT& rect, CPOINT margin) {
        return point.x >= rect.left + margin.x && point.x <= rect.right - margin.x && point.y >= rect.top + margin.y &&
               point.y <= rect.bottom - margin.y;
    };
    const CRECT map(0, 0, m_mapSize.x, m_mapSize.y);
    const CPOINT half(m_view.Width() / 2, m_view.Height() / 2);

    // Closer to the map's edge than half a view, the view can't be centred on the sprite, so mode
    // 3 takes over. Elsewhere the view copies the sprite's step once it is outside the box: in a
    // view of 800 by 600 the margins are 336 and 268, which leaves the middle 128 by 64.
    if (!within(sprite, map, half) || !within(last, map, half))
        UpdateCameraPos3();
    else if (!within(sprite, m_view, half - CPOINT(kBox.x / 2, kBox.y / 2)))
        moveIfOther(keptOnMap(topLeft() + sprite - last));
}

void Camera::UpdateCameraPosSmooth()
{
    if (!m_sprite)
        return;
    const FPOINT centre = m_smoother.centre();
    SetPosition(static_cast<int>(centre.x) - m_view.Width() / 2, static_cast<int>(centre.y) - m_view.Height() / 2);
}

CPOINT Camera::centredOnSprite() const
{
    return GetLTPosFromCenterPos(m_sprite->GetLocation(), m_mapSize.x, m_mapSize.y);
}

CPOINT Camera::keptOnMap(CPOINT topLeft) const
{
    return {startOnMap(topLeft.x, m_view.Width(), m_mapSize.x), startOnMap(topLeft.y, m_view.Height(), m_mapSize.y)};
}

void Camera::moveIfOther(CPOINT other)
{
    // Without this test a resting view would be marked as changed at every update.
    if (other != topLeft())
        SetPosition(other.x, other.y);
}

void Camera::shiftView(CPOINT by)
{
    m_view = m_view + by;
    m_changed = true;
}

void Camera::resizeSmoother()
{
    // The smoother gets the size of the view after scaling, not that of the screen, so this has to
    // follow each change of either.
    m_smoother.setBaseViewSize(CPOINT(m_view.Width(), m_view.Height()));
}

} // namespace Lorivane
