// The player leads those whom he has invited, travellers or other players, or follows one who looked for members.
// Each player has his own list of the members, and hears of every change.

#include "protocol/move.h"
#include "protocol/team.h"
#include "samples/server/game/fight/course.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

#include <ranges>

namespace sample {
namespace {

using namespace kestal::gsp;

// One id is enough for all teams, because a player is only ever told of his own.
constexpr int64_t kTeamId = 1;
constexpr int kRefusesTip = 149041, kHasTeamTip = 149042, kHasLeftTip = 149044, kExpelledTip = 149045;
// These numbers go to the client as they are, in `teamstate` and in a member's `state`.
enum MemberState { kNotInTeam, kWithTeam, kAway };

struct LeadersPatience {
    static constexpr int kWholeMs = 40'000;

    // Runs down only while a traveller leads the player's team, and starts again when the lead
    // changes or the player steps away or returns.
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
    // Place 0 goes with team 0, which takes the role out of the line.
    info.teamid = place > 0 ? kTeamId : 0;
    info.teamindex = place;
    info.teamstate = state;
    player.send(info);
}

/// A traveller who leads waits in the village.
Whereabouts placeOfLeader(const Player& player)
{
    // The team must not be empty here, as `front` needs a member; callers see to that first. A
    // leader who is not found as a player is taken for a traveller, whose place is the default one
    // in the village.
    const Player* leader = player.server.findPlayer(teamOf(player).members.front());
    return leader ? whereIs(*leader) : Whereabouts();
}

/// Of a member of that player's team. Nobody can follow a leader who is on another map.
MemberState stateOf(const Player& player, int64_t id)
{
    // Travellers are not found here and so always count as with the team. A player is away if he
    // has said so himself or if his map is not the leader's.
    const Player* member = player.server.findPlayer(id);
    const bool isAway = member && (teamOf(*member).isPlayerAway || whereIs(*member).map != placeOfLeader(player).map);
    return isAway ? kAway : kWithTeam;
}

bool walksAlong(const Player& player)
{
    return stateOf(player, ownId(player)) == kWithTeam;
}

/// Those who are away come last, so that nobody follows them.
void lineUp(const Player& player)
{
    int place = 0;
    // Two passes share one count. If the second of three members is away, the first gets place 1,
    // the third place 2 and the second place 3. The stored order of `members` does not change.
    for (const MemberState state : {kWithTeam, kAway})
        for (const int64_t id : teamOf(player).members)
            if (stateOf(player, id) == state)
                tellPlace(player, id, ++place, state);
}

/// The players of that one's team, himself among them.
std::vector<Player*> playersOf(const Player& player)
{
    std::vector<Player*> players;
    // Travellers are left out, since they have no list of their own and receive no messages.
    for (const int64_t id : teamOf(player).members)
        if (Player* member = player.server.findPlayer(id))
            players.push_back(member);
    return players;
}

void admit(const Player& player, int64_t id)
{
    // Throws if the id belongs neither to a traveller nor to a player in the world, so callers
    // must have made sure of that.
    const auto looks = fellowOf(player.server, id).value();
    const Player* other = player.server.findPlayer(id);
    // Before `stateOf` below, which looks for the leader at the front of this list: when a team is
    // founded the list is empty until now.
    teamOf(player).members.push_back(id);
    team::SAddTeamMember added;
    team::TeamMemberBasic& member = added.members.emplace_back();
    member.roleid = id;
    member.rolename = looks.rolename;
    member.level = looks.level;
    member.school = schoolOf(looks);
    member.shape = looks.shape;
    member.sceneid = whereIs(other ? *other : player).map;
    // Travellers have no attributes, so all four values come from the level: at level 26 each is
    // 520.
    const auto health = [&](int attribute) { return other ? attributeOf(*other, attribute) : 20 * member.level; };
    member.hp = health(AttrType::HP);
    member.maxhp = health(AttrType::MAX_HP);
    member.mp = health(AttrType::MP);
    member.maxmp = health(AttrType::MAX_MP);
    member.state = stateOf(player, id);
    player.send(added);
}

void found(const Player& player, int64_t leader)
{
    team::SCreateTeam created;
    created.teamid = kTeamId;
    created.teamstate = kWithTeam;
    player.send(created);
    // The leader must be admitted first, because the front of the list is what makes him the
    // leader.
    admit(player, leader);
}

void bringAlong(Player& player, int)
{
    move::SAddUserScreen view;
    for (const int64_t id : teamOf(player).members)
        if (const auto traveller = travellerOf(id); traveller && walksAlong(player))
            view.roles.push_back(roleInView(*traveller, whereIs(player).pos));
    if (!view.roles.empty())
        player.send(view);
    for (const Player* member : playersOf(player))
        lineUp(*member); // who have just got the player in view
}

/// The travellers are at home in the village. Elsewhere they come to the player.
void gather(Player& player)
{
    whereIs(player).map == kVillage ? lineUp(player) : bringAlong(player, whereIs(player).map);
}

void takeIn(const Player& leader, int64_t id)
{
    if (teamOf(leader).members.empty())
        found(leader, ownId(leader));
    // A copy, as the list grows in the next loop. The newcomer needs it as it was, to build his
    // own in the same order: if A and B take in C, all three lists read A, B, C.
    const std::vector<int64_t> earlier = teamOf(leader).members;
    // The newcomer is not among these players yet, as they are gathered before anyone admits him.
    // Whoever invites need not be the leader; the list keeps its front.
    for (const Player* member : playersOf(leader))
        admit(*member, id);
    if (const Player* newcomer = leader.server.findPlayer(id)) {
        found(*newcomer, earlier.front());
        for (const int64_t member : earlier | std::views::drop(1))
            admit(*newcomer, member);
        admit(*newcomer, id);
    }
    // Only after every list is complete, since lining up reads the teams of the other members too.
    // The newcomer is now one of these players.
    for (Player* member : playersOf(leader))
        gather(*member);
}

struct Invitation {
    // The id of whoever invited last; 0 when no invitation is open.
    int64_t from = 0;
};

void invite(Player& player, const team::CInviteJoinTeam& request)
{
    if (std::ranges::count(teamOf(player).members, request.roleid))
        return;
    // A traveller agrees at once and needs no invitation.
    if (const auto traveller = travellerOf(request.roleid)) {
        takeIn(player, request.roleid);
        return say(player, {2, request.roleid, traveller->rolename, LR"(<T t="Lead on! "></T><E e="2"></E>)"});
    }
    const Player* guest = player.server.findPlayer(request.roleid);
    if (!guest)
        return;
    if (!teamOf(*guest).members.empty())
        return tell(player, kHasTeamTip, {guest->role().rolename});
    // A later invitation replaces an earlier one that has not been answered.
    guest->state<Invitation>().from = ownId(player);
    team::SInviteJoinTeam invitation;
    invitation.invitername = player.role().rolename;
    invitation.level = attributeOf(player, AttrType::LEVEL);
    guest->send(invitation);
    team::SInviteJoinSucc delivered;
    delivered.roleid = request.roleid;
    player.send(delivered);
}

void answerInvitation(Player& player, const team::CRespondInvite& answer)
{
    // The exchange uses the invitation up, so it can be answered only once. The team is checked
    // again because the player may have joined another since he was invited.
    const Player* inviter = player.server.findPlayer(std::exchange(player.state<Invitation>().from, 0));
    if (!inviter || !teamOf(player).members.empty())
        return;
    team::SRespondInvite told;
    told.roleid = ownId(player);
    told.agree = answer.agree;
    inviter->send(told);
    if (answer.agree)
        takeIn(*inviter, ownId(player));
    else
        tell(*inviter, kRefusesTip, {player.role().rolename});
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
        // Asked again, since the player may have found a team while the traveller was thinking.
        if (!teamOf(applicant).members.empty())
            return;
        found(applicant, id);
        admit(applicant, ownId(applicant));
        gather(applicant);
        applicant.state<LeadersPatience>() = {};
    });
}

