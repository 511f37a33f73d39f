#include "protocol/item.h"
#include "protocol/msg.h"
#include "protocol/npc.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/bags.h"

namespace sample {
namespace {

using namespace kestal::gsp;

enum Shop { kMerchantsShop = 0, kPedlar = 4, kQuickBuy = 6 };
constexpr int kReportWithPrice = 2;
constexpr size_t kRepurchaseCells = 10;

// As the rows of samples/features/role and samples/features/shop have them.
using Prices = std::map<int, int>;
const Prices kMerchantsPrices = {
    {kPotion, 50},           {kHerb, 30},          {kElixir, 800},      {kFodder, 20},     {kFirstJar, 500},
    {kFirstJar + 1, 500},    {kFirstJar + 2, 300}, {kLastJar, 300},     {kRoughRuby, 200}, {kCutRuby, 700},
    {kPouch, 1000},          {kTigerTally, 1500},  {kRebirthPill, 400}, {kSkillBook, 300}, {kLesserTalisman, 100},
    {kGreaterTalisman, 200}, {kIronSword, 300},    {kAzureSword, 2000}, {kRobe, 400},      {kBoots, 250}};
const Prices kPedlarsPrices = {{kPotion, 60}, {kHerb, 40}, {kFodder, 25}};
const Prices kQuickPrices = {{kElixir, 8}, {kPouch, 10},      {kSpade, 2},       {kBloodEssence, 6},
                             {37741, 5},   {kSmallPurse, 10}, {kFullPurse, 100}, {kMoneyChest, 600}};
const std::map<int, const Prices*> kPrices = {
    {kMerchantsShop, &kMerchantsPrices}, {kPedlar, &kPedlarsPrices}, {kQuickBuy, &kQuickPrices}};
// Pelts are no ware of a shop.
constexpr int kBuyPelts = 9011, kPaidForPeltsTip = 149003, kPeltPrice = 40;

const Prices kSellPrices = {{kIronSword, 100}, {kAzureSword, 700}, {kRobe, 130}, {kBoots, 80}};

void buy(Player& player, const npc::CBuyItemFromNpc& order)
{
    const auto shop = kPrices.find(order.buytype);
    if (shop == kPrices.end() || !shop->second->contains(order.itemid) || order.num > 999)
        return;
    const int total = shop->second->at(order.itemid) * order.num;
    if (!(order.buytype == kQuickBuy ? takeYuanbao(player, total) : takeMoney(player, total)))
        return;
    giveItem(player, order.itemid, order.num);
    noteItemBought(player, order.itemid);
    msg::SBuyItemMsg report;
    report.kind = kReportWithPrice;
    report.values = {order.itemid, order.num, total};
    if (order.buytype != kQuickBuy)
        player.send(report);
}

void sendRepurchaseBag(const Player& player)
{
    Bag& sold = recordOf(player).bags[BagTypes::REPURCHASE];
    sold.capacity = kRepurchaseCells;
    if (sold.items.size() > kRepurchaseCells)
        sold.items.erase(sold.items.begin(), sold.items.end() - kRepurchaseCells);
    for (int position = 0; Item & stack : sold.items)
        stack.position = position++;
    player.send(item::SGetBagInfo(BagTypes::REPURCHASE, sold));
}

void sell(Player& player, const npc::CSellItemToNpc& offer)
{
    for (const int key : offer.itemkeys) {
        const Item* piece = findItem(player, BagTypes::BAG, key);
        if (!piece || !kSellPrices.contains(piece->id))
            continue;
        giveMoney(player, kSellPrices.at(piece->id));
        recordOf(player).bags[BagTypes::REPURCHASE].items.push_back(*piece);
        setStackCount(player, BagTypes::BAG, key, 0);
    }
    sendRepurchaseBag(player);
}

void buyBack(Player& player, const npc::CRepurchaseFromNpc& order)
{
    const Item* piece = findItem(player, BagTypes::REPURCHASE, order.itemkey);
    if (!piece || !takeMoney(player, kMerchantsPrices.at(piece->id)))
        return;
    giveItem(player, piece->id);
    setStackCount(player, BagTypes::REPURCHASE, order.itemkey, 0);
}

void buyPelts(Player& player, int64_t)
{
    const int count = itemCount(player, kPelt);
    if (count == 0 || !takeItem(player, kPelt, count))
        return;
    giveMoney(player, int64_t{count} * kPeltPrice);
    tell(player, kPaidForPeltsTip);
}

} // namespace

void teachShops(GameServer& server)
{
    server.onVisitNpc.push_back([](Player& player, int baseId, npc::SVisitNpc& offer) {
        if (baseId == kMerchant && itemCount(player, kPelt) > 0)
            offer.services.push_back(kBuyPelts);
        return Visit::goesOn;
    });
    server.onService[kBuyPelts] = buyPelts;
    server.on<npc::CBuyItemFromNpc>(buy);
    server.on<npc::CSellItemToNpc>(sell);
    server.on<npc::CRepurchaseFromNpc>(buyBack);
    server.on<item::CGetBagInfo>([](Player& player, const item::CGetBagInfo& request) {
        if (request.bagid == BagTypes::REPURCHASE)
            sendRepurchaseBag(player);
        else
            player.send(item::SGetBagInfo(request.bagid, recordOf(player).bags[request.bagid]));
    });
}

} // namespace sample
