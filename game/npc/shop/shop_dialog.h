#pragma once

#include "game/npc/shop/shop_cell.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/editbox.h"
#include "gui/widgets/group_button.h"
#include "ui/framework/dialog.h"
#include "ui/kit/pager.h"

#include <map>

enum ExpandCapacityType : int { eExpandPetCapacity, eExpandBagCapacity };

/// The one shop window: an NPC's goods, what can be bought back, and the exchanges of scores. Each opening sets all
/// that it shows from a `shop::Kind`.
///
///     CNpcSellItemDlg::GetSingletonDialogAndShowIt()->ExchangeGongde();
class CNpcSellItemDlg : public CSingletonDialog<CNpcSellItemDlg> {
public:
    // Its pages: shop_dialog.cpp.
    CNpcSellItemDlg();
    void OnCreate() override;
    void OnClose() override;
    void DestroyDialog() override;

    /// `opener` is a window's name. The shop that shows already keeps its page and its selection.
    void AddNpcSellItem(int shopId, const gui::String& opener, int64_t npcKey, enumNpcSellType type);
    void BuyExpandCapacityItem(ExpandCapacityType what);
    void ExchangeWenCai() { openExchange(eNpcSellWenCai); }
    void ExchangeWuxun() { openExchange(eNpcSellWuxun); }
    void ExchangeGongde() { openExchange(eNpcSellGongde); }
    void ExchangeAutumnDayScore() { openExchange(eNpcSellAutumnDay); }
    void ExchangeZhanDuiSaiScore() { openExchange(eNpcSellZhanDuiSai); }
    void ExchangeHuoYueDuShangChengScore() { openExchange(eNpcSellHuoYueDu); }

    /// Holds in place of the table's price, except in the repair shop and the exchanges.
    void UpdateItemPrice(int itemId, int price);
    /// The repurchase bag has changed.
    void UpdateRepurchaseItem();

    // Choosing and buying: shop_purchase.cpp.
    void ClearSelectItemState();
    /// A ware that was chosen since the order stays chosen.
    void noteBought(int itemId);
    void OnAutunmDayScoreChange(int score) { setScore(eNpcSellAutumnDay, score); }
    void OnZhanDuiSaiScoreChange(int score) { setScore(eNpcSellZhanDuiSai, score); }
    void OnHuoYueDuShangChengScoreChange(int score) { setScore(eNpcSellHuoYueDu, score); }

private:
    static constexpr int kPageSize = 10;
    static constexpr int kMostAtOnce = 99;

    void openExchange(enumNpcSellType type);
    void open(const shop::Kind& kind, std::vector<shop::Ware> wares, int countLimit = kMostAtOnce);
    void HandleSelectTab();
    void turnPage();
    void UpdataPageItem();
    bool showsRepurchase() const { return m_repurchaseTab->isSelected(); }
    /// What is bought back is paid like ordinary goods.
    const shop::Kind& shownKind() const { return showsRepurchase() ? *shop::kindOf(eNpcSellGoods) : *m_kind; }

    void HandleItemUnitClick(SellItemUnit& unit, const gui::MouseEventArgs& click);
    void select(SellItemUnit& unit, int count);
    void describe(const SellItemUnit& unit);
    void limitCount(int most);
    void setCount(int count) { m_count->setText(std::to_string(count)); }
    int count() const;
    int64_t total() const { return m_selected ? int64_t{m_selected->ware().price} * count() : 0; }

    /// A price is paid from one of the two premium balances, but both are shown as one.
    struct Balance {
        int64_t shown;
        int64_t spendable;
    };
    Balance balance() const;
    void setScore(enumNpcSellType type, int score);
    void showBalance();
    void RefreshBuyItemNeedMoney();
    void HandleBuyBtnClick();
    void buyBack();
    void SendBuyItemMsg();

    Child<> m_title{this, "NpcSellItem/sellDialog/title/name"};
    Child<gui::GroupButton> m_goodsTab{this, "NpcSellItem/tab1", gui::GroupButton::EventSelectStateChanged,
                                       &CNpcSellItemDlg::HandleSelectTab};
    Child<gui::GroupButton> m_repurchaseTab{this, "NpcSellItem/tab11", gui::GroupButton::EventSelectStateChanged,
                                            &CNpcSellItemDlg::HandleSelectTab};
    Child<gui::Editbox> m_count{this, "NpcSellItem/num", gui::Window::EventTextChanged,
                                &CNpcSellItemDlg::RefreshBuyItemNeedMoney};
    Child<> m_total{this, "NpcSellItem/money"};
    Child<> m_balance{this, "NpcSellItem/money1"};
    Children<gui::Window, 2> m_currencies{
        this, {"NpcSellItem/sellDialog/MoneyBack/Money", "NpcSellItem/sellDialog/MoneyBack/Money1"}};
    Child<> m_wareName{this, "NpcSellItem/sellDialog/shuoming/name"};
    Child<gui::RichEditbox> m_wareTips{this, "NpcSellItem/sellDialog/shuoming/main"};
    Button m_buy{this, "NpcSellItem/buyBtn", &CNpcSellItemDlg::HandleBuyBtnClick};
    ui::Pager m_pager{this, kPageSize, {"NpcSellItem/UpPage", "NpcSellItem/NextPage"}, &CNpcSellItemDlg::turnPage};
    std::deque<SellItemUnit> m_units;
    gui::String m_usualTabCaption;

    const shop::Kind* m_kind = shop::kindOf(eNpcSellGoods);
    gui::String m_opener;
    int64_t m_npcKey = -1;
    int m_shopId = -1;
    std::vector<shop::Ware> m_wares;
    std::map<int, int> m_changedPrices;
    std::map<enumNpcSellType, int> m_scores;
    /// Never an empty one.
    SellItemUnit* m_selected = nullptr;
    int m_countLimit = kMostAtOnce;
};
