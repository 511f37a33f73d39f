// A team walks in single file: each member follows the one before it.

#include "game/scene/game_scene.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"

namespace {

// Between the two distances nothing changes, which keeps a member from starting and stopping all
// the time: at a gap of 30 one who walks goes on and one who stands stays.
constexpr int kFollowBeyond = 47;
constexpr int kStopWithin = 24;

} // namespace

CCharacter* CCharacter::teamMember(int index) const
{
    return IsOnTeam() ? GetScene()->FindCharacterByTeamIDandIndex(m_data.teamID, index) : nullptr;
}

/// None unless it leads.
std::vector<CCharacter*> CCharacter::followers() const
{
    std::vector<CCharacter*> members;
    // Runs from index 2 to 5 and takes only members who have someone to follow; those who walk by
    // themselves are left out.
    for (int index = stCharacterData::kLeaderIndex + 1; IsTeamLeader() && index <= stCharacterData::kLastIndex; ++index)
        if (CCharacter* member = teamMember(index); member && member->m_followed)
            members.push_back(member);
    return members;
}

/// Whether it walks with its team, also while the one before it is out of sight.
bool CCharacter::findFollowed()
{
    const bool follows = !IsTeamLeader() && GetTeamState() == stCharacterData::kWithTeam;
    // Index 3 follows index 2, and so on up to the leader; index 0 has nobody in front.
    m_followed = follows && m_data.teamindex > 0 ? teamMember(m_data.teamindex - 1) : nullptr;
    return follows;
}

void CCharacter::SetTeamInfo(int64_t teamId, int index, int state)
{
    m_data.teamID = teamId;
    m_data.teamindex = index;
    m_data.teamstate = state;
    // Comes after the three fields, which findFollowed reads.
    SetTeamFollow();
    UpdateTeamLeaderEffect();
}

void CCharacter::SetTeamFollow()
{
    if (findFollowed()) {
        RunTeamFollow(true);
    } else if (IsGoingToJump()) {
        // Whoever doesn't follow, a leader included, gives up a jump that hasn't begun. One in the
        // air still lands.
        ClearJumpWaiting();
        endJump();
    }
}

void CCharacter::RunTeamFollow(bool force)
{
    const CCharacter* followed = m_followed.get();
    if (!followed || IsInBaiTangState() || m_inAir)
        return;
    // A planned jump goes before the following. If the character has come to a halt on the way, it
    // takes off or sets out again.
    if (m_jump) {
        if (!IsMoving())
            takeOffOrWalkOn();
        return;
    }

    const CPOINT target = followed->GetLogicLocation();
    const int gap = static_cast<int>(distanceTo(target));
    if (gap > kFollowBeyond && (force || !IsMoving())) {
        // The qualified call passes by any override in a derived class; such a class learns of the
        // walk from onFollowingSetOut.
        CCharacter::MoveTo(target);
        onFollowingSetOut();
    } else if (gap <= kStopWithin && IsMoving()) {
        StopMove();
        onFollowingStopped();
    }
}
