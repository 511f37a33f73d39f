// What the player earns in contests and for good deeds buys prizes.

#include "protocol/item.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

using namespace kestal::gsp;

struct Scores {
    std::map<int, int> amounts = {{kLiteraryScore, 120}, {kArenaScore, 45},   {kMeritScore, 300},
                                  {kFestivalScore, 150}, {kContestScore, 60}, {kDiligenceScore, 200}};
};

using namespace rows::CItemduihuan;
const std::map<int, std::map<int, int>> kPrizes = {
    {kLiteraryScore, wencai},   {kArenaScore, wuxun},        {kMeritScore, gongde},
    {kFestivalScore, zhongqiu}, {kContestScore, zhanduisai}, {kDiligenceScore, huoyuedu},
};

void tellScore(const Player& player, int8_t kind)
{
    player.send(item::SExchangeSuc(kind, scoreOf(player, kind)));
}

void exchange(Player& player, const item::CExchangeItem& order)
{
    const auto prizes = kPrizes.find(order.flag);
    if (prizes == kPrizes.end() || !prizes->second.contains(order.itemid))
        return;
    int& score = scoreOf(player, order.flag);
    const int price = prizes->second.at(order.itemid);
    if (order.number < 1 || order.number > score / price)
        return;
    score -= order.number * price;
    giveItem(player, order.itemid, order.number);
    tellScore(player, order.flag);
}

} // namespace

int& scoreOf(const Player& player, int8_t kind)
{
    return player.state<Scores>().amounts[kind];
}

void teachExchanges(GameServer& server)
{
    server.on<item::CExchangeItem>(exchange);
    server.on<item::CReqScore>([](Player& player, const item::CReqScore& request) {
        if (kPrizes.contains(request.flag))
            tellScore(player, request.flag);
    });
}

} // namespace sample
