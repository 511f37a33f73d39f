/*
 * Ties the ways into a fight to the server's events: visiting the wolves or walking up to them,
 * taking a service, answering a challenge. teachFights registers the handlers, and those that
 * start a fight meet in begin, which asks for a line-up and passes it to beginFight. An onlooker
 * who leaves goes straight to stopWatching instead.
 */
#include "samples/server/game/fight/fight.h"

#include "protocol/task.h"
#include "samples/server/game/fight/course.h"
#include "samples/server/game/fight/lineup.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

// Rows of samples/features/fight.
constexpr int kFightsMenu = 9021, kWatchDuel = 9022, kHaveDuel = 9023, kLendNet = 9024;
constexpr int kActivitiesTip = 149023;

// The challenge goes out under this id, and an answer counts only if it names the same one.
constexpr int64_t kChallenger = kFirstTraveller + 1;

const Pos kDen = cell(58, 56);
constexpr int kDenReach = 3;

// The truce keeps a walker from being drawn into the next fight at once; visiting the wolves
// starts one regardless.
void watchTheDen(Player& player)
{
    if (whereIs(player).map == kHills && isNear(whereIs(player).pos, kDen, kDenReach) && !hasTruce(player))
        startFight(player);
}

// The line-up comes as a function, so that it is built only once the player is known to be free.
void begin(const Player& player, const std::function<Melee()>& lineUp)
{
    if (!isFighting(player))
        beginFight(player.server, lineUp());
}

void answerChallenge(Player& player, const battle::CSendAgreePK& answer)
{
    if (answer.agree && answer.inviterid == kChallenger)
        begin(player, [&] { return lineUpForDuel(player, kChallenger); });
}

} // namespace

void startFight(Player& player)
{
    begin(player, [&] { return lineUpForHunt(player); });
}

void teachFights(GameServer& server)
{
    teachCourse(server);
    server.onEnterMap.push_back([](Player& player, int map) {
        if (map == kHills)
            showNpc(player, npcKeyOf(kWolfPack), kWolfPack, kWolfPlace, 5);
    });
    server.onVisitNpc.push_back([](Player& player, int baseId, npc::SVisitNpc&) {
        return baseId == kWolfPack ? (startFight(player), Visit::taken) : Visit::goesOn;
    });
    server.onWalk.push_back(watchTheDen);
    server.on<battle::CSendAgreePK>(answerChallenge);
    server.on<battle::CEndWatchBattle>([](Player& player, const auto&) { stopWatching(player); });
    server.on<task::activelist::CRefreshActivityListFinishTimes>(
        [](Player& player, const auto&) { tell(player, kActivitiesTip); });
    addService(server, kHerald, kFightsMenu);
    addService(server, kHunter, kLendNet, [](Player& player, int64_t) { giveItem(player, kNet); });
    server.onService[kWatchDuel] = [](Player& player, int64_t) {
        begin(player, [&] { return lineUpToWatch(player); });
    };
    // Only asks; the duel begins in answerChallenge, once the player agrees.
    server.onService[kHaveDuel] = [](Player& player, int64_t) {
        battle::SSendPKRequest challenge;
        challenge.inviterid = kChallenger;
        challenge.invitername = travellerOf(kChallenger)->rolename;
        player.send(challenge);
    };
}

} // namespace sample
