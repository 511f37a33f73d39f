/*
 * Checks what the player asks of the team and sends the request to the server. Each check is a
 * Guard, and refused shows the tip of the first one that holds, after which nothing is sent. The
 * member list is not changed here, since the results come back as messages of their own. Index
 * parameters count from 0, with the leader at 0.
 */
#include "app/session/send.h"
#include "game/battle/battle.h"
#include "game/role/data/role_data.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/team.h"

#include <algorithm>

using namespace kestal::gsp;

namespace {

/// What stands in a request's way, and the tip that says so.
struct Guard {
    // Worked out when the guard is built, so every condition in a list is evaluated before refused
    // looks at the first. A guard therefore cannot rely on an earlier one to protect it from a bad
    // index.
    bool holds;
    int tip;
};

/// Shows the tip of the first guard that holds.
bool refused(std::initializer_list<Guard> guards)
{
    // The order of the list decides which tip appears when several guards hold, and only one is
    // shown.
    const auto guard = std::ranges::find_if(guards, &Guard::holds);
    if (guard != guards.end())
        ChatTip(guard->tip);
    return guard != guards.end();
}

constexpr int kOnlyLeaderTip = 141206, kInBattleTip = 141363, kBowingTip = 144071;
constexpr int kFullToInviteTip = 141197, kFullToAcceptTip = 143168, kInvitedAlreadyTip = 141204;
constexpr int kSwapsAbsentTip = 141193, kSwapsLeaderTip = 143165, kNobodyChosenTip = 141194;
constexpr int kExpelsLeaderTip = 143167, kWaitingAlreadyTip = 144433;
constexpr int kBadSwapText = 1276, kLeadsAlreadyText = 1277, kLevelRangeText = 1278;
constexpr int kNobody = -1, kLeadersPlace = 0;

Guard notLeading()
{
    return {!isTeamLeader(), kOnlyLeaderTip};
}

// Unlike notLeading, this lets a player without a team pass.
Guard ledByAnother()
{
    return {isOnTeam() && !isTeamLeader(), kOnlyLeaderTip};
}

Guard fighting()
{
    return {isInBattle(), kInBattleTip};
}

Guard jumping()
{
    return {GetMainCharacter()->IsGeneralJump(), CMainCharacter::kLeapingTip};
}

Guard bowing()
{
    return {GetMainCharacter()->IsInBaiTangState(), kBowingTip};
}

void answerApplicant(int64_t roleId, bool accepted)
{
    team::CAcceptToTeam answer;
    answer.roleid = roleId;
    answer.accept = accepted;
    Send(answer);
}

} // namespace

void CTeamManager::RequestCreateTeam()
{
    Send(team::CCreateTeam());
}

void CTeamManager::RequestDismissTeam()
{
    Send(team::CDismissTeam());
}

void CTeamManager::RequestQuitTeam()
{
    if (!refused({fighting(), jumping(), bowing()}))
        Send(team::CQuitTeam());
}

void CTeamManager::RequestJoinOneTeam(int64_t roleId)
{
    sendWith(&team::CRequestJoinTeam::targetid, roleId);
}

// A player who has no team may invite too, as only members under another leader are held back.
void CTeamManager::RequestInviteToMyTeam(int64_t roleId)
{
    if (!refused(
            {ledByAnother(), {IsTeamFull(), kFullToInviteTip}, {IsAlreadyInviteCharacter(roleId), kInvitedAlreadyTip}}))
        sendWith(&team::CInviteJoinTeam::roleid, roleId);
}

void CTeamManager::RequestAcceptToMyTeam(int64_t roleId)
{
    if (!refused({notLeading(), {IsTeamFull(), kFullToAcceptTip}, jumping(), bowing()}))
        answerApplicant(roleId, true);
}

// Turning someone down needs leadership alone, whereas accepting is also held back by a full team,
// a jump or a bow.
void CTeamManager::RequestRemoveTeamApply(int64_t roleId)
{
    if (!refused({notLeading()}))
        answerApplicant(roleId, false);
}

