#include "protocol/item.h"
#include "protocol/msg.h"
#include "protocol/npc.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/bags.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

using namespace kestal::gsp;

enum Shop { kMerchantsShop = 0, kPedlar = 4, kQuickBuy = 6 };
constexpr int kReportWithPrice = 2;
constexpr size_t kRepurchaseCells = 10;
constexpr int kMostAtOnce = 999, kPedlarsList = 1;

// Pelts are no ware of a shop.
constexpr int kBuyPelts = 9011, kPaidForPeltsTip = 149003, kPeltPrice = 40;
constexpr int kNotSoldHereTip = 149004;

int priceIn(const std::map<int, int>& prices, int ware)
{
    const auto found = prices.find(ware);
    return found != prices.end() ? found->second : 0;
}

/// Empty for a villager who sells nothing.
std::span<const int> waresOf(int npcBaseId)
{
    const auto found = rows::NpcSellItem::items.find(npcBaseId);
    return found != rows::NpcSellItem::items.end() ? found->second : std::span<const int>();
}

/// 0 for what is no ware of that shop.
int priceOf(const Player& player, const npc::CBuyItemFromNpc& order)
{
    switch (order.buytype) {
    case kMerchantsShop: {
        const bool isSold = std::ranges::count(waresOf(npcBaseOf(player, order.npckey)), order.itemid) > 0;
        return isSold ? priceIn(rows::CItemAttr::price, order.itemid) : 0;
    }
    case kPedlar: {
        const std::vector<int>& wares = rows::CXiuLiQianKunItem::items.at(kPedlarsList);
        const std::vector<int>& prices = rows::CXiuLiQianKunItem::prices.at(kPedlarsList);
        const auto place = std::ranges::find(wares, order.itemid) - wares.begin();
        return place < std::ssize(prices) ? prices[place] : 0;
    }
    case kQuickBuy: return priceIn(rows::CYuanbaoItem::price, order.itemid);
    default: return 0;
    }
}

void buy(Player& player, const npc::CBuyItemFromNpc& order)
{
    const int total = priceOf(player, order) * std::min<int>(order.num, kMostAtOnce);
    if (total == 0 || order.num > kMostAtOnce)
        return tell(player, kNotSoldHereTip);
    if (!(order.buytype == kQuickBuy ? takeYuanbao(player, total) : takeMoney(player, total)))
        return;
    giveItem(player, order.itemid, order.num);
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
        const int price = piece ? priceIn(rows::CEquipEffect::sellpricecoef, piece->id) : 0;
        if (price == 0)
            continue;
        giveMoney(player, price);
        recordOf(player).bags[BagTypes::REPURCHASE].items.push_back(*piece);
        setStackCount(player, BagTypes::BAG, key, 0);
    }
    sendRepurchaseBag(player);
}

void buyBack(Player& player, const npc::CRepurchaseFromNpc& order)
{
    const Item* piece = findItem(player, BagTypes::REPURCHASE, order.itemkey);
    if (!piece || !takeMoney(player, priceIn(rows::CItemAttr::price, piece->id)))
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
    server.onVisitNpc.push_back([](Player&, int baseId, npc::SVisitNpc& offer) {
        if (!waresOf(baseId).empty())
            offer.services.push_back(npc::NpcServices::NPC_SELL);
        return Visit::goesOn;
    });
    addService(server, kMerchant, npc::NpcServices::SELL_ITEM_TONPC);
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
