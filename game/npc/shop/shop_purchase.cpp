/*
 * Handles choosing and buying a ware in the shop dialog. A click selects a unit, which fills in
 * its name, tips and count, and further clicks on it raise the count. The buy button checks the
 * selection, the count and the balance in that order, then sends a repurchase or an order. These
 * steps share m_selected, which is null while nothing is chosen; buyBack and SendBuyItemMsg read
 * it untested and rely on HandleBuyBtnClick to have checked it.
 */
#include "config/item.h"
#include "game/npc/shop/shop_dialog.h"

#include "app/session/send.h"
#include "game/role/bag/money_colour.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/item_tips/tips_maker.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/npc.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kNothingChosenTip = 140948;
constexpr uint32_t kBeyondBalance = 0xFFFF0000;

/// Of no use to a beginner, who is asked first.
constexpr int kSpadeLevel = 40, kReallyBuySpadeTip = 142619;

} // namespace

void CNpcSellItemDlg::HandleItemUnitClick(SellItemUnit& unit, const gui::MouseEventArgs& click)
{
    const bool byStacks = click.button == CEGUI::RightButton;
    if (unit.isEmpty() || (byStacks && showsRepurchase()))
        return ClearSelectItemState();

    // A left click counts by one, a right click by full stacks, and the floor of 1 keeps the
    // division below from dividing by zero. With stacks of 20, a count of 25 becomes 20 * (25 / 20
    // + 1) = 40, the next whole stack, and 40 becomes 60.
    const int step =
        byStacks ? std::max(item::GetCItemAttrTableInstance().getRecorder(unit.ware().itemId).maxNum, 1) : 1;
    if (&unit != m_selected)
        select(unit, step);
    else if (!showsRepurchase())
        setCount(step * (count() / step + 1));
}

void CNpcSellItemDlg::select(SellItemUnit& unit, int count)
{
    if (m_selected)
        m_selected->SetSelectedState(false);
    m_selected = &unit;
    unit.SetSelectedState(true);
    describe(unit);

    const shop::Currency currency = shownKind().currency;
    // Testing the price first also guards the division. With 250 coins and a price of 100 the
    // limit is 2, and with 50 coins it is still 1. m_countLimit must be at least 1, as std::clamp
    // needs its bounds in order. Scores get no limit here; a total beyond them is refused at the
    // buy button.
    if (const int price = unit.ware().price; price > 0 && currency != shop::Currency::score) {
        const int64_t means =
            currency == shop::Currency::premium ? GetMainRoleDataManager()->GetYuanBaoNumber() : packMoney();
        // One can always be chosen, so that the refusal says what lacks.
        limitCount(static_cast<int>(std::clamp<int64_t>(means / price, 1, m_countLimit)));
    }
    setCount(count);
    // A ware is bought back whole: buyBack sends its key and no count, so the field is locked.
    m_count->setEnabled(!showsRepurchase());
    if (!showsRepurchase())
        m_count->SelectAll();
}

void CNpcSellItemDlg::ClearSelectItemState()
{
    if (SellItemUnit* unit = std::exchange(m_selected, nullptr))
        unit->SetSelectedState(false);
    m_count->setText({});
    m_count->disable();
    m_wareName->setText({});
    m_wareTips->Clear();
    m_wareTips->Refresh();
}

void CNpcSellItemDlg::noteBought(int itemId)
{
    if (m_selected && m_selected->ware().itemId == itemId)
        ClearSelectItemState();
}

void CNpcSellItemDlg::describe(const SellItemUnit& unit)
{
    if (unit.isEmpty())
        return;
    const shop::Ware& ware = unit.ware();
    ui::setPlainText(*m_wareName, item::GetCItemAttrTableInstance().getRecorder(ware.itemId).name);
    // A ware with a key is looked up in the repurchase bag, so that the tips describe that very
    // item. Without a key, or when the bag doesn't hold it, they are made from the item id alone.
    if (const CRoleItem* sold =
            ware.key ? GetRoleItemManager()->FindItemByBagAndThisID(ware.key, BagTypes::REPURCHASE) : nullptr)
        Tip::Item::CTipsMaker::MakeTips(*sold, *m_wareTips, true);
    else
        Tip::Item::CTipsMaker::MakeTips(ware.itemId, *m_wareTips, nullptr, true);
    m_wareTips->HandleTop();
}

