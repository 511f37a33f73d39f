// The player always leads.

#include "protocol/move.h"
#include "protocol/team.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int64_t kTeamId = 1;
constexpr int kWithTeam = 1;

/// The place 0 is none.
void tellPlace(const Player& player, int64_t role, int place)
{
    move::SSetRoleTeamInfo info;
    info.roleid = role;
    info.teamid = place > 0 ? kTeamId : 0;
    info.teamindex = place;
    info.teamstate = place > 0 ? kWithTeam : 0;
    player.send(info);
}

void lineUp(const Player& player)
{
    tellPlace(player, player.role().roleid, 1);
    for (int place = 2; const int64_t id : companionsOf(player))
        tellPlace(player, id, place++);
}

void addMember(const Player& player, int64_t id, const std::wstring& name, int level, int school, int shape)
{
    team::SAddTeamMember added;
    team::TeamMemberBasic& member = added.members.emplace_back();
    member.roleid = id;
    member.rolename = name;
    member.level = level;
    member.school = school;
    member.shape = shape;
    member.sceneid = whereIs(player).map;
    member.hp = member.maxhp = member.mp = member.maxmp = 20 * level;
    member.state = kWithTeam;
    player.send(added);
}

void invite(Player& player, const team::CInviteJoinTeam& request)
{
    const auto traveller = travellerOf(request.roleid);
    std::vector<int64_t>& companions = companionsOf(player);
    if (!traveller || std::ranges::count(companions, request.roleid))
        return;
    if (const RoleInfo& own = player.role(); companions.empty()) {
        team::SCreateTeam created;
        created.teamid = kTeamId;
        created.teamstate = kWithTeam;
        player.send(created);
        addMember(player, own.roleid, own.rolename, attributeOf(player, AttrType::LEVEL), own.school, own.shape);
    }
    companions.push_back(request.roleid);
    addMember(player, request.roleid, traveller->rolename, traveller->level, schoolOf(request.roleid),
              traveller->shape);
    lineUp(player);
    say(player, {2, request.roleid, traveller->rolename, LR"(<T t="Lead on! "></T><E e="2"></E>)"});
}

void expel(Player& player, const team::CExpelMember& request)
{
    if (!std::erase(companionsOf(player), request.roleid))
        return;
    tellPlace(player, request.roleid, 0);
    lineUp(player);
    team::SRemoveTeamMember removed;
    removed.roleids = {request.roleid};
    player.send(removed);
}

void dismiss(Player& player, const Frame&)
{
    for (const int64_t id : std::exchange(companionsOf(player), {}))
        tellPlace(player, id, 0);
    tellPlace(player, player.role().roleid, 0);
    player.send(team::SDismissTeam());
}

void bringAlong(Player& player, int)
{
    if (companionsOf(player).empty())
        return;
    move::SAddUserScreen view;
    for (const int64_t id : companionsOf(player))
        view.roles.push_back(roleInView(*travellerOf(id), whereIs(player).pos));
    player.send(view);
    lineUp(player);
}

} // namespace

void teachTeams(GameServer& server)
{
    server.beforeEntry.push_back([](Player& player, RoleDetail&) { companionsOf(player).clear(); });
    server.onEnterMap.push_back(bringAlong);
    server.on<team::CInviteJoinTeam>(invite);
    server.on<team::CExpelMember>(expel);
    server.on(team::CDismissTeam::PROTOCOL_TYPE, dismiss);
    server.on(team::CQuitTeam::PROTOCOL_TYPE, dismiss);
}

} // namespace sample
