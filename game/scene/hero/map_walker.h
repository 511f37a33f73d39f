#pragma once

#include "game/scene/map/coordinates.h"

#include <map>
#include <optional>

class CMainCharacter;

/// Leads the main character to a point or an NPC, also on a neighbouring map: there by way of the transport point,
/// at which the server changes the map. Points are in logic units.
class CMapWalker {
public:
    using CPOINT = Lorivane::CPOINT;

    enum Kind { kPlain, kSchoolRoute, kByCoachman, kThroughLinan, kThenPace };

    explicit CMapWalker(CMainCharacter& hero) : m_hero(hero) { BuildMapPath(); }

    /// `npcBaseId` and `npcKey` tell whom to visit there; `kind` is a `Kind`. False when no walk has begun.
    bool SetTarget(int x, int y, int map, int npcBaseId = 0, int kind = kPlain, bool returnToTeam = false, bool = true,
                   int64_t npcKey = 0);
    /// Walks the next leg.
    bool CrossGoTo();
    /// Forgets the target; the character goes on to the end of its leg.
    void ClearGoTo(bool resumePacing = false);

    bool IsActive() const { return m_walk.active; }
    bool IsReturningToTeam() const { return m_walk.returnsToTeam; }
    int GetTargetMap() const { return m_walk.map; }
    CPOINT GetTarget() const { return m_walk.target; }
    /// The end of the present leg.
    CPOINT GetLastPoint() const { return m_walk.lastPoint; }
    /// The target lies on this map, and no further one is to come.
    bool IsOnLastLeg() const;
    bool HasRoute() const { return m_walk.route != kPlain; }

    bool CanGoTo(int map) const;
    /// Whether a transport point of that map is near.
    bool CheckTarget(int x, int y, int map) const;
    // (0, 0) without a link.
    CPOINT GetTranspotLoc() const { return linkTo(m_walk.map).value_or(CPOINT()); }
    CPOINT GetFactionMapTranspotLoc() const;
    void BuildMapPath();

private:
    struct Walk {
        bool active = false;
        bool returnsToTeam = false;
        Kind route = kPlain;
        int map = 0;
        int finalMap = 0;
        CPOINT target = game::kNowhere;
        CPOINT lastPoint = game::kNowhere;
        int npcBaseId = 0;
        int64_t npcKey = 0;
    };

    std::optional<CPOINT> linkTo(int map) const;
    bool isAlreadyReturning(CPOINT to, int map);
    bool walkTo(CPOINT point, int npcBaseId = 0, int64_t npcKey = 0);
    bool walkToLink(int map);

    CMainCharacter& m_hero;
    Walk m_walk;
    bool m_pacesAfterArrival = false;
    // In cells.
    std::map<std::pair<int, int>, CPOINT> m_links; ///< by the map they stand on and the one they lead to
    std::multimap<int, CPOINT> m_transportPoints;
};
