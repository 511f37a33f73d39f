/*
 * Opens the shop window for its different kinds and fills its pages. The public openings choose a
 * `shop::Kind` and its wares and pass them to open, which sets the captions and brings the goods
 * tab up through HandleSelectTab. The pager calls turnPage when the page changes, and
 * UpdataPageItem fills the cells from `m_wares` or from the repurchase bag. `m_kind`, `m_wares`
 * and `m_selected` are shared by these steps, so the first two must be set before a tab is
 * handled.
 */
#include "game/npc/shop/shop_dialog.h"

#include "app/session/send.h"
#include "config/item.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/exam/exam_manager.h"
#include "game/npc/shop/bag_in_turn.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "gui/text/strings.h"
#include "protocol/item.h"
#include "ui/boxes/message_manager.h"
#include "ui/kit/grey_while.h"
#include "ui/kit/number_pad.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kBuyText = 2090, kBuyAndUseText = 2093, kExchangeTabText = 2494;
constexpr int kCountDigits = 3;

} // namespace

CNpcSellItemDlg::CNpcSellItemDlg()
    : CSingletonDialog("NpcSellItemDlg.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED)
{
    // A deque leaves its elements where they are when it grows, so the references in the tap
    // handlers and the pointer `m_selected` stay valid.
    for (int number = 1; number <= kPageSize; ++number)
        m_units.emplace_back(this, ui::numberedName("NpcSellItem/backimage/Item", number));
}

void CNpcSellItemDlg::OnCreate()
{
    // Kept because open replaces the caption for exchanges and has to restore it for ordinary
    // shops.
    m_usualTabCaption = m_goodsTab->getText();
    m_goodsTab->setGroupID(0);
    m_repurchaseTab->setGroupID(0);
    m_goodsTab->setID(0);
    m_repurchaseTab->setID(1);
    m_wareTips->setReadOnly(true);

    for (SellItemUnit& unit : m_units) {
        unit.prepare();
        const auto onTap = [this, &unit](const gui::MouseEventArgs& tap) { HandleItemUnitClick(unit, tap); };
        subscribe(unit.back(), gui::Window::EventMouseClick, onTap);
        subscribe(unit.icon(), gui::ItemCell::EventCellClick, onTap);
    }

    m_count->setReadOnly(true);
    m_count->setMaxTextLength(kCountDigits);
    limitCount(kMostAtOnce);
    setCount(0);
    m_count->disable();
    subscribe(*m_count, gui::Window::EventMouseClick, [this] { CNumInputDlg::OpenFor(*m_count); });

    GetRoleItemManager()->RemoveBag(BagTypes::REPURCHASE); // it may have come after the last shop had closed
    // These balances can change while the shop is open. The scores of the autumn, team contest and
    // HuoYueDu exchanges come in through setScore instead.
    listen(GetRoleItemManager()->EventPackMoneyChange, &CNpcSellItemDlg::showBalance);
    listen(GetMainRoleDataManager()->EventYuanBaoNumberChange, &CNpcSellItemDlg::showBalance);
    listen(GetMainRoleDataManager()->EventBindYuanBaoNumberChange, &CNpcSellItemDlg::showBalance);
    listen(GetMainCharacter()->EventGongdeChange, &CNpcSellItemDlg::showBalance);
    listen(GetKeJuManager()->EventWencaiChange, &CNpcSellItemDlg::showBalance);
    listen(GetPKManager()->EventWuxunChange, &CNpcSellItemDlg::showBalance);
    ui::greyWhile(*this, *m_buy, [] { return GetMainRoleDataManager()->purchase.isWaiting(); });
    shop::putBagAway();
}

void CNpcSellItemDlg::OnClose()
{
    const gui::String opener = std::exchange(m_opener, {});
    // A question about a purchase must not outlive the shop in which it was asked.
    for (const eConfirmType type : {eConfirmBuyItem, eConfirmBuyBaoChan})
        GetMessageManager()->CloseConfirmBox(type, true);
    CDialog::OnClose();
    shop::returnToBagIfItIs(opener);
}

void CNpcSellItemDlg::DestroyDialog()
{
    // The repurchase bag goes with the dialog, so the next shop finds none and HandleSelectTab
    // asks for it anew. The manager may already be gone by then, hence the test.
    CSingletonDialog::DestroyDialog();
    if (const auto items = GetRoleItemManager())
        items->RemoveBag(BagTypes::REPURCHASE);
}

void CNpcSellItemDlg::AddNpcSellItem(int shopId, const gui::String& opener, int64_t npcKey, enumNpcSellType type)
{
    const shop::Kind* kind = shop::kindOf(type);
    // An unknown type changes nothing. Kind, NPC and shop id must all match for the shop to count
    // as the one already shown; the same shop id at another NPC is opened afresh.
    if (!kind || (kind == m_kind && npcKey == m_npcKey && shopId == m_shopId))
        return;
    m_opener = opener;
    m_npcKey = npcKey;
    m_shopId = shopId;
    open(*kind, kind->wares(shopId));
}

void CNpcSellItemDlg::BuyExpandCapacityItem(ExpandCapacityType what)
{
    const shop::Kind& kind = *shop::kindOf(eNpcSellCapacity);
    // Forgets the last NPC's shop, so that its keys are not taken for those of this opening.
    m_npcKey = m_shopId = -1;
    GetWindow()->moveToFront();
    // The bag's expansion is a single ware with the usual limit of 99. The pet wares depend on the
    // present pet capacity and are limited to one at a time.
    if (what == eExpandBagCapacity)
        open(kind, {{kFirstBagExpansion, kind.priceOf(kFirstBagExpansion)}});
    else
        open(kind, kind.wares(GetMainRoleDataManager()->GetPetCapacity()), 1);
}

void CNpcSellItemDlg::openExchange(enumNpcSellType type)
{
    const shop::Kind& kind = *shop::kindOf(type);
    m_npcKey = m_shopId = -1;
    // Relies on the order of the enum: a new exchange needs its value on the right side of
    // eNpcSellAutumnDay, or its score is requested wrongly or not at all.
    if (type >= eNpcSellAutumnDay) // the other scores are asked for by their keepers
        Send(item::CReqScore(kind.scoreFlag));
    open(kind, kind.wares(m_shopId));
}

void CNpcSellItemDlg::open(const shop::Kind& kind, std::vector<shop::Ware> wares, int countLimit)
{
    // Set first, because HandleSelectTab below reads the kind for its currency picture and the
    // wares for the number of entries.
    m_kind = &kind;
    m_wares = std::move(wares);
    m_countLimit = countLimit;
    limitCount(countLimit);

    ui::setPlainText(*m_title, StringText(kind.titleText));
    ui::setPlainText(*m_buy, StringText(kind.type == eNpcSellCapacity ? kBuyAndUseText : kBuyText));
    ui::setText(*m_goodsTab, kind.priceColumn ? gui::fromWide(StringText(kExchangeTabText)) : m_usualTabCaption);
    m_repurchaseTab->setVisible(kind.buysBack());
    // Selecting a tab that is already selected changes no state and raises no event, so the
    // handler is called directly in that case. Otherwise the event calls it.
    if (m_goodsTab->isSelected())
        HandleSelectTab();
    else
        m_goodsTab->setSelected(true);
    // The first ware starts out chosen with a count of 1. The test keeps an empty cell from being
    // selected when there are no wares.
    if (!m_units.front().isEmpty())
        select(m_units.front(), 1);
}

void CNpcSellItemDlg::HandleSelectTab()
{
    for (const auto& picture : m_currencies)
        showCurrency(*picture, shownKind().picture);
    // The repurchase tab has no entries to page through: its cells read the bag by position, 0 to
    // 9.
    m_pager.reset(showsRepurchase() ? 0 : static_cast<int>(m_wares.size()));
    showBalance();
    // Asked for only when the bag is not there yet. UpdateRepurchaseItem redraws the page once it
    // has changed.
    if (showsRepurchase() && !GetRoleItemManager()->HasBag(BagTypes::REPURCHASE))
        Send(item::CGetBagInfo(BagTypes::REPURCHASE, m_npcKey));
}

// The selection points to a cell, not to a ware, so it is dropped before the cells get other
// wares.
void CNpcSellItemDlg::turnPage()
{
    ClearSelectItemState();
    UpdataPageItem();
}

void CNpcSellItemDlg::UpdataPageItem()
{
    const auto wareAt = [this](int cell) -> shop::Ware {
        if (showsRepurchase()) {
            const CRoleItem* sold = GetRoleItemManager()->FindItemByBagIDAndPos(BagTypes::REPURCHASE, cell);
            return sold ? shop::Ware{sold->GetBaseID(), sold->GetItemAttr().price, sold->GetKey()} : shop::Ware{};
        }
        // Cells past the last entry get a default ware and are cleared: 23 wares leave cells 3 to
        // 9 of the third page empty.
        const std::optional<int> entry = m_pager.entryAt(cell);
        shop::Ware ware = entry ? m_wares[*entry] : shop::Ware{};
        // A ware listed at 500 with a changed price of 450 is sold at 450. In the repair shop and
        // the exchanges it stays at 500, and a changed price of 0 or less is ignored.
        if (const int price = valueOr(m_changedPrices, ware.itemId);
            price > 0 && !m_kind->priceColumn && m_kind->type != eNpcSellRepair)
            ware.price = price;
        return ware;
    };

    // Noted before the cells are refilled, to see whether the chosen cell still holds the same
    // piece. If sold piece 31 gives way to 44 there, the selection is cleared; if only a price
    // changed, the key is the same and it stays.
    const int selectedKey = m_selected ? m_selected->ware().key : 0;
    for (int cell = 0; cell < kPageSize; ++cell)
        m_units[cell].SetItem(wareAt(cell), shownKind().picture);
    if (m_selected && m_selected->ware().key != selectedKey)
        ClearSelectItemState();
    // The chosen ware may have a new price now, so what is due is worked out again.
    RefreshBuyItemNeedMoney();
}

void CNpcSellItemDlg::UpdateItemPrice(int itemId, int price)
{
    // Remembered for as long as the dialog lives, so it also applies to pages and shops opened
    // later.
    m_changedPrices[itemId] = price;
    UpdataPageItem();
}

void CNpcSellItemDlg::UpdateRepurchaseItem()
{
    // On the goods tab nothing has to be drawn, since the bag is read again when the repurchase
    // tab is filled.
    if (showsRepurchase())
        UpdataPageItem();
}
