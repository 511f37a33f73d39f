// What the team means for the characters on the map.

#include "app/session/send.h"
#include "game/battle/battle.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/social/team/team_manager.h"
#include "protocol/team.h"

// False also means that there is no single partner or that the partner is not in the scene, so it
// does not prove that both have the same sex.
bool CTeamManager::IsTwoMemberDifferentSex() const
{
    const CCharacter* other = partner() ? sceneCharacter(partner()->id) : nullptr;
    return other && other->GetSex() != GetMainCharacter()->GetSex();
}

void CTeamManager::showOnlyTeamMates()
{
    if (GetScene()->IsShieldCharacter())
        GetScene()->applyHidingRules();
}

// Chooses one of three ways back. A leader in view and within reach is rejoined on the spot, a
// leader in another scene needs the server, and otherwise the hero walks there.
void CTeamManager::returnToLeader()
{
    const auto hero = GetMainCharacter();
    const stTeamMember* leader = GetTeamLeader();
    if (!leader)
        return;
    const CCharacter* inView = sceneCharacter(leader->id);
    // A visible character's own location is preferred, and the last place recorded for the leader
    // serves when he is out of view.
    const Lorivane::CPOINT place = inView ? inView->GetLogicLocation() : leader->ptLogicLocation;
    if (inView && hero->IsWithinReachOfTeam(place))
        hero->RejoinTeamAt(place);
    else if (leader->iSceneID != GetScene()->GetSceneID())
        sendWith(&kestal::gsp::team::CAbsentReturnTeam::absent, false);
    else
        hero->GetMapWalker().SetTarget(place.x, place.y, leader->iMapID, 0, CMapWalker::kPlain, true);
}

bool CTeamManager::isReturning()
{
    return GetMainCharacter()->GetMapWalker().IsReturningToTeam();
}

void CTeamManager::cancelWalk()
{
    GetMainCharacter()->GetMapWalker().ClearGoTo(false);
}

void CTeamManager::UpdateMemberPosition(int64_t roleId, Lorivane::CPOINT point, int64_t sceneId)
{
    stTeamMember* moved = GetTeamMemberByID(roleId);
    if (!moved)
        return;
    // This must come before the return below, which may read the leader's stored place as its
    // goal.
    moved->setPlace(sceneId, point);
    if (moved == GetTeamLeader()) {
        for (const auto& member : m_members)
            if (member->IsNormal())
                member->setPlace(sceneId, point);
        // To the player himself it is old news, which would lead him back.
        if (CCharacter* leader = sceneCharacter(roleId); leader && !leader->isMainCharacter())
            leader->MoveTo(point);
        // The leader has moved on, so a hero on his way back is sent off again towards the new
        // place. Checking for battle here keeps the request from showing its battle tip at every
        // step the leader takes.
        if (isReturning() && !isInBattle())
            RequestAbsentReturnTeam(false);
    }
    EventMemberPosChange(roleId);
}
