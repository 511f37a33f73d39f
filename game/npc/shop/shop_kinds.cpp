/*
 * Describes the pages of the shop as rows of a constant table and answers from a row how its page
 * is stocked, priced and bought from. A caller finds the row with kindOf, then asks it for wares
 * and lets it send the order. A set priceColumn marks an exchange and decides the stock, the price
 * and the message alike; the plain shops are told apart by type and currency. The rows last as
 * long as the program, so pointers to them may be kept.
 */
#include "game/npc/shop/shop_kinds.h"

#include "app/session/send.h"
#include "config/rules/items.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/exam/exam_manager.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "protocol/item.h"
#include "protocol/npc.h"

#include <algorithm>

using namespace kestal::gsp;

namespace shop {
namespace {

using enum Currency;
using Exchange = item::CItemduihuan;

constexpr char kCoin[] = "set:MainControl image:Xianjin";
constexpr char kIngot[] = "set:MainControl image:bangdingyuanbao";
constexpr char kToken[] = "set:MainControl image:wencai";
constexpr char kMooncake[] = "set:MainControl10 image:yuebing";
constexpr char kStar[] = "set:MainControl image:TotalStar";
constexpr int kShopTitle = 2495;

int literaryScore()
{
    return GetKeJuManager()->getTotalWenCai();
}

int merit()
{
    return GetMainCharacter()->GetData().gongde;
}

int martialMerit()
{
    return GetPKManager()->getWuxun();
}

// The columns follow the fields of Kind. The score flags go to the server as they stand and skip
// 4, so they can't be derived from a row's place in the table.
constexpr Kind kKinds[] = {
    {eNpcSellGoods, money, kCoin, kShopTitle, kTooFewCoinsTip},
    {eNpcSellCapacity, premium, kIngot, kShopTitle, 142686},
    {eNpcSellRepair, money, kCoin, kShopTitle, kTooFewCoinsTip},
    {eNpcSellPortable, premium, kIngot, kShopTitle, 0},
    {eNpcSellWenCai, score, kToken, 2689, 144837, &Exchange::wencai, 1, literaryScore},
    {eNpcSellWuxun, score, kToken, 2706, 144866, &Exchange::wuxun, 2, martialMerit},
    {eNpcSellGongde, score, kToken, 2800, 145051, &Exchange::gongde, 3, merit},
    {eNpcSellAutumnDay, score, kMooncake, 2910, 145162, &Exchange::zhongqiu, 5},
    {eNpcSellZhanDuiSai, score, kToken, 3026, 145623, &Exchange::zhanduisai, 6},
    {eNpcSellHuoYueDu, score, kStar, 3028, 145659, &Exchange::huoyuedu, 7},
};

} // namespace

const Kind* kindOf(enumNpcSellType type)
{
    const Kind* found = std::ranges::find(kKinds, type, &Kind::type);
    return found == std::end(kKinds) ? nullptr : found;
}

int Kind::priceOf(int itemId) const
{
    // The column is a pointer to a member, so this one line reads whichever score price the row
    // names.
    if (priceColumn)
        return item::GetCItemduihuanTableInstance().getRecorder(itemId).*priceColumn;
    return currency == premium ? item::GetCYuanbaoItemTableInstance().getRecorder(itemId).price
                               : item::GetCItemAttrTableInstance().getRecorder(itemId).price;
}

std::vector<Ware> Kind::wares(int shopId) const
{
    std::vector<Ware> wares;
    if (type == eNpcSellRepair) {
        const auto& row = item::GetCXiuLiQianKunItemTableInstance().getRecorder(shopId);
        // Goods and prices are parallel lists, and the shorter one bounds the loop so that neither
        // is read past its end. A price of 0 or less gives way to the table's: with prices {50, 0}
        // the first ware costs 50 and the second is looked up.
        for (size_t index = 0; index < std::min(row.items.size(), row.prices.size()); ++index)
            wares.push_back({row.items[index], row.prices[index] > 0 ? row.prices[index] : priceOf(row.items[index])});
    } else if (priceColumn) {
        // The level in huoyueneedlv filters this one exchange: a ware that needs 40 is left out at
        // level 39 and listed at 40.
        for (const int id : rules::exchangeGoods(priceColumn))
            if (type != eNpcSellHuoYueDu ||
                item::GetCItemduihuanTableInstance().getRecorder(id).huoyueneedlv <= mainRoleLevel())
                wares.push_back({id, priceOf(id)});
    } else {
        for (const int id : item::GetNpcSellItemTableInstance().getRecorder(shopId).items)
            wares.push_back({id, priceOf(id)});
    }
    return wares;
}

void Kind::sendOrder(int64_t npcKey, int itemId, int count) const
{
    if (priceColumn) {
        Send(item::CExchangeItem(scoreFlag, itemId, count));
    } else if (type == eNpcSellPortable) {
        item::CBuySuiShenShangDian order;
        order.goodsid = itemId;
        order.num = count;
        Send(order);
    } else if (type == eNpcSellCapacity) {
        // The quick purchase goes out with NPC key 0, whatever key the caller passed.
        sendPurchase(kQuickPurchase, 0, itemId, count);
    } else {
        sendPurchase(type == eNpcSellRepair ? kRepairPurchase : kOrdinaryPurchase, npcKey, itemId, count);
    }
}

void sendPurchase(Purchase shop, int64_t npcKey, int itemId, int count)
{
    npc::CBuyItemFromNpc order;
    order.npckey = npcKey;
    order.itemid = itemId;
    order.num = count;
    order.buytype = shop;
    Send(order);
}

} // namespace shop
