/*
 * Plans, starts, interrupts and ends the main character's walks. ActiveMoveTo is for walks with an
 * errand and checks the team's rules; MoveTo finds a reachable target, sets the sprite going and
 * hands its route to m_reports. Node notices come back through UpdateAction to onNodeReached, and
 * the end of the path leads to onArrival, which settles the errand, the return to the team and the
 * pacing. m_lastTarget outlives the walk, so that ContinueMove can take it up again after the
 * server has moved the character.
 */
#include "app/session/send.h"
#include "base/random.h"
#include "engine/core/iapp.h"
#include "game/battle/battle.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map/positions.h"
#include "game/social/chat/chat.h"
#include "game/social/team/team_records.h"
#include "protocol/move.h"

using game::axisDistance;
using game::kCell;
using Lorivane::CPOINT;

namespace {

constexpr int kMemberIsBusyTip = 141778;
constexpr int kLeaveTeamFirstTip = 144948;
/// Walks to this one end beside it.
constexpr int kPlaceToStandBy = 10498;
constexpr int kAutoWalkingEffect = 10264;
/// After a battle, on a bad line.
constexpr int kCorrectionComesMs = 6000;

/// The first point that passes, cell by cell from `target` back towards `origin`.
template <class Test>
std::optional<CPOINT> searchBack(CPOINT target, CPOINT origin, Test passes)
{
    const CPOINT way = origin - target, step(way.x > 0 ? kCell : -kCell, way.y > 0 ? kCell : -kCell);
    // A ring holds the points whose steps along both axes add up to its number: ring 2 tries (0,
    // 2), (1, 1) and (2, 0) cells from the target. The target itself is not tried, and with less
    // than a cell between the two points nothing is found.
    for (int ring = 1; ring <= (std::abs(way.x) + std::abs(way.y)) / kCell; ++ring) {
        for (int across = 0; across <= ring; ++across) {
            if (const CPOINT point = target + CPOINT(across * step.x, (ring - across) * step.y); passes(point))
                return point;
        }
    }
    return {};
}

/// The point itself, or one within half a cell of it.
std::optional<CPOINT> freePointAt(CPOINT point, int mask)
{
    constexpr CPOINT kAround[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};
    for (int ring = 0; ring <= kCell / 2; ++ring) {
        for (const CPOINT way : kAround) {
            if (const CPOINT near = point + CPOINT(way.x * ring, way.y * ring); !CGameScene::IsMoveBlock(near, mask))
                return near;
        }
    }
    return {};
}

} // namespace

bool CMainCharacter::CanActiveMoveTo()
{
    // Who is in no team, or absent from it, walks freely; a member present in the team may not,
    // and a leader must wait for busy members found in the scene.
    if (!IsOnTeam() || GetTeamState() == eTeamMemberAbsent)
        return true;
    if (!IsTeamLeader()) {
        ShowTip(kLeaveTeamFirstTip);
        return false;
    }
    for (int index = 2; index <= stCharacterData::kLastIndex; ++index) {
        const CCharacter* member = GetScene()->FindCharacterByTeamIDandIndex(GetTeamID(), index);
        if (member && member->IsSetCharacterState(eCharacterStateSecondMark)) {
            ChatTip(kMemberIsBusyTip);
            return false;
        }
    }
    return true;
}

bool CMainCharacter::ActiveMoveTo(CPOINT point, int npcBaseId, bool clearOnFailure, int64_t npcKey)
{
    forgetFlight();
    if (!CanActiveMoveTo()) {
        m_walker.ClearGoTo(false);
        return false;
    }
    if (npcBaseId == kPlaceToStandBy)
        point = CGameScene::GetNearByPosPreferY(point, 1 + base::randomBelow(3), false);
    // Stored before MoveTo, since on failure HandleVisiteNpc below acts on it from where the
    // character stands.
    m_errand = {npcBaseId, npcKey};
    m_untilErrandIsOver = 0;
    m_freeMoving = false;

    if (MoveTo(point, true)) {
        notePacingWalk();
        return true;
    }
    // The caller then wants no visit from here; approach() relies on this.
    if (clearOnFailure) {
        m_errand = {};
        return false;
    }
    HandleVisiteNpc();
    HandleReturnTeam(true);
    // Who can't walk now isn't set off by a correction later.
    if (m_walker.IsOnLastLeg() || !CanMove())
        m_walker.ClearGoTo(false);
    return false;
}

