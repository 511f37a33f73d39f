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
    int item;
    int8_t grade;
} kFinds[] = {{kAntique, 36201, 2}, {kCoins, 80, 0},      {kAntique, 36202, 1},
              {kExperience, 30, 0}, {kAntique, 36203, 3}, {kCoins, 15, 0}};

struct DiggingRecord {
    bool gotSpades = false;
    size_t holes = 0;
    npc::SDigAntiqueHistory history;
};

void dig(Player& player, const npc::CDigAntique& request)
{
    if (request.num < 1 || !takeItem(player, kSpade, request.num))
        return;
    auto& record = player.state<DiggingRecord>();
    npc::SDigAntique answer;
    for (int hole = 0; hole < request.num; ++hole) {
        const auto& find = kFinds[record.holes++ % std::size(kFinds)];
        npc::DigResult& result = answer.results.emplace_back();
        std::tie(result.kind, result.itemid, result.grade) = std::tie(find.kind, find.item, find.grade);
        if (find.kind == kCoins) {
            giveMoney(player, find.item);
        } else if (find.kind == kExperience) {
            giveExperience(player, find.item);
        } else {
            npc::AntiqueInfo& antique = record.history.antiques.emplace_back();
            antique.itemid = find.item;
            antique.grade = find.grade;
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
        if (!std::exchange(record.gotSpades, true))
            giveItem(player, kSpade, kFreeSpades);
        player.send(record.history);
    });
}

} // namespace sample
