#pragma once

#include "game/social/team/team_records.h"

// The commonest questions about the player's team. Without a team, and outside the world, they answer 0, false or null.

bool isOnTeam();
/// The player is on a team, and leads it.
bool isTeamLeader();
/// The player is on somebody else's team, and has not stepped away: the leader does the walking.
bool followsTeamLeader();
/// Members who are neither away nor offline.
int activeTeamSize();

// Good until the next message: keep the id.
stTeamMember* teamLeader();
stTeamMember* ownTeamMember();
stTeamMember* teamMember(int64_t roleId);