// Moves `start` to a free point within half a cell, and returns the target or the first fitting
// point on the way back from it. Empty when there is none, or when the free point nearest to a
// blocked target is less than a cell from the start.
std::optional<CPOINT> CMainCharacter::reachableTarget(CPOINT target, CPOINT& start)
{
    const CGameScene& scene = *GetScene();
    const int mask = GetMoveMask();
    const auto isFree = [mask](CPOINT point) { return !CGameScene::IsMoveBlock(point, mask); };

    if (!isFree(target)) {
        const auto free = searchBack(target, start, isFree);
        if (!free || axisDistance(*free, start) < kCell)
            return {};
        target = *free;
    }
    const auto freeStart = freePointAt(start, mask);
    if (!freeStart)
        return {};
    start = *freeStart;

    const auto isOnOwnIsland = [&](CPOINT point) { return scene.IsTheSameArea(start, point, IsInHighLevel()); };
    if (isOnOwnIsland(target))
        return target;
    // Searches on from the free point found above, this time for one that is also in the walker's
    // own area.
    return searchBack(target, start, [&](CPOINT point) { return isFree(point) && isOnOwnIsland(point); });
}

bool CMainCharacter::MoveTo(CPOINT wish, bool fromPacing)
{
    wish = CGameScene::insideMap(wish);
    // While moving freely, a wish less than two cells from the last target is dropped and the
    // present walk goes on.
    if (m_freeMoving && axisDistance(wish, m_lastTarget) < 2 * kCell)
        return false;
    // A jump takes the wish as it is, without a search or a report, and leaves m_lastTarget alone.
    if (IsJump())
        return CCharacter::MoveTo(wish);
    m_arrivedInBattle = false;
    CPOINT start = GetLogicLocation();
    const std::optional<CPOINT> target = reachableTarget(wish, start);
    if (!target || !CanMove() || !CCharacter::MoveTo(*target))
        return false;

    astar::Path route;
    GetPath(route);
    // A sprite that finds no way goes on as before.
    const CPOINT end =
        route.empty() ? GetLogicLocation() : CPOINT(std::lround(route.back().x), std::lround(route.back().y));
    // The route may still be the old one. If it ends over a cell from the target and m_reports
    // already leads to that same end, no new walk has begun. A new route that merely falls short
    // is accepted.
    if (axisDistance(end, *target) > kCell && (route.empty() || m_reports.leadsTo(end)))
        return false;

    // Must come before m_lastTarget is replaced. Pacing from A to B has A in m_pacingEnd; the walk
    // back to A puts B there. ContinueMove passes false, as repeating the walk to B would
    // otherwise make B both ends.
    if (m_moveState == ePacingMove && fromPacing)
        m_pacingEnd = m_lastTarget;
    else if (m_readyToPace)
        m_pacingEnd = start;
    m_lastTarget = *target;
    m_lastBeginning = start;
    // Already at the target, near enough: there is nothing to walk, though the target has been
    // noted.
    if (route.empty()) {
        m_reports.stop(GetLogicLocation(), reportsSteps());
        return false;
    }
    m_reports.begin(route, start, !isLed() && m_announcesWalks);
    EventCharacterMove.Bingo();
    return true;
}

void CMainCharacter::StopMove()
{
    m_reports.stop(GetLogicLocation(), reportsSteps());
    CCharacter::StopMove();
}

void CMainCharacter::Halt()
{
    StopMove();
    ResetLastMoveTarget();
    dropErrand();
}

void CMainCharacter::ForgetWalk()
{
    // Before StopMove, which then finds no nodes ahead and reports no stop to the server. Halt, in
    // contrast, does report it.
    m_reports.reset();
    dropErrand();
    m_arrivedInBattle = false;
    StopMove();
}

void CMainCharacter::UpdateAction(Lorivane::QZUSA_TYPE notice)
{
    if (notice == Lorivane::QZUSAT_MOVEINFLEXION)
        onNodeReached();
    else
        CCharacter::UpdateAction(notice);
}