void CNpcSellItemDlg::limitCount(int most)
{
    m_count->SetOnlyNumberMode(true, most);
}

int CNpcSellItemDlg::count() const
{
    return gui::toInt(*m_count);
}

// What is shown may be more than one purchase can cost. With 30 free and 50 bound the player reads
// 80, but a total of 60 is refused, because the larger of the two purses holds 50.
CNpcSellItemDlg::Balance CNpcSellItemDlg::balance() const
{
    const shop::Kind& kind = shownKind();
    if (kind.currency == shop::Currency::premium) {
        const CMainRoleDataManager& role = *GetMainRoleDataManager();
        const int64_t free = role.GetYuanBaoNumber(), bound = role.GetBindYuanBaoNumber();
        return {free + bound, std::max(free, bound)};
    }
    // A score without a function of its own comes from m_scores, which setScore fills; until then
    // it counts as 0.
    const auto told = m_scores.find(kind.type);
    const int64_t amount = kind.currency != shop::Currency::score ? packMoney()
                           : kind.score                           ? kind.score()
                           : told != m_scores.end()               ? told->second
                                                                  : 0;
    return {amount, amount};
}

void CNpcSellItemDlg::setScore(enumNpcSellType type, int score)
{
    m_scores[type] = score;
    showBalance();
}

void CNpcSellItemDlg::showBalance()
{
    const int64_t amount = balance().shown;
    gui::of(*m_balance).SetTextColor(GetMoneyColor(amount), std::to_string(amount));
    RefreshBuyItemNeedMoney();
}

void CNpcSellItemDlg::RefreshBuyItemNeedMoney()
{
    if (!m_selected)
        return ui::setText(*m_total, {});
    gui::of(*m_total).SetTextColor(total() > balance().spendable ? kBeyondBalance : GetMoneyColor(total()),
                                   std::to_string(total()));
}

void CNpcSellItemDlg::HandleBuyBtnClick()
{
    const shop::Kind& kind = shownKind();
    if (!m_selected)
        return ShowTip(kNothingChosenTip);
    if (count() == 0)
        return ShowTip(shop::kNoCountTip);
    if (kind.type == eNpcSellPortable && total() > packMoney())
        return ShowTip(shop::kTooFewCoinsTip);
    // A row whose refusalTip is 0, such as eNpcSellPortable, closes the dialog here instead of
    // explaining.
    if (total() > balance().spendable)
        return kind.refusalTip ? ShowTip(kind.refusalTip) : OnClose();
    showsRepurchase() ? buyBack() : SendBuyItemMsg();
}

void CNpcSellItemDlg::buyBack()
{
    if (GetRoleItemManager()->IsBagFull())
        return ShowTip(kNoRoomInBagTip);
    npc::CRepurchaseFromNpc order;
    order.npckey = m_npcKey;
    // The key must be read before ClearSelectItemState sets m_selected to null.
    order.itemkey = m_selected->ware().key;
    Send(order);
    ClearSelectItemState();
}

void CNpcSellItemDlg::SendBuyItemMsg()
{
    const int itemId = m_selected->ware().itemId;
    // The row, NPC key, item and count are bound by value now, because a question may be answered
    // after the selection or the count field has changed.
    const auto order = [send = std::bind_front(&shop::Kind::sendOrder, m_kind, m_npcKey, itemId, count())] {
        GetMainRoleDataManager()->purchase.sendBy(send);
    };
    // buysBack keeps the question to the money and premium shops other than eNpcSellCapacity. A
    // role of level 39 is asked, one of level 40 is not.
    if (itemId == kDiggingSpade && mainRoleLevel() < kSpadeLevel && m_kind->buysBack()) {
        Ask(this, eConfirmBuyBaoChan, TipText(kReallyBuySpadeTip), order);
        return;
    }
    order();
    if (m_kind->type == eNpcSellCapacity)
        setCount(1);
}
