/*
 * Leads the hero to a target that may lie on another map. SetTarget chooses a route and stores it
 * in m_walk, and CrossGoTo walks one leg of it: to the target on this map, or else to the link
 * that leads onward. The scene calls CrossGoTo again on the new map. Links come from BuildMapPath,
 * which must run before a walk can leave a map, and only direct ones are known. ClearGoTo ends a
 * walk and may start the pacing that was to follow it.
 */
#include "game/scene/hero/map_walker.h"

#include "base/random.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "xmlio/file_reader.h"

using game::kCell;
using Lorivane::CPOINT;

namespace {

constexpr int kLastLevelWithCoachman = 29;
constexpr int kLastLevelWithSchoolRoute = 154;
constexpr int kNearTransportCells = 9;
constexpr int kLinan = CGameScene::kLinanMap;

CMapWalker::Kind routeOf(int kind, int map)
{
    using enum CMapWalker::Kind;
    const bool inLinan = map == kLinan || CGameScene::IsInLinanNeijingMap(map);
    switch (kind) {
    // Up to level 154 the school route is granted for any map, above that only for kLinan and its
    // inner maps. At level 155 a target elsewhere gives a plain walk.
    case kSchoolRoute: return mainRoleLevel() <= kLastLevelWithSchoolRoute || inLinan ? kSchoolRoute : kPlain;
    case kByCoachman: return mainRoleLevel() <= kLastLevelWithCoachman ? kByCoachman : kPlain;
    case kThroughLinan: return kThroughLinan;
    default: return kPlain;
    }
}

} // namespace

bool CMapWalker::SetTarget(int x, int y, int map, int npcBaseId, int kind, bool returnToTeam, bool, int64_t npcKey)
{
    if (!m_hero.CanActiveMoveTo())
        return false;
    // A walk to an NPC must not be taken for the stretch to pace on.
    if (npcBaseId != 0)
        m_hero.ClearReadyToPacing();
    // Noted before the route is examined, so that ClearGoTo can start the pacing even if the
    // target map can't be reached.
    m_pacesAfterArrival = kind == kThenPace;
    if (returnToTeam && isAlreadyReturning({x, y}, map))
        return false;

    const Kind route = routeOf(kind, map);
    if (route != kThroughLinan && !CanGoTo(map)) {
        ClearGoTo(true); // who was to patrol there does it here
        return false;
    }
    m_hero.AddAutoWalkingEffect();
    // On the way through kLinan, map holds that city and finalMap the real goal; on other routes
    // finalMap is 0, which IsOnLastLeg relies on. For an NPC the target is a random place near the
    // point given, not the point itself.
    m_walk = {.active = true,
              .returnsToTeam = returnToTeam,
              .route = route,
              .map = route == kThroughLinan ? kLinan : map,
              .finalMap = route == kThroughLinan ? map : 0,
              .target = npcBaseId != 0 ? CGameScene::GetNearByPosPreferY({x, y}, 1 + base::randomBelow(3), false)
                                       : CPOINT(x, y),
              .npcBaseId = npcBaseId,
              .npcKey = npcKey};
    return CrossGoTo();
}

bool CMapWalker::isAlreadyReturning(CPOINT to, int map)
{
    if (!m_walk.returnsToTeam)
        return false;
    // Still on another map, it is the same return if the walk already heads for the map asked for.
    if (m_walk.map != currentMapId())
        return m_walk.map == map;
    // Being near is not enough: both points must lie in the same area. Otherwise the answer is
    // false and SetTarget plans the walk anew.
    if (!m_hero.IsWithinReachOfTeam(to) ||
        !GetScene()->IsTheSameArea(m_hero.GetLogicLocation(), to, m_hero.IsInHighLevel()))
        return false;
    if (m_hero.leaderInView())
        m_hero.RejoinTeamAt(to);
    return true;
}

