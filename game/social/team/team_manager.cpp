/*
 * Applies the server's changes to the player's team: its creation and end, its members and their
 * order, and the data of each member. The first entry of m_members is the leader, so handing over
 * the lead means swapping a member to the front. Changes are passed on through events, through
 * script calls that refresh the team pane, and through tips. Event handlers may change the lists,
 * so an index or member found before an event has to be looked up again after it.
 */
#include "game/social/team/team_manager.h"

#include "app/script/calls.h"
#include "game/role/role.h"
#include "game/scene/scene.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kOrderMismatchText = 1265, kTeamCreatedText = 1266, kFirstStateText = 1268, kOwnStateText = 1272;
constexpr int kJoinedTeamTip = 141203, kNowLeaderTip = 144806;

void refreshTeamPane()
{
    CallScriptFunction("CTaskTracingDialog.tryRefreshTeamInfo");
}

void showTeamPane()
{
    CallScriptFunction("CTaskTracingDialog.tryShowTeamPane");
}

std::wstring stateText(int state)
{
    const bool hasText = state >= eTeamMemberNormal && state <= eTeamMemberFallline;
    // The texts follow the order of the states: eTeamMemberNormal gives text 1268, the next value
    // 1269. A state outside the range gives an empty string.
    return hasText ? StringText(kFirstStateText + state - eTeamMemberNormal) : std::wstring();
}

} // namespace

void CTeamManager::CreateTeam(int64_t teamId, eTeamState state, int summonMapId)
{
    // The id alone doesn't put the player on a team: IsOnTeam stays false until there is a member
    // too.
    m_teamId = teamId;
    m_state = state;
    m_summonMapId = summonMapId;
    SetTeamLevel(kLowestLevel, kHighestLevel);
    ClearSummonTeamFinishData();
}

void CTeamManager::DismissTeam()
{
    ClearTeamApplicantList();
    // Reset before ClearTeamMemberList broadcasts, so its handlers already find no team. Handlers
    // of the applicant event above still see the old one.
    m_teamId = m_summonMapId = 0;
    m_state = eTeamNull;
    m_minLevel = kLowestLevel;
    m_maxLevel = kHighestLevel;
    ClearTeamMemberList();
    showOnlyTeamMates();
    GetMessageManager()->OnAbsentTeamAndBeTeamLeader();
    GetMessageManager()->CloseMessageBoxByType(eMessageTeamSummon, false);
    if (isReturning())
        stopMainCharacter();
}

void CTeamManager::SetTeamState(eTeamState state, int summonMapId)
{
    m_state = state;
    // At this point m_state is already new, but m_summonMapId is still the former one.
    followTeamState(state);
    m_summonMapId = summonMapId;
}

void CTeamManager::SetTeamLevel(int min, int max)
{
    m_minLevel = min;
    m_maxLevel = max;
    EventTeamLevelChange.Bingo();
}

void CTeamManager::AddTeamMember(const stTeamMember& member)
{
    // A known member is overwritten where it stands, which keeps its place and pointers to it.
    // Testing this before IsTeamFull lets updates through for a team of five.
    if (stTeamMember* known = GetTeamMemberByID(member.id)) {
        *known = member;
        return;
    }
    if (IsTeamFull())
        return;

    m_members.push_back(std::make_unique<stTeamMember>(member));
    // If the player is the first entry, the team is his own. If others came before him he has
    // joined theirs, and the front entry is the leader named in the tip.
    if (isMainRole(member.id) && m_members.size() == 1) {
        ShowText(kTeamCreatedText);
    } else if (isMainRole(member.id)) {
        ClearInviterList();
        ShowTip(kJoinedTeamTip, {m_members.front()->strName});
    }
    showOnlyTeamMates();
    // A member no longer belongs among the invited, the applicants or the single characters.
    RemoveWhenInviterJoin(member.id);
    RemoveApplicant(member.id);
    RemoveSingleCharacter(member.id);
    // Asked again because the member just added may have taken the last of the five places,
    // leaving none for applicants.
    if (IsTeamFull())
        ClearTeamApplicantList();
}

void CTeamManager::AddTeamMembers(const std::vector<stTeamMember>& members)
{
    // AddTeamMember doesn't broadcast EventTeamListChange itself, so a whole batch causes one
    // broadcast, after the last member is in.
    for (const stTeamMember& member : members)
        AddTeamMember(member);
    EventTeamListChange.Bingo();
    showTeamPane();
}

void CTeamManager::RemoveTeamMember(int64_t roleId)
{
    // erase_if returns how many were removed; for a stranger that is 0, and nobody is told of a
    // change.
    if (!std::erase_if(m_members, [roleId](const auto& member) { return member->id == roleId; }))
        return;
    showOnlyTeamMates();
    EventTeamListChange.Bingo();
    showTeamPane();
    if (GetMemberNum() == 1)
        RequestDismissTeam();
}

void CTeamManager::ClearTeamMemberList()
{
    m_members.clear();
    EventTeamListChange.Bingo();
    refreshTeamPane();
}

