/*
 * Plays a race in which the player queues, waits, and wins. Getting ready starts a countdown in
 * RaceRecord, and the tick that ends it reports the fights, counts the win, sends the score and
 * may bring a chest. After that he is out of the queue until he gets ready again. Standing and
 * rankings are worked out from the number of wins whenever they are asked for.
 */
#include "protocol/battle.h"
#include "samples/server/game/contests/contests.h"
#include "samples/server/game/role/role.h"

namespace sample {
namespace {

namespace spvp = kestal::gsp::battle::spvp;

constexpr int kHasBeatenTip = 149301;
constexpr int kQueueTime = 3000;
constexpr int kScoreForAWin = 40, kCoinsInAChest = 200;
enum ChestState : int8_t { kChestWaits = 1, kChestIsOpen = 2 };

struct Racer {
    std::wstring name;
    int score, streak;
};
const Racer kRacers[] = {
    {L"Iron Crane", 150, 4}, {L"Pale Moon", 110, 2}, {L"Brother Ox", 70, 1}, {L"Drunken Li", 30, 0}};

/// The player wins every fight, and each of the first three brings a chest.
struct RaceRecord {
    int8_t wins = 0;
    std::array<int8_t, 3> chests{};
    /// 0 outside the queue.
    int waitLeft = 0;
};

void sendStanding(Player& player, const spvp::CReqRoleSinglePvPInfo&)
{
    const auto& record = player.state<RaceRecord>();
    spvp::SRepRoleSinglePvPInfo standing;
    // tuple_cat makes a tuple of the array, so that tie can assign the three states in order.
    std::tie(standing.chest1state, standing.chest2state, standing.chest3state) = std::tuple_cat(record.chests);
    standing.counter4 = standing.counter1 = standing.counter2 = record.wins;
    standing.counter3 = record.wins * kScoreForAWin;
    standing.titleparam1 = 1;
    standing.titleparam2 = 49;
    player.send(standing);
}

void sendRankings(Player& player, const spvp::CReqSinglePvPRaceRoles&)
{
    const int wins = player.state<RaceRecord>().wins;
    std::vector<Racer> racers(std::begin(kRacers), std::end(kRacers));
    spvp::SRepSinglePvPRaceRoles rankings;
    // Without a win the player is not in the lists, but is shown apart on rank 5, behind the four
    // racers. With three wins he joins them with 120 points, between Iron Crane and Pale Moon.
    if (wins > 0) {
        racers.push_back({player.role().rolename, wins * kScoreForAWin, wins});
    } else {
        auto& own = rankings.nearroles.emplace_back();
        own.rank = std::size(kRacers) + 1;
        own.rolename = player.role().rolename;
    }
    std::ranges::stable_sort(racers, std::greater(), &Racer::score);
    for (const Racer& racer : racers) {
        auto& row = rankings.scoreroles.emplace_back();
        row.rolename = racer.name;
        row.score = racer.score;
    }
    // This sort starts from the order by score and is stable, so equal streaks stay ranked by
    // score. After four wins the player has 160 points and stands before Iron Crane, whose streak
    // is 4 too.
    std::ranges::stable_sort(racers, std::greater(), &Racer::streak);
    for (const Racer& racer : racers) {
        auto& row = rankings.winroles.emplace_back();
        row.rolename = racer.name;
        row.wins = racer.streak;
    }
    player.send(rankings);
}

void tellFight(const Player& player, bool isOwn, const std::wstring& winner, const std::wstring& loser)
{
    spvp::SSendRaceBattleInfo line;
    line.ismine = isOwn;
    line.msgid = kHasBeatenTip;
    for (const std::wstring& name : {winner, loser})
        line.params.push_back(asParameter(name));
    player.send(line);
}

void setChest(const Player& player, int8_t chest, ChestState state)
{
    spvp::SRefreshChestState news;
    news.chest = chest;
    // Chests count from 1 and the array from 0. The record and the message get the same state
    // here.
    news.state = player.state<RaceRecord>().chests[chest - 1] = state;
    player.send(news);
}

void waitInQueue(Player& player, int milliseconds)
{
    auto& record = player.state<RaceRecord>();
    // 0 means not queued, so the fight happens once, on the tick that brings the wait down to 0.
    // The max matters: a wait below 0 would pass this test again on each later tick.
    if (record.waitLeft == 0 || (record.waitLeft = std::max(0, record.waitLeft - milliseconds)) > 0)
        return;
    // Reads the wins as they are at the call, so both fights must be told before the win is
    // counted. With none yet, Iron Crane beats Pale Moon and the player beats Drunken Li; the
    // offsets 0, 1 and 3 never name one racer twice.
    const auto rival = [&](int offset) { return kRacers[(record.wins + offset) % std::size(kRacers)].name; };
    tellFight(player, false, rival(0), rival(1));
    tellFight(player, true, player.role().rolename, rival(3));
    // Adds 0 once the count is at INT8_MAX, so it stays there and does not wrap.
    record.wins += record.wins < INT8_MAX;
    spvp::SSendRoleScore score;
    score.counter4 = score.counter1 = score.counter2 = record.wins;
    score.counter3 = record.wins * kScoreForAWin;
    player.send(score);
    // The win is counted already, so its number is also that of the chest: the first win brings
    // chest 1, and the fourth brings none.
    if (record.wins <= std::ssize(record.chests))
        setChest(player, record.wins, kChestWaits);
}

} // namespace

void teachRace(GameServer& server)
{
    server.on<spvp::CReqRoleSinglePvPInfo>(sendStanding);
    server.on<spvp::CReqSinglePvPRaceRoles>(sendRankings);
    server.on<spvp::CReadyFight>([](Player& player, const spvp::CReadyFight& request) {
        // Getting ready again starts the wait anew, and any value but 1 leaves the queue.
        player.state<RaceRecord>().waitLeft = request.ready == 1 ? kQueueTime : 0;
        spvp::SReadyFight answer;
        answer.ready = request.ready;
        player.send(answer);
    });
    server.on<spvp::COpenChest>([](Player& player, const spvp::COpenChest& request) {
        // Opening changes the state from waiting to open, so the coins of a chest are paid once.
        if (player.state<RaceRecord>().chests.at(request.chest - 1) != kChestWaits)
            return;
        setChest(player, request.chest, kChestIsOpen);
        // Later chests hold more: 200, 400 and 600 coins.
        giveMoney(player, kCoinsInAChest * request.chest);
    });
    server.onTick.push_back(waitInQueue);
}

} // namespace sample