bool CMapWalker::CrossGoTo()
{
    if (!m_walk.active)
        return false;
    const CGameScene& scene = *GetScene();
    // Walks to an NPC whose place the scene looks up. An id of 0 means that there is none, and no
    // walk begins.
    const auto visitPlaced = [&](int (game::SceneMap::*find)(CPOINT&) const) {
        CPOINT place;
        const int npc = (scene.*find)(place);
        return npc != 0 && walkTo(place, npc);
    };

    if (m_walk.route == kThroughLinan)
        return scene.IsInLinanMap() ? visitPlaced(&CGameScene::GetFamilyManagerPosition) : walkToLink(kLinan);
    if (m_walk.route == kByCoachman && scene.IsInLinanMap())
        return visitPlaced(&CGameScene::GetLinanChefuPosition);
    // The coachman's route is kept on the inner maps, from which a leg to kLinan can still reach
    // him. Anywhere else it becomes a plain walk for good, as does the school route.
    if (m_walk.route != kByCoachman || !scene.IsInLinanNeijingMap())
        m_walk.route = kPlain;
    return m_walk.map == scene.GetMapID() ? walkTo(m_walk.target, m_walk.npcBaseId, m_walk.npcKey)
                                          : walkToLink(m_walk.map);
}

bool CMapWalker::walkTo(CPOINT point, int npcBaseId, int64_t npcKey)
{
    m_walk.lastPoint = point;
    // The hero may arrive and end the walk within this call, which is why m_walk is looked at
    // again below.
    const bool setsOut = m_hero.ActiveMoveTo(point, npcBaseId, false, npcKey);
    if (!m_walk.active)
        ClearGoTo(true); // he is there already
    return setsOut;
}

bool CMapWalker::walkToLink(int map)
{
    if (const auto link = linkTo(map))
        return walkTo(*link);
    // With no direct link the walk is given up, but a wish to pace stays noted, since only
    // ClearGoTo(true) uses it up.
    ClearGoTo(false);
    return false;
}

void CMapWalker::ClearGoTo(bool resumePacing)
{
    m_walk = {};
    m_hero.RemoveAutoWalkingEffect();
    // The wish is cleared as it is read, so one request starts pacing once. With resumePacing
    // false it is not touched.
    if (resumePacing && std::exchange(m_pacesAfterArrival, false))
        m_hero.SetRandomPacing();
}

bool CMapWalker::IsOnLastLeg() const
{
    return m_walk.map == currentMapId() && m_walk.finalMap == 0;
}

bool CMapWalker::CanGoTo(int map) const
{
    return map == currentMapId() || linkTo(map);
}

bool CMapWalker::CheckTarget(int x, int y, int map) const
{
    const auto [first, last] = m_transportPoints.equal_range(map);
    return std::any_of(first, last, [&](const auto& point) {
        // Links are stored in cells, so the point is divided by kCell first. A distance of exactly
        // 9 still counts as near, and a map without links gives false.
        return game::axisDistance(point.second, {x / kCell, y / kCell}) <= kNearTransportCells;
    });
}

CPOINT CMapWalker::GetFactionMapTranspotLoc() const
{
    return linkTo(kLinan).value_or(CPOINT());
}

std::optional<CPOINT> CMapWalker::linkTo(int map) const
{
    const auto link = m_links.find({currentMapId(), map});
    // The stored cell becomes a point in logic units, as the hero's walks need it.
    return link != m_links.end() ? std::optional(game::cornerOfCell(link->second.x, link->second.y)) : std::nullopt;
}

void CMapWalker::BuildMapPath()
{
    m_links.clear();
    m_transportPoints.clear();
    XMLIO::CFileReader file;
    file.OpenFile(L"/config/paths.xml");
    for (const XMLIO::CINode link : file.GetRootNode().children()) {
        if (!link.isElement())
            continue;
        const int from = link.GetIntAttribute(L"sourceMapID");
        const CPOINT cell(link.GetIntAttribute(L"xPos"), link.GetIntAttribute(L"yPos"));
        // A later link between the same two maps replaces the earlier one here, while
        // m_transportPoints keeps both, so CheckTarget knows each of them.
        m_links[{from, link.GetIntAttribute(L"destMapID")}] = cell;
        m_transportPoints.emplace(from, cell);
    }
}