void disband(const Player& player)
{
    // The state is emptied before the messages go out, and with it the mark of being away, so that
    // a later team starts fresh.
    for (const int64_t id : std::exchange(teamOf(player), {}).members)
        tellPlace(player, id, 0, kNotInTeam);
    player.send(team::SDismissTeam());
}

void announceLeader(const Player& player)
{
    team::SSetTeamLeader changed;
    changed.roleid = teamOf(player).members.front();
    // A leader cannot be away from his own team. The mark has to go before `lineUp`, which would
    // otherwise put him last.
    if (const Player* leader = player.server.findPlayer(changed.roleid))
        teamOf(*leader).isPlayerAway = false;
    player.send(changed);
    lineUp(player);
    // The player stays where he is while the new leader is in the village. As their maps differ,
    // `missLeader` marks the player as away on a later tick.
    if (travellerOf(changed.roleid) && whereIs(player).map != kVillage) { // where he waits
        move::SRemoveUserScreen gone;
        gone.roles = {changed.roleid};
        player.send(gone);
        leadTo(player, changed.roleid, placeOfLeader(player));
    }
    player.state<LeadersPatience>() = {};
}

/// The others learn that somebody has gone. Nobody is a team alone.
void strikeOff(const Player& player, int64_t id, const std::wstring& name)
{
    tell(player, kHasLeftTip, {name});
    std::vector<int64_t>& members = teamOf(player).members;
    // Has to be known before the erasure, after which the next member is already at the front and
    // so leads.
    const bool hasLed = teamOf(player).isLedBy(id);
    std::erase(members, id);
    tellPlace(player, id, 0, kNotInTeam);
    team::SRemoveTeamMember removed;
    removed.roleids = {id};
    player.send(removed);
    // With two members, the departure of one leaves a single name and the team ends. With three,
    // the rest go on, and if the leader went, the second takes over.
    if (members.size() < 2)
        disband(player);
    else
        hasLed ? announceLeader(player) : lineUp(player);
}

