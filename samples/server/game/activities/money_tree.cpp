#include "protocol/minigame.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/role/role.h"

namespace sample {
namespace {

/// Between the server and samples/features/money_tree: the player looks at the tree; its coins ripen in so many seconds
/// (32 bits), which only those hear who know it.
constexpr uint32_t kLookAtTree = 0xC7930, kTreeRipens = 0xC7931;
constexpr int kCoinsOfShake = 88, kRipeningMs = 30'000;

struct MoneyTree {
    bool isKnown = false;
    int untilRipe = 0;
};

void tellTree(const Player& player)
{
    const MoneyTree& tree = player.state<MoneyTree>();
    if (!tree.isKnown)
        return;
    GNET::OctetsStream seconds;
    seconds << (tree.untilRipe + 999) / 1000;
    player.link.send(kTreeRipens, seconds.view());
}

void shake(Player& player, const kestal::gsp::minigame::CReqMoneyTree&)
{
    MoneyTree& tree = player.state<MoneyTree>();
    if (tree.untilRipe > 0)
        return;
    tree = {.isKnown = true, .untilRipe = kRipeningMs};
    giveMoney(player, kCoinsOfShake);
    tellTree(player);
}

} // namespace

void teachMoneyTree(GameServer& server)
{
    server.on<kestal::gsp::minigame::CReqMoneyTree>(shake);
    server.on(kLookAtTree, [](Player& player, const Frame&) {
        player.state<MoneyTree>().isKnown = true;
        tellTree(player);
    });
    server.afterEntry.push_back(tellTree);
    server.onTick.push_back([](Player& player, int milliseconds) {
        int& wait = player.state<MoneyTree>().untilRipe;
        wait = std::max(wait - milliseconds, 0);
    });
}

} // namespace sample