void CTeamManager::SetTeamLeader(int64_t roleId)
{
    if (!GetTeamMemberByID(roleId))
        return;
    // Read before the swap below, since IsMyselfLeader looks at the first entry. Together with
    // roleId it tells whether the player loses the lead, gains it, or neither.
    const bool led = IsMyselfLeader();
    if (led && !isMainRole(roleId)) {
        // Invitations, the offer of the lead and the applicants were the player's business as
        // leader, so they go when he loses the lead.
        ClearInviterList();
        ClearAlreadySetLeaderID();
        ClearTeamApplicantList();
        cancelWalk();
    } else if (!led && isMainRole(roleId)) {
        ShowTip(kNowLeaderTip);
        GetMessageManager()->OnAbsentTeamAndBeTeamLeader();
    }
    if (isReturning())
        cancelWalk();

    // Whoever was told above may have changed the list.
    const int index = GetTeamMemberIndexByID(roleId);
    if (!IsIndexValid(index))
        return;
    // The former leader takes the new one's old place: A B C D with C as leader becomes C B A D.
    // If the role leads already, the entry is swapped with itself.
    std::swap(m_members[0], m_members[index]);
    m_members[0]->eMemberState = eTeamMemberNormal;
    EventTeamListChange.Bingo();
    refreshTeamPane();
}

void CTeamManager::announceOrder()
{
    refreshTeamPane();
    EventTeamListChange.Bingo();
}

void CTeamManager::SwapMember(int one, int other)
{
    if (!IsIndexValid(one) || !IsIndexValid(other))
        return;
    std::swap(m_members[one], m_members[other]);
    announceOrder();
}

void CTeamManager::SetTeamSequence(const std::vector<int64_t>& roleIds)
{
    if (roleIds.size() != m_members.size())
        return ShowText(kOrderMismatchText);
    // Each step swaps the wanted role into its place. For A B C and the order C A B, place 0 gives
    // C B A, place 1 gives C A B, and place 2 stays. An unknown id leaves its place as it is.
    for (size_t place = 0; place < roleIds.size(); ++place)
        if (const int index = GetTeamMemberIndexByID(roleIds[place]); IsIndexValid(index))
            std::swap(m_members[place], m_members[index]);
    announceOrder();
}

void CTeamManager::announceData(CEvent<int64_t>& event, int64_t roleId)
{
    event(roleId);
    EventMemberDataRefresh.Bingo();
}

void CTeamManager::UpdateMemberBasic(const stTeamMember& data)
{
    stTeamMember* member = GetTeamMemberByID(data.id);
    if (!member)
        return;
    // Taken out first, because the assignment below overwrites the whole member.
    auto former = std::move(member->components);
    *member = data;
    // merge adds only the slots that the new data lacks. Known {1: 10, 2: 20} and new {2: 0, 3:
    // 30} give {1: 10, 2: 0, 3: 30}, and then {1: 10, 3: 30}. Erasing the zeros before the merge
    // would bring the old 20 back.
    member->components.merge(former);
    std::erase_if(member->components, [](const auto& slot) { return slot.second == 0; });
    announceData(EventMemberDataChange, data.id);
}

void CTeamManager::UpdateMemberComponent(int64_t roleId, const std::map<int8_t, int>& components)
{
    if (stTeamMember* member = GetTeamMemberByID(roleId)) {
        // Replaces the whole set, unlike UpdateMemberBasic: slots missing here are gone
        // afterwards.
        member->components = components;
        announceData(EventMemberComponentChange, roleId);
    }
}

void CTeamManager::UpdateMemberHpMp(int64_t roleId, int hp, int mp)
{
    if (stTeamMember* member = GetTeamMemberByID(roleId)) {
        member->HP = hp;
        member->MP = mp;
        announceData(EventMemberHPMPChange, roleId);
        refreshTeamPane();
    }
}

void CTeamManager::UpdateMemberMaxHpMp(int64_t roleId, int maxHp, int maxMp)
{
    if (stTeamMember* member = GetTeamMemberByID(roleId)) {
        member->MaxHP = maxHp;
        member->MaxMP = maxMp;
        announceData(EventMemberHPMPChange, roleId);
        refreshTeamPane();
    }
}

void CTeamManager::UpdateMemberLevel(int64_t roleId, int level)
{
    if (stTeamMember* member = GetTeamMemberByID(roleId)) {
        member->level = level;
        refreshTeamPane();
        announceData(EventMemberLevelChange, roleId);
    }
}

void CTeamManager::UpdateMemberState(int64_t roleId, int state)
{
    stTeamMember* member = GetTeamMemberByID(roleId);
    if (!member)
        return;
    member->eMemberState = state;
    // The player always sees his own change of state; changes of others are shown only to the
    // leader.
    if (isMainRole(roleId))
        ShowMessage(StringText(kOwnStateText) + stateText(state));
    else if (IsMyselfLeader())
        ShowMessage(ui::plainMarkup(member->strName + stateText(state)));
    refreshTeamPane();
    announceData(EventMemberStateChange, roleId);
}