void part(const Player& player, int64_t id, const std::wstring& name)
{
    // The players are gathered before any list changes. Whoever leaves loses the whole team, the
    // others lose only him; if a traveller leaves, the second case holds for every player.
    for (const Player* member : playersOf(player))
        ownId(*member) == id ? disband(*member) : strikeOff(*member, id, name);
}

void expel(Player& player, const team::CExpelMember& request)
{
    if (!teamOf(player).isLedBy(ownId(player)) || std::ranges::count(teamOf(player).members, request.roleid) == 0)
        return;
    // The name is fetched before the parting and is needed for the message to those who stay.
    part(player, request.roleid, fellowOf(player.server, request.roleid).value().rolename);
    if (const Player* expelled = player.server.findPlayer(request.roleid))
        tell(*expelled, kExpelledTip);
}

void quit(const Player& player)
{
    if (!teamOf(player).members.empty())
        part(player, ownId(player), player.role().rolename);
}

void dismiss(Player& player, const Frame&)
{
    if (teamOf(player).isLedBy(ownId(player)))
        for (const Player* member : playersOf(player))
            disband(*member);
}

void handLeadTo(const Player& player, int64_t id)
{
    if (std::ranges::count(teamOf(player).members, id) == 0)
        return;
    for (const Player* member : playersOf(player)) {
        std::vector<int64_t>& members = teamOf(*member).members;
        // The old and the new leader change places: A, B, C becomes C, B, A when C takes the lead.
        // Every member's list gets the same swap, so that they stay alike.
        std::iter_swap(members.begin(), std::ranges::find(members, id));
        announceLeader(*member);
    }
}

void setAway(const Player& player, bool isAway)
{
    // Set before the loop, as `lineUp` reads it through `stateOf` for each member.
    teamOf(player).isPlayerAway = isAway;
    team::SUpdateMemberState changed;
    changed.roleid = ownId(player);
    changed.state = isAway ? kAway : kWithTeam;
    for (const Player* member : playersOf(player)) {
        member->send(changed);
        lineUp(*member);
    }
    player.state<LeadersPatience>() = {};
}

void stepAwayOrReturn(Player& player, const team::CAbsentReturnTeam& request)
{
    if (teamOf(player).members.empty() || teamOf(player).isLedBy(ownId(player)))
        return;
    // Before the change of map: `bringAlong` runs on arrival and would still take the player for
    // one who is away, and show him no travellers.
    setAway(player, request.absent);
    if (const Whereabouts leader = placeOfLeader(player); !request.absent && leader.map != whereIs(player).map)
        sendTo(player, leader.map, leader.pos);
}

/// However the player and the leader were parted.
void missLeader(Player& player, int)
{
    // Asked on every tick. Once the player is marked as away the condition fails, so the others
    // are told only once.
    if (const Team& team = teamOf(player); !team.members.empty() && !team.isPlayerAway && !walksAlong(player))
        setAway(player, true);
}

/// The players whom that one leads, also those who are away.
std::vector<Player*> ledBy(const Player& leader)
{
    std::vector<Player*> others;
    if (teamOf(leader).isLedBy(ownId(leader)))
        others = playersOf(leader);
    // The leader is on his own list, and would otherwise be sent after himself.
    std::erase(others, &leader);
    return others;
}