void CTeamManager::RequestSwapMember(int one, int other)
{
    if (refused({fighting()}))
        return;
    // Has to stand between the two refusals, because the guards below read m_members at both
    // indexes as soon as they are built.
    if (!IsIndexValid(one) || !IsIndexValid(other) || one == other)
        return ChatMessageLine(StringText(kBadSwapText));
    if (refused({{!m_members[one]->IsNormal() || !m_members[other]->IsNormal(), kSwapsAbsentTip},
                 {one == kLeadersPlace || other == kLeadersPlace, kSwapsLeaderTip}}))
        return;
    team::CSwapMember swap;
    swap.index1 = one;
    swap.index2 = other;
    Send(swap);
}

void CTeamManager::RequestSetLeader(int index)
{
    // An index of -1 gets the tip that nobody is chosen, while any other invalid index ends the
    // request silently.
    if (refused({notLeading(), jumping(), fighting(), bowing(), {index == kNobody, kNobodyChosenTip}}) ||
        !IsIndexValid(index))
        return;
    if (index == kLeadersPlace)
        ShowText(kLeadsAlreadyText);
    else if (!refused({{!m_members[index]->IsNormal(), kAbsentCannotLeadTip}}))
        sendWith(&team::CSetTeamLeader::roleid, m_members[index]->id);
}

void CTeamManager::RequestExpelMember(int index)
{
    // Both guards only compare the number, so they may be built before the index is known to be
    // valid. The member is read only after IsIndexValid. Absent members can be expelled, though
    // they cannot be made leader.
    const Guard nobody{index == kNobody, kNobodyChosenTip}, leader{index == kLeadersPlace, kExpelsLeaderTip};
    if (!refused({notLeading(), jumping(), fighting(), bowing(), nobody, leader}) && IsIndexValid(index))
        sendWith(&team::CExpelMember::roleid, m_members[index]->id);
}

void CTeamManager::RequestCallbackMember()
{
    if (!refused({fighting(), notLeading()}))
        Send(team::CCallbackMember());
}

void CTeamManager::RequestSetTeamLevel(int min, int max)
{
    if (refused({notLeading()}))
        return;
    // Shown at once, without waiting for the server. For 20 and 50 the text ends in 20~50.
    ShowMessage(StringText(kLevelRangeText) + std::to_wstring(min) + L"~" + std::to_wstring(max));
    team::CRequestSetTeamLevel request;
    request.minlevel = min;
    request.maxlevel = max;
    Send(request);
}

void CTeamManager::RequestTeamListInfo()
{
    // The same request serves both lists: type 0 asks for teams, and type 1, below, for single
    // characters.
    sendWith(&team::CRequestTeamList::listtype, 0);
}

void CTeamManager::RequestSingleCharList()
{
    sendWith(&team::CRequestTeamList::listtype, 1);
}

void CTeamManager::RequestAbsentReturnTeam(bool absent)
{
    const stTeamMember* own = GetMemberSelf();
    // Stops when the player already is what he asks to be. A return thus goes ahead only from
    // eTeamMemberAbsent, and a leave only from another state. The guards come first, so their tips
    // appear even for a player without a team.
    if (refused({fighting(), jumping(), bowing()}) || !own || absent == (own->eMemberState == eTeamMemberAbsent))
        return;
    if (absent)
        sendWith(&team::CAbsentReturnTeam::absent, true);
    else
        returnToLeader();
}

void CTeamManager::RequestZhenShouSummonTeam()
{
    constexpr int kZhenShouSummon = 103001;
    RequestSpecialQuestTeam(kZhenShouSummon);
}

void CTeamManager::RequestWuJueSummonTeam()
{
    RequestSpecialQuestTeam(GetMainRoleDataManager()->GetWuJueLingTeamSummonIDByLevel());
}

void CTeamManager::RequestSpecialQuestTeam(int summonMapId)
{
    // Only one summons may be open at a time, whether the player waits in a queue, a formed team
    // waits for answers, or the whole team is waiting.
    if (refused({ledByAnother(), {GetJHSummonState() != eJHSummonNone || m_state == eTeamWaiting, kWaitingAlreadyTip}}))
        return;
    team::summon::CJoinSummonMap request;
    request.isleader = IsMyselfLeader();
    // The message takes a list of maps, but a request from here names just one.
    request.summonmapids = {summonMapId};
    Send(request);
}
