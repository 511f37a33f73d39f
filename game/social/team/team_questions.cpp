/*
 * Answers questions about the team from m_members without changing it. Most level questions look
 * only at members in the normal state, so absent ones do not count. The partner functions make
 * sense for a team of exactly two and give null, 0 or an empty name otherwise.
 */
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/social/team/team_manager.h"

#include <algorithm>

// Counts from 1, unlike the indexes used elsewhere: number 1 gives m_members[0], and 0 or a number
// past the end gives null.
stTeamMember* CTeamManager::GetMember(int number) const
{
    return number >= 1 && number <= GetMemberNum() ? m_members[number - 1].get() : nullptr;
}

int CTeamManager::GetTeamMemberIndexByID(int64_t roleId) const
{
    const auto member = std::ranges::find(m_members, roleId, &stTeamMember::id);
    return member == m_members.end() ? -1 : static_cast<int>(member - m_members.begin());
}

stTeamMember* CTeamManager::GetMemberSelf() const
{
    return IsOnTeam() ? GetTeamMemberByID(mainRoleId()) : nullptr;
}

int CTeamManager::countIn(eMemberState state) const
{
    return static_cast<int>(std::ranges::count(m_members, state, &stTeamMember::eMemberState));
}

int CTeamManager::GetTeamMinLevel() const
{
    // Starts at the top so that any normal member can lower it. Without a normal member the result
    // is kHighestLevel itself.
    int lowest = kHighestLevel;
    for (const auto& member : m_members)
        if (member->IsNormal())
            lowest = std::min(lowest, member->level);
    return lowest;
}

int CTeamManager::GetTeamMaxLevel() const
{
    int highest = kLowestLevel;
    for (const auto& member : m_members)
        if (member->IsNormal())
            highest = std::max(highest, member->level);
    return highest;
}

// For level 40 with A at 35, B absent at 38 and C at 40, the result is A when onlyActive is set,
// and A and B otherwise.
std::wstring CTeamManager::namesBelow(int level, bool onlyActive, const wchar_t* separator) const
{
    std::wstring names;
    for (const auto& member : m_members)
        if (member->level < level && (member->IsNormal() || !onlyActive))
            names += (names.empty() ? L"" : separator) + member->strName;
    return names;
}

bool CTeamManager::IsAllMyMemberAboveLevel(int level, std::wstring& names) const
{
    names = namesBelow(level, true, L",");
    // Tests the levels again instead of asking whether names is empty, so a member without a name
    // still counts. The caller's old text in names is replaced in either case.
    return std::ranges::none_of(m_members, [&](const auto& one) { return one->IsNormal() && one->level < level; });
}

const stTeamMember* CTeamManager::partner() const
{
    // If the player stands at index 0 the partner is at 1, otherwise at 0.
    return GetMemberNum() == 2 ? m_members[isMainRole(m_members[0]->id) ? 1 : 0].get() : nullptr;
}

int64_t CTeamManager::GetPartnerID() const
{
    return partner() ? partner()->id : 0;
}

std::wstring CTeamManager::GetPartnerName() const
{
    return partner() ? partner()->strName : std::wstring();
}

// Returns 0 when nothing is in the way, or the first obstacle: 1 for not leading, 2 for fewer than
// four active members, 3 for a contract value other than 0.
int CTeamManager::CanSetUpContract() const
{
    constexpr int kFewestForContract = 4;
    if (!IsMyselfLeader())
        return 1;
    if (GetActiveMemberNum() < kFewestForContract)
        return 2;
    return GetMainRoleDataManager()->teamContract.value != 0 ? 3 : 0;
}
