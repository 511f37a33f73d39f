/*
 * Keeps the lists of roles and teams that the player's team may deal with: applicants, invited
 * roles, an offer of the lead, and the teams and single characters around. Run takes the elapsed
 * time off the first three and drops entries whose time is up. Changes to applicants and to the
 * lists of those around are broadcast, while invitations and offers are kept quietly until they
 * run out with a tip.
 */
#include "game/social/chat/chat.h"
#include "game/social/team/team_manager.h"

#include <algorithm>

namespace {

constexpr int kInvitationLife = 20'000, kLeadOfferLife = 30'000;
constexpr int kInvitationOverTip = 141200, kLeadOfferOverTip = 141125, kAppliesTip = 144817;

/// Takes out those whose time is up, and only then calls `over` for each: it may change the list.
void countDown(auto& list, int delta, auto over)
{
    for (auto& entry : list)
        entry.life -= delta;
    // An entry goes only below 0: a life of 20000 is still listed after exactly 20000 and goes at
    // 20001. The number removed is fixed before the first call of `over`.
    for (auto gone = std::erase_if(list, [](const auto& entry) { return entry.life < 0; }); gone > 0; --gone)
        over();
}

bool listsRole(const auto& list, int64_t roleId)
{
    return std::ranges::any_of(list, [roleId](const auto& entry) { return entry.id == roleId; });
}

bool eraseRole(auto& list, int64_t roleId)
{
    const auto found = std::ranges::find_if(list, [roleId](const auto& entry) { return entry.id == roleId; });
    // The comma operator yields true after the erase. Callers use the result to broadcast only
    // when something really left the list.
    return found != list.end() && (list.erase(found), true);
}

} // namespace

void CTeamManager::Run(int /*now*/, int delta)
{
    countDown(m_applicants, delta, [this] { EventApplicantChange.Bingo(); });
    countDown(m_invitations, delta, [] { ChatTip(kInvitationOverTip); });
    countDown(m_leadOffers, delta, [] { ChatTip(kLeadOfferOverTip); });
    runClocks(delta);
}

void CTeamManager::AddApplicant(const stApplyMember& applicant)
{
    // A repeated application, or one beyond the 15 that fit, is dropped without tip or event.
    if (GetApplicantNum() >= kMaxApplicants || listsRole(m_applicants, applicant.id))
        return;
    m_applicants.push_back(applicant);
    ShowTip(kAppliesTip, {applicant.strName});
    EventApplicantChange.Bingo();
}

void CTeamManager::RemoveApplicant(int64_t roleId)
{
    if (eraseRole(m_applicants, roleId))
        EventApplicantChange.Bingo();
}

void CTeamManager::ClearTeamApplicantList()
{
    m_applicants.clear();
    EventApplicantChange.Bingo();
}

bool CTeamManager::IsAlreadyInviteCharacter(int64_t roleId) const
{
    return listsRole(m_invitations, roleId);
}

void CTeamManager::AddAlreadyInviterInfo(int64_t roleId)
{
    // A new invitation to the same role restarts its time. Two entries would each run out with a
    // tip.
    eraseRole(m_invitations, roleId);
    m_invitations.push_back({roleId, kInvitationLife});
}

void CTeamManager::RemoveWhenInviterJoin(int64_t roleId)
{
    eraseRole(m_invitations, roleId);
}

void CTeamManager::AddAlreadySetLeaderID(int64_t roleId)
{
    // Replaces any earlier offer, which keeps the list at one entry; a roleId of 0 just empties
    // it.
    m_leadOffers.assign(roleId != 0 ? 1 : 0, {roleId, kLeadOfferLife});
}

void CTeamManager::UpdateTeamList(const std::vector<stTeamInfo>& teams)
{
    m_teamsAround = teams;
    EventAroundTeamChange.Bingo();
}

void CTeamManager::UpdateSingleCharacterList(const std::vector<stSingleCharacter>& characters)
{
    m_singlesAround = characters;
    EventSingleCharacterListChange.Bingo();
}

void CTeamManager::RemoveSingleCharacter(int64_t roleId)
{
    if (eraseRole(m_singlesAround, roleId))
        EventSingleCharacterListChange.Bingo();
}
