// The player leads the travellers he has invited, or follows one who looked for members.

#include "protocol/move.h"
#include "protocol/team.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int64_t kTeamId = 1;
enum MemberState { kNotInTeam, kWithTeam, kAway };

struct LeadersPatience {
    static constexpr int kWholeMs = 40'000;

    int leftMs = kWholeMs;
};

int64_t ownId(const Player& player)
{
    return player.role().roleid;
}

/// The place 0 is none.
void tellPlace(const Player& player, int64_t role, int place, MemberState state)
{
    move::SSetRoleTeamInfo info;
    info.roleid = role;
    info.teamid = place > 0 ? kTeamId : 0;
    info.teamindex = place;
    info.teamstate = state;
    player.send(info);
}

void lineUp(const Player& player)
{
    const Team& team = teamOf(player);
    for (int place = 1; const int64_t id : team.members)
        tellPlace(player, id, place++, team.isPlayerAway && id == ownId(player) ? kAway : kWithTeam);
}

void admit(const Player& player, int64_t id)
{
    team::SAddTeamMember added;
    team::TeamMemberBasic& member = added.members.emplace_back();
    member.roleid = id;
    if (const auto traveller = travellerOf(id)) {
        member.rolename = traveller->rolename;
        member.level = traveller->level;
        member.school = schoolOf(id);
        member.shape = traveller->shape;
    } else {
        const RoleInfo& own = player.role();
        member.rolename = own.rolename;
        member.level = attributeOf(player, AttrType::LEVEL);
        member.school = own.school;
        member.shape = own.shape;
    }
    member.sceneid = whereIs(player).map;
    member.hp = member.maxhp = member.mp = member.maxmp = 20 * member.level;
    member.state = kWithTeam;
    teamOf(player).members.push_back(id);
    player.send(added);
}

void found(const Player& player, int64_t leader)
{
    team::SCreateTeam created;
    created.teamid = kTeamId;
    created.teamstate = kWithTeam;
    player.send(created);
    admit(player, leader);
}

void bringAlong(Player& player, int)
{
    move::SAddUserScreen view;
    for (const int64_t id : teamOf(player).members)
        if (const auto traveller = travellerOf(id); traveller && !teamOf(player).isPlayerAway)
            view.roles.push_back(roleInView(*traveller, whereIs(player).pos));
    if (!view.roles.empty())
        player.send(view);
    lineUp(player);
}

/// The travellers are at home in the village. Elsewhere they come to the player.
void gather(Player& player)
{
    whereIs(player).map == kVillage ? lineUp(player) : bringAlong(player, whereIs(player).map);
}

void invite(Player& player, const team::CInviteJoinTeam& request)
{
    const Team& team = teamOf(player);
    const auto traveller = travellerOf(request.roleid);
    if (!traveller || std::ranges::count(team.members, request.roleid))
        return;
    if (team.members.empty())
        found(player, ownId(player));
    admit(player, request.roleid);
    gather(player);
    say(player, {2, request.roleid, traveller->rolename, LR"(<T t="Lead on! "></T><E e="2"></E>)"});
}

void join(Player& player, const team::CRequestJoinTeam& request)
{
    const auto leader = travellerOf(request.targetid);
    if (!leader || !teamOf(player).members.empty())
        return;
    team::SRequestJoinSucc delivered;
    delivered.leadername = leader->rolename;
    player.send(delivered);
    answerSoon(player, [id = request.targetid](Player& applicant) {
        if (!teamOf(applicant).members.empty())
            return;
        found(applicant, id);
        admit(applicant, ownId(applicant));
        gather(applicant);
        applicant.state<LeadersPatience>() = {};
    });
}

void expel(Player& player, const team::CExpelMember& request)
{
    if (!teamOf(player).isLedBy(ownId(player)) || !std::erase(teamOf(player).members, request.roleid))
        return;
    tellPlace(player, request.roleid, 0, kNotInTeam);
    lineUp(player);
    team::SRemoveTeamMember removed;
    removed.roleids = {request.roleid};
    player.send(removed);
}

void dismiss(Player& player, const Frame&)
{
    for (const int64_t id : std::exchange(teamOf(player), {}).members)
        tellPlace(player, id, 0, kNotInTeam);
    player.send(team::SDismissTeam());
}

void handLeadTo(Player& player, int64_t id)
{
    std::vector<int64_t>& members = teamOf(player).members;
    const auto member = std::ranges::find(members, id);
    if (member == members.end())
        return;
    std::iter_swap(members.begin(), member);
    team::SSetTeamLeader changed;
    changed.roleid = id;
    player.send(changed);
    lineUp(player);
    player.state<LeadersPatience>() = {};
}

void stepAwayOrReturn(Player& player, const team::CAbsentReturnTeam& request)
{
    Team& team = teamOf(player);
    if (team.members.empty())
        return;
    team.isPlayerAway = request.absent;
    team::SUpdateMemberState changed;
    changed.roleid = ownId(player);
    changed.state = request.absent ? kAway : kWithTeam;
    player.send(changed);
    lineUp(player);
    player.state<LeadersPatience>() = {};
}

/// A traveller who leads calls the player back, or tires of it and offers him the lead.
void loseLeadersPatience(Player& player, int milliseconds)
{
    const Team& team = teamOf(player);
    int& left = player.state<LeadersPatience>().leftMs;
    if (team.members.empty() || team.isLedBy(ownId(player)) || (left -= milliseconds) > 0)
        return;
    left = LeadersPatience::kWholeMs;
    if (team.isPlayerAway) {
        team::SAskforCallBack call;
        call.roleid = team.members.front();
        player.send(call);
    } else {
        team::SAskforSetLeader offer;
        offer.roleid = ownId(player);
        player.send(offer);
    }
}

} // namespace

Team& teamOf(const Player& player)
{
    return player.state<Team>();
}

void teachTeams(GameServer& server)
{
    server.beforeEntry.push_back([](Player& player, RoleDetail&) { teamOf(player) = {}; });
    server.onEnterMap.push_back(bringAlong);
    server.onTick.push_back(loseLeadersPatience);
    server.on<team::CInviteJoinTeam>(invite);
    server.on<team::CRequestJoinTeam>(join);
    server.on<team::CExpelMember>(expel);
    server.on<team::CAbsentReturnTeam>(stepAwayOrReturn);
    server.on<team::CSetTeamLeader>([](Player& player, const team::CSetTeamLeader& request) {
        if (teamOf(player).isLedBy(ownId(player)))
            handLeadTo(player, request.roleid);
    });
    server.on<team::CAnswerforSetLeader>([](Player& player, const team::CAnswerforSetLeader& answer) {
        if (answer.agree)
            handLeadTo(player, ownId(player));
    });
    server.on(team::CDismissTeam::PROTOCOL_TYPE, dismiss);
    server.on(team::CQuitTeam::PROTOCOL_TYPE, dismiss);
}

} // namespace sample
