/*
 * Brings the character to an NPC, asks the server for the visit, and leads the character back to
 * its team. Whom to visit is kept in m_errand while a walk or a flight lasts; m_flightMap, when
 * not 0, marks the errand as that of a flight to that map. A visit out of reach becomes a walk
 * through ActiveMoveTo, and HandleVisiteNpc takes the errand up again on arrival. askToVisit
 * clears both fields before it sends.
 */
#include "app/session/send.h"
#include "config/texts.h"
#include "game/battle/battle.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/data/role_data.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/social/chat/chat.h"
#include "game/social/team/team.h"
#include "protocol/battle.h"
#include "protocol/instancezone.h"
#include "protocol/move.h"
#include "protocol/npc.h"
#include "protocol/specialquest.h"
#include "protocol/task.h"
#include "protocol/team.h"

namespace {

namespace gsp = kestal::gsp;

/// What an NPC may answer to a visit. Scripts take some of it, and a battle holds some back.
constexpr uint32_t kVisitAnswers[] = {gsp::npc::SVisitNpc::PROTOCOL_TYPE,
                                      gsp::npc::SVisitNpcContainChatMsg::PROTOCOL_TYPE,
                                      gsp::task::SRequestFossick::PROTOCOL_TYPE,
                                      gsp::specialquest::SSendSchoolQuestMsg::PROTOCOL_TYPE,
                                      gsp::instancezone::enchou::SEnterEnChouZone::PROTOCOL_TYPE,
                                      gsp::battle::SSendBattleStart::PROTOCOL_TYPE};

constexpr int kTalkingCells = 12;
constexpr int kGatheringCells = 19;
constexpr int kGatheringEffect = 10299;
/// In place of an NPC: the walk leads to where a quest's item is used.
constexpr int kQuestItemPlace = 10499;
constexpr float kTeamReach = 64;
constexpr int kCannotReachTeamTip = 143867;

int cellsBetween(const CSceneObject& a, const CSceneObject& b)
{
    return CGameScene::GetGridDistanceByPixel(a.GetLocation(), b.GetLocation());
}

} // namespace

// Returns true when the visit was asked for, but also when the NPC is too far away and no walk to
// it could begin. False covers a walk under way as well as an NPC that can't be visited.
bool CMainCharacter::OnVisitNpc(CNpc* npc)
{
    if (!npc || !npc->IsVisiable())
        return false;
    if (npc->GetNpcTypeID() == CNpc::kGathered) {
        // Ids of 0 or less are turned down before the effect plays, since askToVisit would send
        // nothing for them.
        if (npc->IsCooling() || npc->GetID() <= 0)
            return false;
        npc->PlayEffect(VARQ_UTILS::GetEffectPath(kGatheringEffect), false, true, false);
        askToVisit(*npc);
        return true;
    }
    if (cellsBetween(*npc, *this) > kTalkingCells)
        return !approach(*npc);

    GetMainRoleDataManager()->lastVisitedNpc = npc->GetID();
    askToVisit(*npc);
    TurnTo(npc);
    // Sent after TurnTo, so that the server gets the direction the character now faces.
    sendWith(&gsp::move::CRoleTurn::dir, GetDirection());
    return true;
}

bool CMainCharacter::OnVisitFossickNpc(CNpc* npc)
{
    if (!npc || npc->GetNpcTypeID() != CNpc::kGathered)
        return false;
    // The reach is 19 cells here against 12 for talking, and a cooling NPC is still walked to when
    // it lies beyond that.
    if (cellsBetween(*npc, *this) > kGatheringCells)
        return !approach(*npc);
    if (npc->IsCooling())
        return false;
    GetMainRoleDataManager()->lastVisitedNpc = npc->GetID();
    askToVisit(*npc);
    return true;
}

bool CMainCharacter::approach(CNpc& npc)
{
    const CPOINT beside = npc.GetRandomVisitPosition();
    // The `true` drops the errand when the walk fails. Otherwise ActiveMoveTo would call
    // HandleVisiteNpc, which would come back here by way of OnVisitNpc without end.
    return ActiveMoveTo(beside, npc.GetNpcBaseID(), true, npc.GetID());
}

void CMainCharacter::askToVisit(CNpc& npc)
{
    // Cleared first, so that a later arrival doesn't repeat the visit.
    m_errand = {};
    m_flightMap = 0;
    if (npc.GetID() <= 0)
        return;
    // An eager hand taps the same one again, whose menu would come back over what was chosen from it.
    if (std::exchange(m_askedNpc, npc.GetID()) != npc.GetID())
        m_visitRequest.answered();
    m_visitRequest.sendWith(&gsp::npc::CVisitNpc::npckey, npc.GetID());
}

// Call it with the type of an incoming message; one that is among kVisitAnswers ends the wait of
// m_visitRequest.
void CMainCharacter::noteMessage(uint32_t type)
{
    if (std::ranges::find(kVisitAnswers, type) != std::end(kVisitAnswers))
        m_visitRequest.answered();
}

CNpc* CMainCharacter::npcToVisit() const
{
    // A key, when there is one, decides alone: if its NPC is not in the scene, the base id is not
    // tried.
    return m_errand.npcKey != 0 ? sceneNpc(m_errand.npcKey) : sceneNpcOfBase(m_errand.npcBaseId);
}

