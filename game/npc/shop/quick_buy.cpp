/*
 * Offers a single item for yuanbao in a small window. SetItem fills in the item and its price; a
 * change of the count box or of the balance then leads to HandleBuynumChanged, which caches the
 * count and colours the total. The buy button works from that cached count and sends the order
 * either through the shop or through a script.
 */
#include "game/npc/shop/quick_buy.h"

#include "app/script/calls.h"
#include "config/item.h"
#include "game/npc/shop/shop_kinds.h"
#include "game/role/data/role_data.h"
#include "game/social/chat/chat.h"
#include "game/ui/cells/item_view.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "ui/kit/grey_while.h"

using namespace kestal::gsp;

namespace {

constexpr int kMostBoughtQuickly = 999;
constexpr int kTooFewYuanbaoTip = 140783;
constexpr uint32_t kWithinMeans = 0xFF00FF00, kBeyondMeans = 0xFFFF0000;

} // namespace

void CGreenChannel::OnCreate()
{
    m_countBox->SetOnlyNumberMode(true, kMostBoughtQuickly);
    m_description->setReadOnly(true);
    // A new balance can make the same total affordable or not, so the colour is worked out again
    // without a change of the count.
    listen(GetMainRoleDataManager()->EventYuanBaoNumberChange, &CGreenChannel::HandleBuynumChanged);
    // Tied to the same pending purchase that HandleBuyBtn starts, so the button is grey until that
    // order is answered.
    ui::greyWhile(*this, *m_buy, [] { return GetMainRoleDataManager()->purchase.isWaiting(); });
}

void CGreenChannel::Offer(int itemId, const CDialog* panel)
{
    const auto offer = GetSingletonDialogAndShowIt();
    offer->SetItem(itemId, 1, false);
    offer->closeWith(panel ? panel->GetWindow() : nullptr);
}

// The new panel is stored before the test, so a null one also unties the offer from its earlier
// panel. The same panel again returns early and is not subscribed to twice.
void CGreenChannel::closeWith(gui::Window* panel)
{
    if (std::exchange(m_panel, panel) == panel || !panel)
        return;
    // The subscriptions to an earlier panel stay, and fall silent.
    for (const gui::String& event : {gui::Window::EventHidden, gui::Window::EventDestructionStarted})
        subscribe(*panel, event, [this, panel] {
            // Only the addresses are compared. After an offer for panel A and then one for panel
            // B, hiding A does nothing, since `m_panel` is B by then.
            if (m_panel == panel)
                OnClose();
        });
}

void CGreenChannel::SetItem(int itemId, int count, bool throughShop)
{
    const auto& row = item::GetCItemAttrTableInstance().getRecorder(itemId);
    ItemView::show(*m_icon, itemId, 1, ItemView::Tap::doesNothing);
    ui::setPlainText(*m_name, row.name);
    m_description->SetLockState(false);
    m_description->Clear();
    m_description->AppendText(gui::fromWide(row.destribe), gui::Colour(1, 1, 1), true);
    m_description->Refresh();
    m_description->SetLockState(true);

    // The price has to be set before the count box's text, whose change event computes the total
    // from it: a price of 50 and a count of 3 give 150.
    m_itemId = itemId;
    m_price = item::GetCYuanbaoItemTableInstance().getRecorder(itemId).price;
    m_throughShop = throughShop;
    ui::setText(*m_priceLabel, std::to_string(m_price));
    m_countBox->setText(std::to_string(std::max(count, 0)));
}

// A total equal to the balance is still affordable. The product is 64 bits wide, so 999 pieces of
// a dear item do not overflow it.
bool CGreenChannel::isAffordable() const
{
    return total() <= GetMainRoleDataManager()->GetYuanBaoNumber();
}

void CGreenChannel::HandleBuynumChanged()
{
    m_count = gui::toInt(*m_countBox);
    gui::of(*m_totalLabel).SetTextColor(isAffordable() ? kWithinMeans : kBeyondMeans, std::to_string(total()));
}

// A count of zero is tested first, because its total of 0 would otherwise pass as affordable.
void CGreenChannel::HandleBuyBtn()
{
    if (m_count == 0) {
        ShowTip(shop::kNoCountTip);
    } else if (!isAffordable()) {
        ChatTip(kTooFewYuanbaoTip);
        CallScriptFunction("ChargeDialog.GeneralReqCharge");
    } else {
        GetMainRoleDataManager()->purchase.sendBy([this] {
            if (m_throughShop)
                shop::sendPurchase(shop::kQuickPurchase, 0, m_itemId, m_count);
            else
                CallScriptFunction("ShopcheckDlg.BuyRMBItemByYuanbao", 0, 0, m_itemId, m_count, 0);
        });
    }
}
