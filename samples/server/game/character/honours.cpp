// Titles and bought ranks. The scripts of samples/features/character are the other side of these messages.

#include "samples/server/game/character/character.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

// These messages have no struct of their own. The arguments given to send, and what numberIn
// reads, are their whole format, so a changed argument type or order changes what goes over the
// wire.
constexpr uint32_t kWearTitle = 0xC2EE1, kTitleWorn = 0xC2EE2, kTitleEarned = 0xC2EE3;
constexpr uint32_t kVipRank = 0xC04F8, kBuyVipRank = 0xC04F9;
constexpr int kNoTitle = -1, kHighestRank = 3, kRankPrice = 50;

struct Title {
    int id;
    int fromLevel;
};
constexpr Title kTitles[] = {{1, 10}, {2, 20}};

struct Honours {
    int title = kNoTitle;
    int vipRank = 0;
};

void send(const Player& player, uint32_t type, const auto&... fields)
{
    GNET::OctetsStream out;
    (out << ... << fields);
    player.link.send(type, out.view());
}

int numberIn(const Frame& request)
{
    int number = 0;
    GNET::OctetsStream(GNET::Octets(request.payload)) >> number;
    return number;
}

void describeTitles(Player& player, kestal::gsp::RoleDetail& detail)
{
    // Earned titles are not stored but worked out from the level each time: level 15 has title 1,
    // level 20 has both.
    for (const auto& [id, fromLevel] : kTitles)
        if (player.role().level >= fromLevel)
            detail.titles[id].titleid = id;
    detail.titleid = player.state<Honours>().title;
}

void wearTitle(Player& player, const Frame& request)
{
    const int title = numberIn(request);
    const auto* known = std::ranges::find(kTitles, title, &Title::id);
    // kNoTitle has no row, so it is let through first; that is how a title is taken off. The level
    // is looked at only when a row was found.
    if (title != kNoTitle && (known == std::end(kTitles) || player.role().level < known->fromLevel))
        return;
    player.state<Honours>().title = title;
    const auto tell = [&](const Player& viewer) { send(viewer, kTitleWorn, player.role().roleid, title); };
    tell(player);
    forEachOnlooker(player, tell);
}

void buyVipRank(Player& player, const Frame&)
{
    int& rank = player.state<Honours>().vipRank;
    // The rank is tested before the money, so a player at the highest rank pays nothing.
    if (rank < kHighestRank && takeYuanbao(player, kRankPrice))
        ++rank;
    send(player, kVipRank, rank); // the button waits for it
}

} // namespace

void earnTitles(const Player& player)
{
    // Sends every title the level allows, not just new ones: at level 20 title 1 is told again
    // along with title 2.
    for (const auto& [id, fromLevel] : kTitles)
        if (player.role().level >= fromLevel)
            send(player, kTitleEarned, id);
}

int titleOf(const Player& player)
{
    return player.state<Honours>().title;
}

int vipRankOf(const Player& player)
{
    return player.state<Honours>().vipRank;
}

void teachHonours(GameServer& server)
{
    // The titles are written into the role's detail before entry, while the rank goes in a message
    // of its own afterwards.
    server.beforeEntry.push_back(describeTitles);
    server.afterEntry.push_back([](Player& player) { send(player, kVipRank, player.state<Honours>().vipRank); });
    server.on(kWearTitle, wearTitle);
    server.on(kBuyVipRank, buyVipRank);
}

} // namespace sample
