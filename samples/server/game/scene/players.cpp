// Players on the same server see one another.

#include "protocol/move.h"
#include "protocol/pet.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kNowhere = 0;

/// What the others see of the player.
struct Sight {
    // It changes later than `Whereabouts::map`, which `sendTo` sets first. Until `appear` runs it
    // still names the old map, so that `vanish` can reach those who were left behind.
    int map = kNowhere;
    Occupation occupation = kAtPeace;
};

move::RoleBasicOctets looksOf(const Player& player)
{
    const RoleInfo& role = player.role();
    move::RoleBasicOctets looks;
    looks.roleid = role.roleid;
    looks.rolename = role.rolename;
    looks.dirschool = dirAndSchool(role.school);
    looks.shape = role.shape;
    looks.level = attributeOf(player, AttrType::LEVEL);
    looks.components = role.components;
    if (const Pet* pet = findPet(player, recordOf(player).walkingPet))
        looks.extradata[kShownPetData] = petInView(pet->id, pet->name, pet->colour);
    looks.extradata[kTitleData] = encoded(titleOf(player));
    return looks;
}

void forEachOnMap(const Player& player, int map, const std::function<void(Player&)>& action)
{
    // The player himself is left out by his account. Those not yet in the world are skipped as
    // well.
    player.server.forEachPlayer([&](Player& other) {
        if (other.inWorld && &other.account != &player.account && other.state<Sight>().map == map)
            action(other);
    });
}

move::SUpdateRoleSceneState occupationOf(const Player& player)
{
    move::SUpdateRoleSceneState mark;
    mark.roleid = player.role().roleid;
    mark.scenestate = player.state<Sight>().occupation;
    return mark;
}

void vanish(Player& player)
{
    // Otherwise `showOccupation` could repeat a walk that belongs to the stay which ends here.
    player.state<Whereabouts>().aim.reset();
    move::SRemoveUserScreen gone;
    gone.roles = {player.role().roleid};
    // The exchange hands over the old map and leaves the player nowhere, so a second call does not
    // tell that map again.
    forEachOnMap(player, std::exchange(player.state<Sight>().map, kNowhere),
                 [&](const Player& other) { other.send(gone); });
}

pet::SShowPetAround petBeside(const Player& player)
{
    pet::SShowPetAround shown;
    shown.roleid = player.role().roleid;
    // Without a pet only the role is filled in, which tells the client that none walks beside him.
    if (const Pet* own = findPet(player, recordOf(player).walkingPet)) {
        shown.showpetkey = own->key;
        shown.petid = own->id;
        shown.petname = own->name;
        shown.colour = static_cast<int8_t>(own->colour);
    }
    return shown;
}

void appear(Player& player, int map)
{
    // First, because it needs the old map, which is overwritten below. It also serves when the
    // player enters the same map again.
    vanish(player);
    if (recordOf(player).walkingPet != 0)
        player.send(petBeside(player));
    player.state<Sight>().map = map;
    move::SAddUserScreen newcomer, others;
    newcomer.roles = {roleInView(looksOf(player), whereIs(player).pos)};
    // One pass does both ways: those present get the newcomer at once, while their own records are
    // gathered into a single message for him.
    forEachOnMap(player, map, [&](const Player& other) {
        other.send(newcomer);
        others.roles.push_back(roleInView(looksOf(other), whereIs(other).pos));
    });
    if (!others.roles.empty())
        player.send(others);
    // The marks need a second pass: only now has the player received `others`, so each mark is for
    // a role that its receiver already has in view.
    forEachOnMap(player, map, [&](const Player& other) {
        player.send(occupationOf(other));
        other.send(occupationOf(player));
    });
}

} // namespace

std::optional<move::RoleBasicOctets> fellowOf(GameServer& server, int64_t id)
{
    const Player* player = server.findPlayer(id);
    // Players are looked up first, then travellers. The result is empty for a player who is away.
    return player ? looksOf(*player) : travellerOf(id);
}

void forEachOnlooker(const Player& player, const std::function<void(Player&)>& action)
{
    forEachOnMap(player, player.state<Sight>().map, action);
}

void showWalk(const Player& player, Pos aim)
{
    // The state can be changed through a const player. The aim is kept for `showOccupation`, which
    // sends the walk again; the player himself is not sent it.
    player.state<Whereabouts>().aim = aim;
    move::SRoleMove walk;
    walk.roleid = player.role().roleid;
    walk.destpos = aim;
    forEachOnlooker(player, [&](const Player& other) { other.send(walk); });
}

void walkWith(const Player& player, int petKey)
{
    recordOf(player).walkingPet = petKey;
    const pet::SShowPetAround shown = petBeside(player);
    player.send(shown);
    forEachOnlooker(player, [&](const Player& other) { other.send(shown); });
}

void showOccupation(const Player& player, Occupation occupation)
{
    // Stored before the round of messages, since `occupationOf` reads it from there, as `appear`
    // does later for newcomers.
    player.state<Sight>().occupation = occupation;
    forEachOnlooker(player, [&](const Player& other) { other.send(occupationOf(player)); });
    if (const auto aim = whereIs(player).aim)
        showWalk(player, *aim);
}

void teachPlayers(GameServer& server)
{
    server.onEnterMap.push_back(appear);
    server.onLeave.push_back(vanish);
    server.on<move::CRoleMove>([](Player& player, const move::CRoleMove& stretch) {
        // A stretch sent before a change of map may arrive after it; its target would mean another
        // place here.
        if (stretch.sceneid == whereIs(player).map)
            showWalk(player, stretch.destpos);
    });
}

} // namespace sample