void CMainCharacter::HandleVisiteNpc()
{
    CNpc* npc = npcToVisit();
    const bool usesQuestItem = m_errand.npcBaseId == kQuestItemPlace;
    // A cut-scene may hide whom the flight was for.
    const bool isInView = usesQuestItem || (npc && npc->IsVisiable());
    // With m_flightMap 12 the errand waits while the current map is 7, and also on map 12 until
    // the NPC is in view. OnNpcsInView then tries again.
    const bool isStillFlying = m_flightMap != 0 && (m_flightMap != currentMapId() || !isInView);
    if (isStillFlying)
        return;
    m_flightMap = 0;
    // Taken out before it is acted on, because OnVisitNpc may start a walk that stores a new
    // errand.
    const Errand errand = std::exchange(m_errand, {});
    if (errand.item != 0)
        pickUp(errand.item);
    if (isInBattle()) // nobody expects it any more afterwards, and it may have been to those who were fought
        return;
    // At a quest item's place a visit is tried only if no quest took the item; npc may be null,
    // which OnVisitNpc turns down.
    if (!(usesQuestItem && GetTaskManager()->CheckUseItemQuest()))
        OnVisitNpc(npc);
}

void CMainCharacter::dropErrand()
{
    m_untilErrandIsOver = 0;
    // The errand of a flight outlives the end of a walk, as it is meant for the map to come.
    if (m_flightMap == 0)
        m_errand = {};
}

void CMainCharacter::forgetFlight()
{
    GetScene()->SetPacingAfterMapChange(false);
    // Leaves the errand of a walk alone: ActiveMoveTo calls this before it knows whether the new
    // walk is allowed, and a refused one must not rob the present walk of its purpose.
    if (std::exchange(m_flightMap, 0) != 0)
        m_errand = {};
}

void CMainCharacter::OnNpcsInView()
{
    if (m_flightMap == currentMapId())
        HandleVisiteNpc();
}

void CMainCharacter::RemoveLastSelectedNpc()
{
    if (CNpc* npc = sceneNpc(std::exchange(m_selectedNpc, 0)))
        npc->RemoveVisitEffect();
}

// `x` and `y` are cells. On the present map nothing flies: the NPCs are visited if the character
// is less than 13 cells from there.
void CMainCharacter::FlyToPos(int map, int x, int y, int npcBaseId, int64_t npcKey, bool patrol)
{
    if (map == currentMapId()) {
        if (Lorivane::distance(GetGridLocation(), CPOINT(x, y)) >= kTalkingCells + 1)
            return;
        CNpc* byKey = sceneNpc(npcKey);
        // When base id and key lead to different NPCs, both are visited, the one of the key last;
        // when they lead to the same, it is visited once.
        if (CNpc* byRow = sceneNpcOfBase(npcBaseId); byRow != byKey)
            OnVisitNpc(byRow);
        OnVisitNpc(byKey);
    } else if (!GetScene()->isOnJumpMapState()) {
        patrol ? Send(gsp::specialquest::CReqGotoPatrol()) : Send(gsp::task::CReqGoto(map, x, y));
        m_errand = {npcBaseId, npcKey};
        m_flightMap = map;
    }
}

void CMainCharacter::FlyOrWarkToPos(int map, int x, int y, int npcBaseId)
{
    // The walker wants logic units, while FlyToPos takes the cells as they came.
    const CPOINT place = game::cornerOfCell(x, y);
    if (map == currentMapId())
        m_walker.SetTarget(place.x, place.y, map, npcBaseId);
    else
        FlyToPos(map, x, y, npcBaseId);
}

void CMainCharacter::HandleReturnTeam(bool tipOnly)
{
    // Acts on the map where the walker's target lies, and not on a walk that has a route of its
    // own.
    if (!m_walker.IsReturningToTeam() || m_walker.HasRoute() || m_walker.GetTargetMap() != currentMapId())
        return;
    CPOINT goal = m_walker.GetTarget();
    int map = currentMapId();
    // The leader may have moved since the walk began. The figure in view comes first, then the
    // team's record, which may name another map, and last the walker's old target.
    if (const CCharacter* inView = leaderInView()) {
        goal = inView->GetLogicLocation();
    } else if (const stTeamMember* leader = teamLeader()) {
        goal = leader->ptLogicLocation;
        map = leader->iMapID;
    }

    if (map == currentMapId() && IsWithinReachOfTeam(goal))
        RejoinTeamAt(goal);
    else if (tipOnly)
        ChatTip(kCannotReachTeamTip);
    else
        m_walker.SetTarget(goal.x, goal.y, map, 0, CMapWalker::kPlain, true);
}

CCharacter* CMainCharacter::leaderInView() const
{
    return teamLeader() ? sceneCharacter(teamLeader()->id) : GetTeamLeader();
}

bool CMainCharacter::IsWithinReachOfTeam(CPOINT leader) const
{
    return Lorivane::distance(GetLogicLocation(), leader) <= kTeamReach;
}

void CMainCharacter::RejoinTeamAt(CPOINT place)
{
    const CCharacter* leader = leaderInView();
    // Being near is not enough: the place must belong to the same area, and a leader in view must
    // be on the same level. Without one in view, the levels are not compared.
    if (GetScene()->IsTheSameArea(GetLogicLocation(), place, IsInHighLevel()) &&
        (!leader || leader->IsInHighLevel() == IsInHighLevel()))
        Send(gsp::team::CAbsentReturnTeam());
    else
        ChatTip(kCannotReachTeamTip);
}