void leadAcross(Player& leader, int map)
{
    // A follower's arrival calls this again for him, but he leads nobody, so it ends there. Those
    // who are fighting stay behind, and `missLeader` then marks them as away.
    for (Player* follower : ledBy(leader))
        if (!teamOf(*follower).isPlayerAway && !isFighting(*follower) && whereIs(*follower).map != map)
            sendTo(*follower, map, whereIs(leader).pos);
}

void leadOn(Player& leader)
{
    // Followers who are away are told of the leader's position too; `leadTo` decides whose own
    // position changes.
    for (const Player* follower : ledBy(leader))
        leadTo(*follower, ownId(leader), whereIs(leader));
}

/// A traveller who leads calls the player back, or tires of it and offers him the lead.
void loseLeadersPatience(Player& player, int milliseconds)
{
    const Team& team = teamOf(player);
    int& left = player.state<LeadersPatience>().leftMs;
    // The time is subtracted last, so it runs only while a traveller leads. Under another leader,
    // or without a team, the count stands still.
    if (team.members.empty() || !travellerOf(team.members.front()) || (left -= milliseconds) > 0)
        return;
    // Started again at once, so without an answer the call or the offer is repeated every 40
    // seconds.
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

std::vector<int64_t> companyOf(const Player& player)
{
    // Whoever has no team, or is away from it, fights alone.
    if (teamOf(player).members.empty() || !walksAlong(player))
        return {ownId(player)};
    std::vector<int64_t> company = teamOf(player).members;
    std::erase_if(company, [&](int64_t id) { return stateOf(player, id) == kAway; });
    return company;
}

void leadTo(const Player& player, int64_t leader, const Whereabouts& place)
{
    // The position is written directly, without `noteStep`, so a follower sets off no gate and no
    // `onWalk` feature; he changes maps through `leadAcross`. Someone who is away or on another
    // map keeps his place and only gets the report below.
    if (!teamOf(player).isPlayerAway && whereIs(player).map == place.map)
        player.state<Whereabouts>() = {place.map, place.pos};
    team::SUpdateMemberPosition reported;
    reported.roleid = leader;
    reported.pos.x = place.pos.x;
    reported.pos.y = place.pos.y;
    reported.sceneid = place.map;
    player.send(reported);
}

void desertLeader(const Player& player)
{
    const Team& team = teamOf(player);
    // Null also for a traveller who leads, so running from a fight never parts the player from
    // him.
    const Player* leader = team.members.empty() ? nullptr : player.server.findPlayer(team.members.front());
    if (leader && isFighting(*leader) && !team.isPlayerAway)
        setAway(player, true);
}

void showCondition(const Player& player)
{
    team::SUpdateMemberLevel level;
    team::SUpdateMemberMaxHPMP whole;
    team::SUpdateMemberHPMP left;
    level.roleid = whole.roleid = left.roleid = ownId(player);
    level.level = attributeOf(player, AttrType::LEVEL);
    whole.maxhp = attributeOf(player, AttrType::MAX_HP);
    whole.maxmp = attributeOf(player, AttrType::MAX_MP);
    left.hp = attributeOf(player, AttrType::HP);
    left.mp = attributeOf(player, AttrType::MP);
    // The player is one of these members and gets his own values too. Without a team nobody is
    // told.
    for (const Player* member : playersOf(player)) {
        member->send(level);
        member->send(whole);
        member->send(left);
    }
}

void teachTeams(GameServer& server)
{
    // A team does not outlast a stay in the world; `quit` has already told the others when the
    // player left.
    server.beforeEntry.push_back([](Player& player, RoleDetail&) { teamOf(player) = {}; });
    // The features run in this order: the player's own view is settled before his followers
    // arrive. `bringAlong` also counts on `appear` having run, so `teachPlayers` has to come
    // before this function.
    server.onEnterMap.push_back(bringAlong);
    server.onEnterMap.push_back(leadAcross);
    server.onWalk.push_back(leadOn);
    server.onLeave.push_back(quit);
    server.onTick.push_back(missLeader);
    server.onTick.push_back(loseLeadersPatience);
    server.on<team::CInviteJoinTeam>(invite);
    server.on<team::CRespondInvite>(answerInvitation);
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
    server.on(team::CQuitTeam::PROTOCOL_TYPE, [](Player& player, const Frame&) { quit(player); });
}

} // namespace sample
