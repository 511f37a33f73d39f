#pragma once

#include "engine/core/iapp.h"
#include "engine/world/isprite.h"

#include <optional>
#include <span>

namespace astar {
class PathFinder;
}

namespace Lorivane {

/// A sprite's position and facing, in world pixels, and its walk, in logic pixels. `ISprite` tells what the
/// operations do.
class SpriteMover {
public:
    explicit SpriteMover(ISprite& sprite) : m_sprite(sprite) { m_waypoints.reserve(kUsualWaypoints); }

    void setLocation(FPOINT position);
    CPOINT location() const;
    CPOINT logicLocation() const;
    void setLocationDirection(const astar::Point& point);

    void setDirection(QZDIRECTION direction);
    void face(CPOINT point) { turn(FPOINT(point) - m_position); }
    QZDIRECTION getDirection() const;
    FPOINT heading() const { return m_heading; }

    void MoveTo(CPOINT target, int range, const CPOINT* area);
    void MoveTo(const astar::Path& path);
    void StopMove();
    bool IsMoving() const { return m_moving; }
    std::span<const astar::Point> waypoints() const { return m_waypoints; }
    void GetPath(astar::Path& path) const;
    bool InAttackRange(CPOINT target, int range, uint32_t mask);

    void KeepMoveTrail(bool keep);
    bool IsKeepMoveTrail() const { return m_keepsTrail; }
    bool TakeMoveTrail(astar::Path& trail);

    void tick(int now, int delta);
    void RenderPath() const;

    float speed = 0.16f;
    bool suspended = false;
    bool onlyDiagonals = false;
    bool isActor = false;
    uint32_t moveMask = 0;

private:
    /// So that setting out allocates nothing.
    static constexpr size_t kUsualWaypoints = 16;

    EngineBase& engine() const { return *m_sprite.GetEngineBase(); }
    /// Lets the path finder search the map that this sprite is on. A world without one cannot be walked in; an engine
    /// without a world can.
    bool findsMap() const;
    /// Set to this sprite's mask; null when the engine has none.
    astar::PathFinder* finder(uint32_t mask) const;
    int smoothLimit() const;
    /// Position and facing in logic pixels.
    astar::Point here() const;

    void turn(FPOINT heading);
    void walk(float way);
    void takeNextWaypoint();
    void setMoving(bool moving);
    void addToTrail(const astar::Point& point);
    void report(QZUSA_TYPE what);

    ISprite& m_sprite;
    FPOINT m_position;
    FPOINT m_heading{0, 1};
    astar::Cells m_cells; ///< The rest of the route, still to be turned into waypoints.
    astar::Path m_waypoints;
    astar::Path m_trail;
    bool m_moving = false;
    bool m_keepsTrail = false;
    std::optional<int> m_stopReportDue;
};

} // namespace Lorivane
