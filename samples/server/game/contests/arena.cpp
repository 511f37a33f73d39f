/*
 * Runs a ladder on which each player competes alone against the same named fighters. Only the
 * player's rank is stored; who stands on any other rank follows from it through fighterAt. Asking
 * for opponents enters him in the arena, a challenge is decided at once by the distance in rank,
 * and its result is followed by a fresh list of opponents. The tick pays valour by rank to those
 * who have entered.
 */
#include "base/time_text.h"
#include "protocol/battle.h"
#include "samples/server/game/contests/contests.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

using namespace kestal::gsp::battle;

constexpr int kContestsMenu = 9301;
constexpr int kRanksPerPage = 6, kOpponentCount = 4;
/// Those further above the player are too strong.
constexpr int kWidestLeap = 3;
constexpr int kValourForAWin = 20;
constexpr const wchar_t* kFighters[] = {L"Iron Crane",  L"Madam Frost", L"Old Thunder", L"Quiet Pine",
                                        L"Red Sparrow", L"Brother Ox",  L"Pale Moon",   L"Little Tiger",
                                        L"Drunken Li",  L"Swift Otter", L"Aunt Needle"};

/// The client counts down to each.
constexpr int kRewardPeriodMinutes = 20;

// A new player stands last, on rank 12 below the eleven fighters. The rank only ever falls from
// there, towards 1.
struct ArenaRecord {
    bool hasEntered = false;
    int16_t rank = std::size(kFighters) + 1;
    int8_t challengesLeft = 5, fights = 0;
    int16_t wins = 0;
};

/// The others stand above and below the player in their usual order.
int fighterAt(const Player& player, int rank)
{
    // Ranks count from 1 and fighters from 0, and below the player everyone is one place further
    // down. With the player on rank 5, rank 4 is fighter 3 and rank 6 is fighter 4. It must not be
    // asked for his own rank, which would give fighter 4 as well.
    return rank - (rank > player.state<ArenaRecord>().rank ? 2 : 1);
}

int levelOf(int fighter)
{
    return 40 - 2 * fighter;
}

void sendOpponents(const Player& player)
{
    auto& record = player.state<ArenaRecord>();
    // Until this is set, rewardRank pays nothing.
    record.hasEntered = true;
    SSendPKRole news;
    // Goes from the next rank above upwards: 11 to 8 for rank 12, just 1 for rank 2, and none for
    // rank 1.
    for (int rank = record.rank - 1; rank >= std::max(1, record.rank - kOpponentCount); --rank) {
        PkRole& opponent = news.opponents.emplace_back();
        opponent.roleid = -rank;
        opponent.rolename = kFighters[fighterAt(player, rank)];
        opponent.rank = static_cast<int16_t>(rank);
        opponent.level = static_cast<int16_t>(levelOf(fighterAt(player, rank)));
    }
    news.remaintimes = record.challengesLeft;
    news.fighttimes = record.fights;
    news.rank = record.rank;
    news.wins = record.wins;
    news.wuxun = scoreOf(player, kArenaScore);
    player.send(news);
}

void giveValour(const Player& player, int amount)
{
    SAddWuxun valour;
    valour.gained = amount;
    // scoreOf gives access to the stored score itself, so this line both adds the valour and
    // reports the new sum.
    valour.wuxun = scoreOf(player, kArenaScore) += amount;
    valour.param = player.state<ArenaRecord>().rank;
    player.send(valour);
}

void rewardRank(Player& player, int milliseconds)
{
    // Splits the hour into thirds: minutes 0 to 19 give 0, 20 to 39 give 1, 40 to 59 give 2. A
    // reward is due on the tick in which this number changes, so no time of the last payment need
    // be kept.
    const auto periodAt = [](int64_t time) {
        return StringCover::getTimeStruct(time / 1000).tm_min / kRewardPeriodMinutes;
    };
    const auto& record = player.state<ArenaRecord>();
    const int64_t now = player.server.time();
    if (!record.hasEntered || periodAt(now) == periodAt(now - milliseconds))
        return;
    using namespace rows::COffLinePvpPaiMingAward;
    // The first row that reaches down to the player's rank pays, so the rows must come best ranks
    // first. A rank below them all gets nothing.
    for (const auto& [row, lastRank] : maxpaiming)
        if (record.rank <= lastRank)
            return giveValour(player, wuxun.at(row));
}

void challenge(Player& player, const CReqPkRole& request)
{
    auto& record = player.state<ArenaRecord>();
    // Only ranks above the player's own can be challenged, which also keeps fighterAt within the
    // names.
    if (record.challengesLeft == 0 || request.rank < 1 || request.rank >= record.rank)
        return;
    // From rank 12 a challenge to rank 9 is won, while rank 8 is on offer too but is lost.
    const bool wins = record.rank - request.rank <= kWidestLeap;
    SSendAddMessage outcome;
    outcome.message.rolename = kFighters[fighterAt(player, request.rank)];
    if (wins) {
        // Set before giveValour, which sends the rank along. The beaten fighter needs no change:
        // once the player takes rank 9, fighterAt finds that fighter on rank 10.
        record.rank = static_cast<int16_t>(request.rank);
        giveValour(player, kValourForAWin);
    }
    outcome.message.rank = record.rank;
    outcome.message.messagetype = wins;
    outcome.remaintimes = --record.challengesLeft;
    outcome.fighttimes = ++record.fights;
    outcome.wins = record.wins += wins;
    player.send(outcome);
    sendOpponents(player);
}

void sendRankPage(Player& player, const CReqPvpRank& request)
{
    // Pages count from 0. Twelve ranks make pages 0 and 1; without the subtraction a full last
    // page would be followed by an empty one.
    constexpr int kLastRank = std::size(kFighters) + 1, kLastPage = (kLastRank - 1) / kRanksPerPage;
    SSendJingJIRank page;
    page.page = std::clamp(request.page, 0, kLastPage);
    page.islastpage = page.page == kLastPage;
    page.myrank = player.state<ArenaRecord>().rank;
    for (int rank = page.page * kRanksPerPage + 1; rank <= std::min(kLastRank, (page.page + 1) * kRanksPerPage);
         ++rank) {
        RecordBean& row = page.records.emplace_back();
        row.rank = rank;
        // The player's own row comes from his role, and fighterAt is not called for it.
        if (rank == page.myrank) {
            row.rolename = player.role().rolename;
            row.level = player.role().level;
            row.school = player.role().school;
            row.value = scoreOf(player, kArenaScore);
            continue;
        }
        const int fighter = fighterAt(player, rank);
        row.rolename = kFighters[fighter];
        row.level = levelOf(fighter);
        row.school = 11 + (fighter + 1) % 4;
        // Falls from 600 for the first fighter to 54 for the last.
        row.value = 600 / (fighter + 1);
    }
    player.send(page);
}

} // namespace

void teachArena(GameServer& server)
{
    addService(server, kHerald, kContestsMenu);
    server.on<CReqPk>([](Player& player, const CReqPk&) { sendOpponents(player); });
    server.on<CReqPkRole>(challenge);
    server.on<CReqPvpRank>(sendRankPage);
    server.onTick.push_back(rewardRank);
}

} // namespace sample
