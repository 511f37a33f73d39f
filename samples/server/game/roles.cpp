/*
 * Handles the way from the role list into the world and back. The list lives in the player's
 * account: creation and deletion change it, and entry looks the wanted role up in it. On entry a
 * basic RoleDetail passes through the beforeEntry callbacks, is sent, and the afterEntry callbacks
 * then send what builds on it. teachRoles binds all of this to the client's requests.
 */
#include "samples/server/game/roles.h"

#include "protocol/common.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int64_t kFirstCreatedId = 4096;
constexpr int kFirstSchool = 11;

RoleDetail detailOf(const RoleInfo& role)
{
    RoleDetail detail;
    detail.roleid = role.roleid;
    detail.rolename = role.rolename;
    detail.level = role.level;
    detail.school = role.school;
    detail.shape = role.shape;
    detail.components = role.components;
    detail.titleid = -1;
    // The same formulas as attributesAt in role.cpp, so a change to one belongs in the other;
    // level 1 gives 100 and 50.
    detail.hp = detail.uplimitedhp = detail.maxhp = 80 + 20 * role.level;
    detail.mp = detail.maxmp = 40 + 10 * role.level;
    return detail;
}

void refuse(const Player& player, int why)
{
    SCreateRoleError error;
    error.errorcode = why;
    player.send(error);
}

void createRole(Player& player, const Frame& request, int64_t id)
{
    SCreateRole created;
    // A reference into the answer, so the fields read from the payload land in the message, and
    // the checked role is then copied to the account.
    RoleInfo& role = created.newinfo = makeRole(id, {});
    GNET::OctetsStream(GNET::Octets(request.payload)) >> role.rolename >> role.school >> role.shape;

    const bool isBlank = role.rolename.find_first_not_of(L" \u3000") == std::wstring::npos;
    if (isBlank || role.rolename.size() > kLongestName)
        return refuse(player, kBadName);
    if (player.server.hasRole(role.rolename))
        return refuse(player, kNameTaken);
    player.account.roles.push_back(role);
    player.send(created);
}

void deleteRole(Player& player, const CDeleteRole& request)
{
    // The order matters: inside the world nothing is erased. An id that isn't in the account gets
    // no answer.
    if (player.inWorld ||
        std::erase_if(player.account.roles, [&](const RoleInfo& role) { return role.roleid == request.roleid; }) == 0)
        return;
    SDeleteRole deleted;
    deleted.roleid = request.roleid;
    player.send(deleted);
    sendRoleList(player);
}

void enterWorld(const GameServer& server, Player& player, const CEnterWorld& request)
{
    // Searches the player's own account, so the id of a role elsewhere leads back to the login
    // screen.
    const auto role = std::ranges::find(player.account.roles, request.roleid, &RoleInfo::roleid);
    if (role == player.account.roles.end())
        return player.send(SReturnLogin());
    player.account.lastPlayed = role->roleid;

    SEnterWorld entry;
    entry.roledetail = detailOf(*role);
    // The features write into the detail, so they must run before it is sent; those of afterEntry
    // find the player marked as in the world.
    for (const auto& feature : server.beforeEntry)
        feature(player, entry.roledetail);
    player.send(entry);
    player.inWorld = true;
    for (const auto& feature : server.afterEntry)
        feature(player);

    SGameTime clock;
    clock.servertime = server.time();
    player.send(clock);
}

} // namespace

RoleInfo makeRole(int64_t id, std::wstring name, int level)
{
    RoleInfo role;
    role.roleid = id;
    role.rolename = std::move(name);
    role.school = kFirstSchool;
    role.shape = 1;
    role.level = level;
    return role;
}

Account veteranAccount()
{
    Account account{.roles = {makeRole(1001, L"Autumn Reed", 24), makeRole(1002, L"Stone Lantern", 9)}};
    // Gives the second role school 12, so that the two differ.
    ++account.roles.back().school;
    return account;
}

void sendRoleList(const Player& player)
{
    SRoleList list;
    list.prevloginroleid = player.account.lastPlayed;
    list.prevroleinbattle = player.account.inBattle;
    list.roles.assign(player.account.roles.begin(), player.account.roles.end());
    player.send(list);
}

void teachRoles(GameServer& server)
{
    // The counter lives as long as the handler and serves all players of this server, so created
    // ids don't repeat. A refused request uses one up as well.
    server.on(kCreateRole, [nextId = std::make_shared<int64_t>(kFirstCreatedId)](Player& player, const Frame& request) {
        createRole(player, request, (*nextId)++);
    });
    server.on<CDeleteRole>(deleteRole);
    server.on<CEnterWorld>(std::bind_front(enterWorld, std::cref(server)));
    server.on<CReturnToLogin>([](Player& player, const CReturnToLogin&) {
        player.server.leaveWorld(player);
        player.send(SReturnLogin());
    });
    server.on<CUserOffline>([](Player& player, const CUserOffline&) { player.link.hangUp(); });
}

} // namespace sample