void CMainCharacter::onNodeReached()
{
    // First: at the end of the route the character stops, and that is no walk cut short.
    m_reports.reachNode(GetLogicLocation(), reportsSteps());
    if (!hasPath())
        m_reports.dropRoute();
    CCharacter::UpdateAction(Lorivane::QZUSAT_MOVEINFLEXION);
    if (!hasPath())
        onArrival();
    else if (m_flightMap != 0)
        HandleVisiteNpc();
}

void CMainCharacter::onArrival()
{
    HandleEnterOrLeavePVPArea();
    if (!isLed()) {
        // HandleVisiteNpc drops the errand during a battle, so a copy is kept for six seconds, in
        // which ContinueMove can restore it. The errand of a flight is not copied.
        if (isInBattle() && m_flightMap == 0) {
            // The server may put the player back afterwards, who then walks here once more.
            m_cutOffErrand = m_errand;
            m_untilErrandIsOver = kCorrectionComesMs;
        }
        HandleVisiteNpc();
        HandleReturnTeam(false);
        checkAreaQuest();
    }
    // During a battle pacing and the walker's last leg stay as they are until OnBattleEnd.
    m_arrivedInBattle = isInBattle();
    if (!m_arrivedInBattle)
        paceOnOrRest();
}

void CMainCharacter::paceOnOrRest()
{
    // Read before RunPacingEvent, which may give the character a path of its own. A path at this
    // point means that HandleReturnTeam has set out after the leader again, and its target must
    // not be cleared.
    const bool chasesTeam = m_walker.IsReturningToTeam() && hasPath();
    RunPacingEvent();
    if (m_walker.IsOnLastLeg() && !chasesTeam)
        m_walker.ClearGoTo(true);
}

void CMainCharacter::OnBattleEnd()
{
    // With a path the character is walking again, and that walk's own arrival will do this.
    if (std::exchange(m_arrivedInBattle, false) && !hasPath())
        paceOnOrRest();
}

void CMainCharacter::onFollowingSetOut()
{
    m_reports.reset();
    EventCharacterMove.Bingo();
}

void CMainCharacter::onDrawnBackTo(CPOINT point)
{
    m_reports.reset();
    // With both at the point, ContinueMove takes the character as arrived and doesn't walk back to
    // the old target.
    m_lastBeginning = m_lastTarget = point;
}

void CMainCharacter::DrawBackByService(CPOINT point)
{
    SetLogicLocation(freePointAt(point, GetMoveMask()).value_or(point));
    // Needed before ContinueMove: a new route to the same end, if that lies over a cell short of
    // the target, would be taken for the old one in MoveTo. Unlike reset(), this keeps the reached
    // nodes for the next report.
    m_reports.dropRoute();
    ContinueMove();
}

// Takes up what was interrupted: the walker's leg first, else the walk to m_lastTarget. Less than
// two units from it counts as arrived, and so does having no target.
void CMainCharacter::ContinueMove()
{
    if (isLed())
        return;
    if (m_walker.IsActive()) {
        m_walker.CrossGoTo();
        return;
    }
    const bool arrived = m_lastTarget == game::kNowhere || Lorivane::distance(GetLogicLocation(), m_lastTarget) < 2;
    if (!arrived && MoveTo(m_lastTarget, false)) {
        // The time is used up here, so the errand is restored once at most, and only when the walk
        // has really begun again.
        if (std::exchange(m_untilErrandIsOver, 0) > 0)
            m_errand = m_cutOffErrand;
        return;
    }
    // Arrived, or unable to walk: the errand is tried from here, while pacing goes on only after
    // an arrival.
    HandleVisiteNpc();
    HandleReturnTeam(!arrived);
    if (arrived)
        RunPacingEvent();
}

void CMainCharacter::RelocateMainRolePos()
{
    kestal::gsp::move::CRelocateRolePos answer;
    answer.sceneid = GetScene()->GetSceneID();
    answer.pos = game::posOf(landingPoint());
    answer.highlevel = IsInHighLevel();
    Send(answer);
}

// m_autoWalkingEffect stands for the effect until RemoveAutoWalkingEffect; SetMoveState calls that
// when pacing is chosen, so that the two effects don't show together.
void CMainCharacter::AddAutoWalkingEffect()
{
    showEffect(m_autoWalkingEffect, kAutoWalkingEffect, true);
}

void CMainCharacter::RemoveAutoWalkingEffect()
{
    showEffect(m_autoWalkingEffect, kAutoWalkingEffect, false);
}
