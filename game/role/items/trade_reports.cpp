/*
 * Tells the player what a shop trade did. handleTradeReports registers one handler for each of the
 * two messages: a purchase becomes a tip chosen by the message's kind and number of values, and a
 * sale becomes one chat line per item sold. Both find their items through rowOf and stay silent
 * about an item without a row.
 */
#include "config/item.h"
#include "game/handling.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/registration.h"
#include "game/social/chat/chat.h"
#include "protocol/msg.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

enum Purchase { kOneKind = 1, kWithPrice, kSeveralKinds };

constexpr int kBoughtTip = 100009;
constexpr int kBoughtForTip = 100010;
constexpr int kForBothMoneysTip = 100011;
constexpr int kForMoneyTip = 100069;
constexpr int kForSMoneyTip = 100070;

const item::CItemAttr* rowOf(int baseId)
{
    // The table answers an unknown id with a row whose own id is kNoId. Turning that into null
    // lets callers test one pointer.
    const auto& row = item::GetCItemAttrTableInstance().getRecorder(baseId);
    return row.id == XMLCONFIG::kNoId ? nullptr : &row;
}

/// Pairs of an item and its count, then the two moneys.
void reportSeveral(const std::vector<int>& values)
{
    std::wstring names;
    // The last two values are the moneys, so the loop must stop before them: with 6 values, i is 0
    // and 2, and values[4] and values[5] remain.
    for (size_t i = 0; i + 2 < values.size(); i += 2) {
        const item::CItemAttr* row = rowOf(values[i]);
        // One unknown item drops the whole tip, not just its own name.
        if (!row)
            return;
        names += (i == 0 ? L"1" : L"、1") + row->units + row->name;
    }
    const int money = values[values.size() - 2], sMoney = values.back();
    if (money != 0 || sMoney != 0)
        ShowTip(sMoney == 0  ? kForMoneyTip
                : money == 0 ? kForSMoneyTip
                             : kForBothMoneysTip,
                {{L"Items", names}, {L"Money", money}, {L"SMoney", sMoney}});
}

void reportWithPrice(const item::CItemAttr& row, int count, int money)
{
    ShowTip(kBoughtForTip, {{L"Unit", row.units}, {L"ItemName", row.name}, {L"ItemNumber", count}, {L"Money", money}});
    // The shop dialog may not exist when the report arrives; the tip is shown either way.
    if (CNpcSellItemDlg* shop = CNpcSellItemDlg::GetSingleton())
        shop->noteBought(row.id);
}

void reportPurchase(const msg::SBuyItemMsg& report)
{
    const std::vector<int>& values = report.values;
    const size_t count = values.size();
    const item::CItemAttr* row = values.empty() ? nullptr : rowOf(values[0]);
    if (!row)
        return;
    // The number of values is checked along with the kind because the branches read fixed places
    // in the list. Any other combination shows nothing.
    if (report.kind == kOneKind && count == 1)
        ShowTip(kBoughtTip, {{L"Item", row->name}});
    else if (report.kind == kWithPrice && count == 3)
        reportWithPrice(*row, values[1], values[2]);
    else if (report.kind == kSeveralKinds && (count == 4 || count == 6 || count == 8))
        reportSeveral(values);
}

void reportSale(const msg::SSellItemMsg& report)
{
    constexpr int kPaidInMoney = 1;
    for (const msg::SellItemUnit& sold : report.items) {
        if (const item::CItemAttr* row = rowOf(sold.itemid)) {
            const int tip = sold.moneytype == kPaidInMoney ? kForMoneyTip : kForSMoneyTip;
            const std::wstring text = TipText(tip, {row->units, row->name, sold.num});
            ChatMessageLine(text, ui::isRichText(text));
        }
    }
}

} // namespace

void game::handleTradeReports()
{
    ProtocolHandlers::instance().on<msg::SBuyItemMsg>(reportPurchase);
    ProtocolHandlers::instance().on<msg::SSellItemMsg>(reportSale);
}
