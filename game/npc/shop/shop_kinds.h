#pragma once

#include <cstdint>
#include <vector>

namespace kestal::gsp::item {
struct CItemduihuan;
}

enum enumNpcSellType : int {
    eNpcSellGoods = 0,
    eNpcSellCapacity = 2,
    eNpcSellRepair = 5,
    eNpcSellPortable = 9,
    eNpcSellWenCai = 11,
    eNpcSellWuxun = 12,
    eNpcSellGongde = 13,
    eNpcSellAutumnDay = 14,
    eNpcSellZhanDuiSai = 15,
    eNpcSellHuoYueDu = 16,
    eNpcSellNone = 17,
};

namespace shop {

enum class Currency { money, premium, score };

/// The shops that a request to buy can name.
enum Purchase { kOrdinaryPurchase = 0, kRepairPurchase = 4, kQuickPurchase = 6 };
void sendPurchase(Purchase shop, int64_t npcKey, int itemId, int count);

inline constexpr int kNoCountTip = 140947, kTooFewCoinsTip = 100003;

struct Ware {
    int itemId = 0;
    int price = 0;
    /// In the repurchase bag; 0 for the shop's own goods.
    int key = 0;
};

/// All that tells one page of the shop from another.
struct Kind {
    enumNpcSellType type;
    Currency currency;
    const char* picture;
    int titleText;
    /// For a balance that is too small; 0 closes the shop instead.
    int refusalTip;

    // Of the exchanges.
    int kestal::gsp::item::CItemduihuan::*priceColumn = nullptr;
    /// What the server calls the score.
    int8_t scoreFlag = 0;
    /// Null for a score that only the shop keeps: it asks the server at each opening.
    int (*score)() = nullptr;

    bool buysBack() const { return currency != Currency::score && type != eNpcSellCapacity; }
    /// Exchanges have no shop id.
    std::vector<Ware> wares(int shopId) const;
    /// The price that the tables name; 0 without a row.
    int priceOf(int itemId) const;
    void sendOrder(int64_t npcKey, int itemId, int count) const;
};

/// Null for a type that is no shop.
const Kind* kindOf(enumNpcSellType type);

} // namespace shop
