#pragma once

#include "engine/base/geometry.h"
#include "engine/world/path/point.h"

#include <vector>

namespace game {

/// Tells the server of the player's walk: each stretch before it is walked, and the nodes that have been reached.
/// Where `reported` is false, it only keeps count.
class WalkReports {
public:
    using CPOINT = Lorivane::CPOINT;

    /// `route` begins with the walker's position.
    void begin(const astar::Path& route, CPOINT start, bool reported);
    void reachNode(CPOINT position, bool reported);
    void stop(CPOINT position, bool reported);
    /// Twice a second, while there is something to tell.
    void tick(int delta, CPOINT position, bool moving, bool reported);
    void dropRoute() { m_ahead.clear(); }
    /// The server has put the player somewhere else.
    void reset();

    bool hasNodesAhead() const { return !m_ahead.empty(); }
    bool leadsTo(CPOINT end) const { return hasNodesAhead() && m_ahead.front() == end; }

private:
    static constexpr int kCheckMs = 500;

    void announceStretch(CPOINT from, CPOINT position);

    std::vector<CPOINT> m_ahead; ///< the next one last
    std::vector<CPOINT> m_reached;
    CPOINT m_stretchEnd;
    int m_untilCheck = kCheckMs;
};

} // namespace game
