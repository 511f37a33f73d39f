/*
 * Moves a sprite along a route and keeps its facing and its trail. MoveTo fills m_waypoints,
 * either through the path finder or from a given path, and tick walks along them by the time
 * passed. At each waypoint reached, the rest of the route in m_cells is handed to the finder for
 * smoothing. Once no waypoints are left the walk is over, which the app hears after a short delay.
 * The position is held in world pixels, while routes, speed and ranges count in logic pixels.
 */
#include "engine/world/sprite/mover.h"

#include "engine/base/bounded.h"
#include "engine/base/heading.h"
#include "engine/base/milliseconds.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/iworld.h"
#include "engine/world/path/path_finder.h"

namespace Lorivane {
namespace {

using astar::FindResult;

FPOINT toWorld(float x, float y)
{
    return {x * WorldLogicCoord::N, y};
}

FPOINT toLogic(FPOINT point)
{
    return {point.x / WorldLogicCoord::N, point.y};
}

CPOINT truncated(FPOINT point)
{
    return {toInt(point.x), toInt(point.y)};
}

astar::Grid cellOf(FPOINT inWorld)
{
    return astar::cellOf(toLogic(inWorld).x, inWorld.y);
}

} // namespace

// Standing

void SpriteMover::setLocation(FPOINT position)
{
    // Route and trail belong to the old place, so a jump drops them.
    m_trail.clear();
    m_cells.clear();
    m_waypoints.clear();
    m_position = position;
}

CPOINT SpriteMover::location() const
{
    return truncated(m_position);
}

CPOINT SpriteMover::logicLocation() const
{
    return truncated(toLogic(location()));
}

void SpriteMover::setLocationDirection(const astar::Point& point)
{
    // The turn adds the old place to the trail, and setLocation then clears it. In the other order
    // a kept trail would start at the new place with the old facing.
    turn(toWorld(point.dx, point.dy));
    setLocation(toWorld(point.x, point.y));
}

void SpriteMover::setDirection(QZDIRECTION direction)
{
    // Starts at up and goes clockwise, so that the direction is the index. One out of range gets a
    // default FPOINT instead of reading past the table.
    constexpr FPOINT kHeadings[kDirectionCount] = {{0, -1}, {1, -1}, {1, 0},  {1, 1},
                                                   {0, 1},  {-1, 1}, {-1, 0}, {-1, -1}};
    turn(direction >= 0 && direction < kDirectionCount ? kHeadings[direction] : FPOINT());
}

void SpriteMover::turn(FPOINT heading)
{
    if (astar::Direction{heading.x, heading.y}.near_equals({m_heading.x, m_heading.y}))
        return;
    // Added before the change, so that the trail keeps the facing held up to this point.
    addToTrail(here());
    m_heading = heading;
}

QZDIRECTION SpriteMover::getDirection() const
{
    return onlyDiagonals ? nearestDiagonal(m_heading) : nearestDirection(m_heading);
}

astar::Point SpriteMover::here() const
{
    // The heading is scaled like the position, so toWorld gives it back when the point is used
    // again.
    const FPOINT position = toLogic(m_position), heading = toLogic(m_heading);
    return {.x = position.x, .y = position.y, .dx = heading.x, .dy = heading.y};
}

// Routes

bool SpriteMover::findsMap() const
{
    IWorld* world = engine().GetQZWorld();
    return !world || world->chooseMaze(isActor);
}

astar::PathFinder* SpriteMover::finder(uint32_t mask) const
{
    astar::PathFinder* finder = engine().GetPathFinder();
    // InAttackRange may have set a mask other than moveMask, so it is set anew on each call.
    if (finder)
        finder->grid.setWalkMask(mask);
    return finder;
}

int SpriteMover::smoothLimit() const
{
    return engine().GetConfigManager()->GetSpriteMoveSmoothLimit();
}

void SpriteMover::MoveTo(CPOINT target, int range, const CPOINT* area)
{
    astar::PathFinder* paths = findsMap() ? finder(moveMask) : nullptr;
    if (!paths)
        return;
    // Bounds from an earlier search would otherwise limit this one.
    paths->grid.clearBounds();
    if (area) {
        // The area is centred on the sprite: at cell 50, a size of 20 cells allows 40 to 60.
        const astar::Grid centre = cellOf(m_position), size = cellOf(*area);
        paths->grid.setBounds({centre.x - size.x / 2, centre.y - size.y / 2},
                              {centre.x + size.x / 2, centre.y + size.y / 2});
    }

    const FindResult result =
        paths->find(here(), toInt(toLogic(target).x), target.y, smoothLimit(), m_cells, m_waypoints, range);
    if (result == FindResult::Found) {
        addToTrail(here());
        setMoving(true);
    } else if (result != FindResult::NoRoute) {
        // It is there already, and whoever sent it waits to hear of its arrival.
        m_stopReportDue.reset();
        // setMoving ignores a state that doesn't change and cancels a report that is still due.
        // With the flag set and nothing due, it schedules the report even for a sprite that was
        // standing.
        m_moving = true;
        setMoving(false);
    }
}

void SpriteMover::MoveTo(const astar::Path& path)
{
    if (path.empty())
        return;
    // What remains of a found route must not be added behind the given path.
    m_cells.clear();
    // A path that begins where the present route ends prolongs it. Otherwise the sprite jumps to
    // its start, and setLocation drops the old waypoints. The first point is a joint and isn't
    // walked to.
    if (path.front() != (m_waypoints.empty() ? here() : m_waypoints.back()))
        setLocation(toWorld(path.front().x, path.front().y));
    m_waypoints.insert(m_waypoints.end(), path.begin() + 1, path.end());
    setMoving(true);
}

// Leaves m_moving as it is: the next tick finds no waypoints, ends the walk and sets the time of
// the report.
void SpriteMover::StopMove()
{
    addToTrail(here());
    m_cells.clear();
    m_waypoints.clear();
}

void SpriteMover::GetPath(astar::Path& path) const
{
    path.clear();
    if (m_waypoints.empty())
        return;
    const FPOINT start = logicLocation();
    path.push_back({start.x, start.y});
    path.insert(path.end(), m_waypoints.begin(), m_waypoints.end());
}

bool SpriteMover::InAttackRange(CPOINT target, int range, uint32_t mask)
{
    constexpr int kReachWithoutFinder = 60;

    if (!findsMap())
        return false;
    // Without a finder no line can be checked, so the range alone decides, whatever the distance.
    if (!engine().GetPathFinder())
        return range < kReachWithoutFinder;
    if (distance(toLogic(m_position), toLogic(target)) > range)
        return false;
    const CPOINT from = truncated(toLogic(m_position)), to = truncated(toLogic(target));
    return finder(mask)->grid.isLineClear(from.x, from.y, to.x, to.y);
}

// Walking

void SpriteMover::tick(int now, int delta)
{
    // After a pause of the whole game nobody should leap.
    constexpr int kLongestFrame = 1000, kUsualFrame = 33;

    if (m_stopReportDue && elapsedBetween(*m_stopReportDue, now) >= 0) {
        m_stopReportDue.reset();
        report(QZUSAT_MOVESTATE);
    }
    // At a speed of 0.16 a frame of 33 walks 5.28 logic pixels, and so does one of 1500; one of
    // 1000 still walks 160.
    if (m_waypoints.empty())
        setMoving(false);
    else if (!suspended)
        walk((delta > kLongestFrame ? kUsualFrame : delta) * speed);
}

void SpriteMover::walk(float way)
{
    while (!m_waypoints.empty()) {
        const astar::Point waypoint = m_waypoints.front();
        const FPOINT from = toLogic(m_position), to(waypoint.x, waypoint.y);
        m_heading = toWorld(waypoint.dx, waypoint.dy);
        const float length = distance(from, to);
        way -= length;
        // A waypoint at distance 0 is passed even with no way left, which also keeps the division
        // below from a length of 0.
        if (way <= 0 && length > 0) {
            // `way` is now minus what is missing to the waypoint. With 10 to go and 4 to spend it
            // is -6, so the sprite stops 0.6 of the stretch before the waypoint.
            const FPOINT reached = Lerpf(to, from, -way / length);
            m_position = toWorld(reached.x, reached.y);
            return;
        }
        m_position = toWorld(to.x, to.y);
        // The waypoint stays in the route, so the next tick tries again from the same spot.
        if (!findsMap())
            return;
        takeNextWaypoint();
    }
}

void SpriteMover::takeNextWaypoint()
{
    addToTrail(m_waypoints.front());
    m_waypoints.erase(m_waypoints.begin());
    if (const astar::PathFinder* paths = finder(moveMask))
        paths->smoothness2(here(), m_cells, smoothLimit(), m_waypoints);
    // Sent once the route is in order again. The loop in walk reads m_waypoints afresh afterwards,
    // so it takes up a route that the app has changed.
    report(QZUSAT_MOVEINFLEXION);
}

void SpriteMover::setMoving(bool moving)
{
    // A walk that goes on within this time is not seen to stop.
    constexpr int kStopDelay = 80;

    if (moving == m_moving)
        return;
    m_moving = moving;
    // A stop still waiting to be told is cancelled together with the new start: after a stop at
    // 1000, due at 1080, setting out at 1050 reports neither.
    if (m_stopReportDue)
        m_stopReportDue.reset();
    else if (moving)
        report(QZUSAT_MOVESTATE);
    else
        m_stopReportDue = engine().GetTick() + kStopDelay;
}

void SpriteMover::report(QZUSA_TYPE what)
{
    if (IApp* app = engine().GetApp())
        app->OnUpdateSpriteAction(&m_sprite, what);
}

// The trail

void SpriteMover::addToTrail(const astar::Point& point)
{
    if (m_keepsTrail && (m_trail.empty() || m_trail.back() != point))
        m_trail.push_back(point);
}

void SpriteMover::KeepMoveTrail(bool keep)
{
    m_keepsTrail = keep;
    if (!keep)
        m_trail.clear();
    // Gives a kept trail its starting point; when keeping was just switched off this adds nothing.
    addToTrail(here());
}

bool SpriteMover::TakeMoveTrail(astar::Path& trail)
{
    addToTrail(here());
    // A lone point makes no way yet, and an empty trail means that none is kept.
    if (m_trail.size() < 2)
        return false;
    // What was taken before ends where this starts.
    trail.insert(trail.end(), m_trail.begin() + (trail.empty() ? 0 : 1), m_trail.end());
    m_trail.assign(1, here());
    return true;
}

void SpriteMover::RenderPath() const
{
    constexpr QZCOLOR kMarkColor = 0x7FFFFF00, kTrailColor = 0xFFFFFFFF, kRouteColor = 0xFFFF0000;
    constexpr FRECT kMark(-4, -4, 4, 4);

    const CRECT view = engine().GetViewport();
    const auto drawJoined = [&](const astar::Path& points, QZCOLOR color) {
        std::optional<FPOINT> before;
        for (const astar::Point& point : points) {
            const FPOINT at = (toWorld(point.x, point.y) - CPOINT(view.left, view.top)) * engine().GetWorldScale();
            engine().GetRenderer()->DrawBox(kMark + at, kMarkColor, QZFILL_SOLID);
            if (before)
                engine().GetRenderer()->DrawLine(FRECT(before->x, before->y, at.x, at.y), color);
            before = at;
        }
    };

    // A copy, so that the present position can close the drawn line without entering the kept
    // trail.
    astar::Path points = m_trail;
    if (engine().GetConfigManager()->IsShowSpriteTrail() && !points.empty()) {
        points.push_back(here());
        drawJoined(points, kTrailColor);
    }
    if (engine().GetConfigManager()->IsShowSpritePath()) {
        GetPath(points);
        drawJoined(points, kRouteColor);
    }
}

} // namespace Lorivane
