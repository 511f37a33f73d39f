/*
 * Answers questions about the player's team without making callers check for the manager. isOnTeam
 * tests both manager and team, and the other free functions pass through it before they use the
 * manager.
 */
#include "game/social/team/team.h"

#include "game/social/team/team_manager.h"

int stTeamMember::getComponent(int slot) const
{
    // Without the range check the cast would wrap: slot 256 would become 0 and find another slot's
    // component.
    const auto found = std::in_range<int8_t>(slot) ? components.find(static_cast<int8_t>(slot)) : components.end();
    return found == components.end() ? 0 : found->second;
}

void stTeamMember::setPlace(int64_t sceneId, Lorivane::CPOINT point)
{
    iSceneID = sceneId;
    // The cast keeps only the low 32 bits of the scene id.
    iMapID = static_cast<int>(sceneId);
    ptLogicLocation = point;
}

bool isOnTeam()
{
    return GetTeamManager() && GetTeamManager()->IsOnTeam();
}

bool isTeamLeader()
{
    return isOnTeam() && GetTeamManager()->IsMyselfLeader();
}

bool followsTeamLeader()
{
    const stTeamMember* own = ownTeamMember();
    // Both pointers lead to the manager's own objects, so comparing addresses tells whether the
    // player is the leader.
    return own && own->IsNormal() && own != teamLeader();
}

int activeTeamSize()
{
    return isOnTeam() ? GetTeamManager()->GetActiveMemberNum() : 0;
}

stTeamMember* teamLeader()
{
    return isOnTeam() ? GetTeamManager()->GetTeamLeader() : nullptr;
}

stTeamMember* ownTeamMember()
{
    return isOnTeam() ? GetTeamManager()->GetMemberSelf() : nullptr;
}

stTeamMember* teamMember(int64_t roleId)
{
    return isOnTeam() ? GetTeamManager()->GetTeamMemberByID(roleId) : nullptr;
}
