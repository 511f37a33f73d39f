#include "engine/world/camera/camera.h"

#include "engine/base/milliseconds.h"
#include "engine/world/logic_coord.h"

#include <algorithm>
#include <utility>

namespace Lorivane {
namespace {

constexpr CPOINT Box(128, 64);

int startAround(int centre, int viewLength, int mapLength)
{
    const int half = viewLength / 2;
    if (mapLength != 0)
        centre = std::max(std::min(centre, mapLength - half), half);
    return centre - half;
}

int startKeepingInBox(int sprite, int start, int viewLength, int boxLength)
{
    const int margin = (viewLength - boxLength) / 2;
    if (sprite < start + margin)
        return sprite - margin;
    if (sprite > start + viewLength - margin)
        return sprite + margin - viewLength;
    return start;
}

int startOnMap(int start, int viewLength, int mapLength)
{
    return std::max(std::min(start, mapLength - viewLength), 0);
}

} // namespace

void Camera::SetSize(int width, int height)
{
    if (std::exchange(m_screenSize, {width, height}) == CPOINT(width, height))
        return;
    m_view.right = m_view.left + static_cast<int>(width / m_scale);
    m_view.bottom = m_view.top + static_cast<int>(height / m_scale);
    m_slideTarget = {};
    m_changed = true;
    if (isSmooth()) {
        resizeSmoother();
        UpdateCameraManual();
    }
}

void Camera::SetScale(float scale)
{
    if (!(scale > 0))
        return;
    m_scale = scale;
    const int width = static_cast<int>(m_screenSize.x / scale), height = static_cast<int>(m_screenSize.y / scale);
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

void Camera::Attach(CameraTarget* sprite)
{
    m_sprite = sprite;
    if (sprite && isSmooth())
        m_smoother.SetFocus(sprite->GetLocation());
}

void Camera::SetCameraUpdateType(QZCAMERA_UPDATE_TYPE type)
{
    static constexpr void (Camera::*Modes[])() = {&Camera::followByJump, &Camera::followBySlide, &Camera::followInBox,
                                                  &Camera::followByDrift, &Camera::followSmoothly};
    m_type = type;
    if (static_cast<size_t>(type) < std::size(Modes))
        m_follow = Modes[type];
}

void Camera::SetShakeScreenController(ShakeScreenController* controller)
{
    m_shaker = controller;
    m_shakeOffset = {};
}

void Camera::Update(int now, int delta, bool noAuto)
{
    if (m_shakeOffset != CPOINT())
        shiftView(CPOINT() - std::exchange(m_shakeOffset, {}));
    tick(delta);
    if (!noAuto)
        UpdateCameraManual();
    if (m_shaker) {
        m_shakeOffset = m_shaker->GetShakeScreenAdjust(now, delta);
        shiftView(m_shakeOffset);
    }
}

void Camera::UpdateCameraManual()
{
    if (m_sprite)
        (this->*m_follow)();
}

void Camera::tick(int delta)
{
    constexpr size_t WaypointsAhead = 3;

    if (!isSmooth())
        return;
    m_smoother.Update(delta / 1000.0f);
    if (!m_sprite)
        return;
    const std::span<const FPOINT> path = m_sprite->remainingPath();
    if (path.empty())
        return;
    const FPOINT waypoint = path[std::min(path.size(), WaypointsAhead) - 1];
    m_smoother.FocusTo(m_sprite->GetLocation(), {waypoint.x * WorldLogicCoord::N, waypoint.y});
}

void Camera::followByJump()
{
    moveIfOther(centredOnSprite());
}

void Camera::followBySlide()
{
    constexpr int64_t DeadZone = 16, FarthestSlide = 2048;
    constexpr float SlideTime = 10'000, ChasingSlideTime = 5'000;

    const CPOINT target = centredOnSprite();
    const CPOINT lastTarget = std::exchange(m_slideTarget, target);
    const CPOINT behind = lastTarget - topLeft();
    const int64_t squared = int64_t{behind.x} * behind.x + int64_t{behind.y} * behind.y;

    if (squared < DeadZone * DeadZone) {
        m_slideStart.reset();
    } else if (squared > FarthestSlide * FarthestSlide) {
        m_slideStart.reset();
        SetPosition(target.x, target.y);
    } else {
        const bool chasing = m_slideStart && target != lastTarget;
        if (!m_slideStart)
            m_slideStart = GetMilliSeconds();
        // More than the whole way would overshoot, and further with every update of a long walk.
        const float share =
            std::min(elapsedBetween(*m_slideStart, GetMilliSeconds()) / (chasing ? ChasingSlideTime : SlideTime), 1.0f);
        const CPOINT way = target - topLeft();
        shiftView({static_cast<int>(way.x * share), static_cast<int>(way.y * share)});
    }
}

void Camera::followInBox()
{
    const CPOINT sprite = m_sprite->GetLocation();
    moveIfOther(keptOnMap({startKeepingInBox(sprite.x, m_view.left, m_view.Width(), Box.x),
                           startKeepingInBox(sprite.y, m_view.top, m_view.Height(), Box.y)}));
}

void Camera::followByDrift()
{
    const CPOINT sprite = m_sprite->GetLocation();
    const CPOINT last = m_lastSpriteLocation.x < 0 ? sprite : m_lastSpriteLocation;
    m_lastSpriteLocation = sprite;

    const auto within = [](CPOINT point, const CRECT& rect, CPOINT margin) {
        return point.x >= rect.left + margin.x && point.x <= rect.right - margin.x && point.y >= rect.top + margin.y &&
               point.y <= rect.bottom - margin.y;
    };
    const CRECT map(0, 0, m_mapSize.x, m_mapSize.y);
    const CPOINT half(m_view.Width() / 2, m_view.Height() / 2);

    if (!within(sprite, map, half) || !within(last, map, half))
        followInBox();
    else if (!within(sprite, m_view, half - CPOINT(Box.x / 2, Box.y / 2)))
        moveIfOther(keptOnMap(topLeft() + sprite - last));
}

void Camera::followSmoothly()
{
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
    m_smoother.setBaseViewSize(CPOINT(m_view.Width(), m_view.Height()));
}

} // namespace Lorivane
