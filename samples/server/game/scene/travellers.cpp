// Fellow players, who stroll about the village and talk.

#include "protocol/move.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kFox = 201;
constexpr int kCloud = 401;
constexpr int8_t kMountSlot = 6;
constexpr int kFirstSchoolCode = 10;
constexpr int kLegsBetweenRemarks = 12;
constexpr int kRecruitChannel = 14, kLooksForMembers = 1;

struct Stroller {
    std::wstring name;
    int shape;
    int school;
    int level;
    std::wstring petName;
    int title;
    int mount;
    // The time between two legs of the round, which is also what paces the remarks in `chat`.
    int pauseMs;
    std::vector<Pos> round;
};

// The place in this table makes the id: the first row is 9001, the third 9003. A new row in
// between would give the later ones other ids.
const Stroller kStrollers[] = {
    {L"Willow Song", 6, 11, 26, L"Ember", 0, 0, 7000, {cell(34, 50), cell(58, 52), cell(48, 60)}},
    {L"Iron Ox", 1, 12, 31, L"", 1, 0, 9000, {cell(56, 57), cell(31, 47), cell(40, 46)}},
    {L"Misty Rain", 6, 13, 18, L"", 0, kCloud, 12000, {cell(66, 49), cell(86, 50), cell(64, 45)}},
};

struct StrollClock {
    int elapsedMs = 0;
};

move::RoleBasicOctets looksOf(const Stroller& stroller, int64_t id)
{
    move::RoleBasicOctets looks;
    looks.roleid = id;
    looks.rolename = stroller.name;
    looks.dirschool = dirAndSchool(stroller.school);
    looks.shape = stroller.shape;
    looks.level = stroller.level;
    if (!stroller.petName.empty())
        looks.extradata[kShownPetData] = petInView(kFox, stroller.petName);
    if (stroller.title != 0)
        looks.extradata[kTitleData] = encoded(stroller.title);
    if (stroller.mount != 0)
        looks.components[kMountSlot] = stroller.mount;
    return looks;
}

void meetStrollers(Player& player, int map)
{
    if (map != kVillage)
        return;
    // The clock starts anew with each arrival, because the strollers are shown at the first point
    // of their rounds, where leg 0 has them.
    player.state<StrollClock>() = {};
    move::SAddUserScreen view;
    for (int64_t id = kFirstTraveller; const Stroller& stroller : kStrollers)
        view.roles.push_back(roleInView(looksOf(stroller, id++), stroller.round.front()));
    player.send(view);
}

void chat(Player& player, int64_t id, const Stroller& stroller, int legs)
{
    // Remarks come round every twelve legs. With a pause of 7000 ms, turn 2 comes after 14 seconds
    // and again after 98, and the call for members at turn 5 after 35, if the player has no team.
    const int turn = legs % kLegsBetweenRemarks;
    if (turn == 2)
        say(player, {.roleId = id, .name = stroller.name, .markup = smallTalk(player)});
    else if (turn == 5 && teamOf(player).members.empty())
        say(player, {.channel = kRecruitChannel,
                     .roleId = id,
                     .name = stroller.name,
                     .markup = LR"(<T t="Who comes along?"></T>)",
                     .recruitKind = kLooksForMembers});
}

void stroll(Player& player, int milliseconds)
{
    if (whereIs(player).map != kVillage)
        return;
    int& now = player.state<StrollClock>().elapsedMs;
    // Both times are needed to see whether this tick has begun a new leg. The clock is the
    // player's own, so two players may see the same stroller in different places.
    const int before = std::exchange(now, now + milliseconds);
    for (int64_t id = kFirstTraveller; const Stroller& stroller : kStrollers) {
        move::SRoleMove walk;
        walk.roleid = id++;
        const int legs = now / stroller.pauseMs;
        const Team& team = teamOf(player);
        const bool leads = team.isLedBy(walk.roleid);
        // A tick from 6900 to 7100 ms takes a pause of 7000 from leg 0 to leg 1, and the stroller
        // sets out. One who is in the team without leading it stays in line and says nothing here.
        if (legs == before / stroller.pauseMs || (!leads && std::ranges::count(team.members, walk.roleid) > 0))
            continue;
        // A round of three points starts over at leg 3.
        walk.destpos = stroller.round[legs % stroller.round.size()];
        player.send(walk);
        // The player follows a stroller who leads his team, so his own position has to move along.
        if (leads)
            leadTo(player, walk.roleid, {kVillage, walk.destpos});
        chat(player, walk.roleid, stroller, legs);
    }
}

} // namespace

int8_t dirAndSchool(int school)
{
    // The direction 4 is in the high four bits and the school, counted from 10, in the low four:
    // school 12 gives 64 + 2 = 66. `schoolOf` reverses this, so both must change together. Schools
    // 10 to 25 fit.
    return static_cast<int8_t>(4 << 4 | (school - kFirstSchoolCode));
}

GNET::Octets petInView(int kind, const std::wstring& name, int grade)
{
    move::ShowPetOctets pet;
    pet.petbaseid = kind;
    // The grade begins at the fifth bit, so grade 3 becomes 48; the low four bits stay 0.
    pet.gradebits = static_cast<int16_t>(grade << 4);
    pet.petname = name;
    return encoded(pet);
}

std::optional<move::RoleBasicOctets> travellerOf(int64_t id)
{
    // The lower bound keeps the index from being negative. With three strollers, 9003 is the last
    // id that has looks.
    if (id < kFirstTraveller || id - kFirstTraveller >= std::ssize(kStrollers))
        return {};
    return looksOf(kStrollers[id - kFirstTraveller], id);
}

move::RoleBasic roleInView(const move::RoleBasicOctets& looks, Pos pos)
{
    move::RoleBasic role;
    role.basicdata = encoded(looks);
    role.pos = pos;
    return role;
}

void teachTravellers(GameServer& server)
{
    server.onEnterMap.push_back(meetStrollers);
    server.onTick.push_back(stroll);
}

} // namespace sample
