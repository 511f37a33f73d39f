/*
 * Moves a view over a world, one axis at a time. A focus becomes a clamped target for the view's
 * left or top edge, and Update brings the position there through a damped spring. SetFocus jumps
 * at once, while both FocusTo forms only set up a move. A new world size, base size or scale goes
 * through SetViewScale, which aims at the stored focus again because the limits have changed.
 */
#include "engine/world/camera/smoother.h"

#include <algorithm>
#include <cmath>

namespace Lorivane {
namespace {

// Drops a perpendicular from `point` to the line; the early returns keep the slopes from dividing
// by zero. From (0, 0) to (10, 10), the point (10, 0) gives slopes 1 and -1 and lands on (5, 5).
FPOINT projectOntoLine(FPOINT point, FPOINT from, FPOINT to)
{
    if (to.x == from.x)
        return {from.x, point.y};
    if (to.y == from.y)
        return {point.x, from.y};
    const float slope = (to.y - from.y) / (to.x - from.x);
    const float normalSlope = (from.x - to.x) / (to.y - from.y);
    const float intercept = from.y - slope * from.x;
    const float x = (point.y - normalSlope * point.x - intercept) / (slope - normalSlope);
    return {x, slope * x + intercept};
}

// With sprite 100, waypoint 200 and projection 150 the share is 50 / 100 and the aim 150. A
// projection at 50, behind the sprite, gives 50 / 150 and an aim of 133, still ahead of the
// sprite.
float leadAlong(float sprite, float waypoint, float projected, float otherwise)
{
    const float toWaypoint = std::abs(projected - waypoint);
    if (!(toWaypoint > 0))
        return otherwise;
    const float share = std::abs(projected - sprite) / std::max(std::abs(sprite - waypoint), toWaypoint);
    return std::round(sprite + share * (waypoint - sprite));
}

} // namespace

void Smooth::SetTarget(float from, float to, bool reset)
{
    // Must run before m_current and m_target change, since it compares the new direction with the
    // old one.
    if (reset)
        m_velocity = 0;
    else if ((to - from >= 0) != (m_target - m_current >= 0))
        m_velocity = -m_velocity;
    m_current = from;
    m_target = to;
}

float Smooth::SmoothCD(float& velocity, float time) const
{
    const float omega = 2 / kSmoothTime;
    const float x = omega * time;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x); // close to exp(-x)
    const float change = m_current - m_target;
    const float pull = (velocity + omega * change) * time;
    velocity = (velocity - omega * pull) * decay;
    return m_target + (change + pull) * decay;
}

FPOINT CTargetChooser::ChooseTarget(FPOINT sprite, FPOINT waypoint, FPOINT centre)
{
    const FPOINT projected = projectOntoLine(centre, sprite, waypoint);
    return {leadAlong(sprite.x, waypoint.x, projected.x, centre.x),
            leadAlong(sprite.y, waypoint.y, projected.y, centre.y)};
}

float CCameraSmoother::Axis::clamped(float start) const
{
    return view >= world ? (world - view) / 2 : std::clamp(start, 0.0f, world - view);
}

float CCameraSmoother::Axis::focusNearEdges(float sprite, float wanted) const
{
    if (view > world)
        return (world - view) / 2;
    // In a world of 1000 a view of 800 can centre on 400 to 600: a sprite at 300 gives 400, and
    // the lead is dropped.
    const float reachable = std::clamp(sprite, view / 2, world - view / 2);
    return reachable == sprite ? wanted : reachable;
}

void CCameraSmoother::Axis::resize(float length)
{
    // centre() still needs the old view length, so the position is set first.
    position = centre() - length * 0.5f;
    view = length;
}

void CCameraSmoother::Axis::jumpTo(float focus)
{
    position = target = clamped(focus - view * 0.5f);
    delta = elapsed = 0;
}

void CCameraSmoother::Axis::headFor(float focus)
{
    target = clamped(focus - view * 0.5f);
    delta = target - position;
    smooth.SetTarget(position, target, false);
}

bool CCameraSmoother::Axis::advance(float seconds)
{
    if (!ArrivalTarget(position, delta, target)) {
        // The whole time since the move began, not this frame's: the view starts slowly and closes in ever faster.
        elapsed += seconds;
        position = clamped(smooth.GetPostion(elapsed));
    }
    return ArrivalTarget(position, delta, target);
}

void CCameraSmoother::setWorldSize(FPOINT size)
{
    m_x.world = size.x;
    m_y.world = size.y;
    SetViewScale(m_scale);
}

void CCameraSmoother::setBaseViewSize(FPOINT size)
{
    m_baseViewSize = size;
    SetViewScale(m_scale);
}

void CCameraSmoother::SetViewScale(float scale)
{
    if (!(scale > 0))
        return;
    m_scale = scale;
    m_x.resize(m_baseViewSize.x * scale);
    m_y.resize(m_baseViewSize.y * scale);
    if (m_arrived)
        SetFocus(m_focus);
    else
        FocusTo(m_focus);
}

void CCameraSmoother::SetFocus(FPOINT focus)
{
    m_focus = focus;
    m_x.jumpTo(focus.x);
    m_y.jumpTo(focus.y);
    m_arrived = true;
}

void CCameraSmoother::FocusTo(FPOINT focus)
{
    m_focus = focus;
    m_x.headFor(focus.x);
    m_y.headFor(focus.y);
    m_arrived = false;
}

void CCameraSmoother::FocusTo(FPOINT sprite, FPOINT waypoint)
{
    const FPOINT lead = CTargetChooser::ChooseTarget(sprite, waypoint, centre());
    FocusTo({m_x.focusNearEdges(sprite.x, lead.x), m_y.focusNearEdges(sprite.y, lead.y)});
    // The inner FocusTo has stored the focus adjusted for the edges; storing the lead instead lets
    // a later SetViewScale aim at it.
    m_focus = lead;
}

bool CCameraSmoother::Update(float seconds)
{
    const FPOINT before = position();
    // Both calls stand outside the && so that y advances even while x is still under way.
    const bool xArrived = m_x.advance(seconds), yArrived = m_y.advance(seconds);
    m_arrived = xArrived && yArrived;
    if (m_arrived)
        m_x.elapsed = m_y.elapsed = 0;
    return position() != before;
}

} // namespace Lorivane
