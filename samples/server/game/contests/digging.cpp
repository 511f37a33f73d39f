/*
 * Turns spades into finds, taken from a fixed list that repeats. The count of holes is kept per
 * player and runs on from one request to the next. Antiques are also added to a history, stored as
 * the very message that answers a request for it.
 */
#include "protocol/npc.h"
#include "samples/server/game/contests/contests.h"
#include "samples/server/game/role/role.h"

namespace sample {
namespace {

namespace npc = kestal::gsp::npc;

constexpr int kFreeSpades = 6;
enum FindKind : int8_t { kCoins = 1, kExperience, kAntique };

/// What the holes hold, over and over.
constexpr struct {
    FindKind kind;
    int item; ///< or how much
} kFinds[] = {{kAntique, kCeladonVase}, {kCoins, 80},          {kAntique, kBronzeMirror},
              {kExperience, 30},        {kAntique, kJadeDisc}, {kCoins, 15}};

struct DiggingRecord {
    bool gotSpades = false;
    size_t holes = 0;
    npc::SDigAntiqueHistory history;
};

void dig(Player& player, const npc::CDigAntique& request)
{
    // The number is tested first, so takeItem is never asked for none or fewer. The spades are
    // paid for all holes before the first is dug.
    if (request.num < 1 || !takeItem(player, kSpade, request.num))
        return;
    auto& record = player.state<DiggingRecord>();
    npc::SDigAntique answer;
    for (int hole = 0; hole < request.num; ++hole) {
        // The eighth hole has count 7, and 7 % 6 is 1, so it holds 80 coins again.
        const auto& find = kFinds[record.holes++ % std::size(kFinds)];
        npc::DigResult& result = answer.results.emplace_back();
        result.kind = find.kind;
        result.itemid = find.item;
        if (find.kind == kCoins) {
            giveMoney(player, find.item);
        } else if (find.kind == kExperience) {
            giveExperience(player, find.item);
        } else {
            giveItem(player, find.item);
            npc::AntiqueInfo& antique = record.history.antiques.emplace_back();
            antique.itemid = find.item;
            antique.grade = result.grade = gradeOf(find.item);
        }
    }
    player.send(answer);
}

} // namespace

void teachDigging(GameServer& server)
{
    server.on<npc::CDigAntique>(dig);
    server.on<npc::CDigAntiqueHistory>([](Player& player, const npc::CDigAntiqueHistory&) {
        auto& record = player.state<DiggingRecord>();
        // exchange sets the mark and returns the old one, so the free spades come with the first
        // look at the history only.
        if (!std::exchange(record.gotSpades, true))
            giveItem(player, kSpade, kFreeSpades);
        player.send(record.history);
    });
}

} // namespace sample
