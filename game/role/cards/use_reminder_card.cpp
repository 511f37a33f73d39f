/*
 * Shows cards that offer to use items, with twin kinds, such as two that fill the same reserve,
 * sharing one card. A static map finds each card by the first of its twins, so every lookup goes
 * through twinsOf. NewInstance opens and registers a card, and AddRemindItem fills it. Count
 * changes then switch it between the twins or empty it, and CheckCloseDialog closes it once it is
 * empty.
 */
#include "game/role/cards/use_reminder_card.h"

#include "app/script/calls.h"
#include "base/weak.h"
#include "config/rules/items.h"
#include "game/npc/guide/guide.h"
#include "game/role/data/attributes.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/text/strings.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kUsedUpTip = 144004;
/// Beginners can't close a card.
constexpr int kLevelToDecline = 10;

/// Two kinds that share a card; the first is used up first.
struct Twins {
    int first;
    int second = 0;
};

// A kind in either reserve list gives that list's first two ids, so both twins lead to the same
// map key. Any other kind stands alone, with 0 as its second.
Twins twinsOf(int baseId)
{
    for (const auto& reserve : {kHpReserveItems, kMpReserveItems})
        if (reserve.has(baseId))
            return {reserve.ids[0], reserve.ids[1]};
    return {baseId};
}

/// By the first of the twins.
std::map<int, base::Weak<CRemindUseItemDlg>>& remindDlgs()
{
    static std::map<int, base::Weak<CRemindUseItemDlg>> cards;
    return cards;
}

const kestal::gsp::item::CItemAttr& itemRowOf(int baseId)
{
    return kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(baseId);
}

} // namespace

bool CRemindUseItemDlg::IsRemindItem(int baseId)
{
    const auto& row = itemRowOf(baseId);
    // The id is tested first, so a kind without a row is refused before its level or type is
    // looked at.
    return row.id != XMLCONFIG::kNoId && mainRoleLevel() >= row.needLevel &&
           rules::hasUseReminder(baseId, row.itemtypeid);
}

CRemindUseItemDlg* CRemindUseItemDlg::GetInstance(int baseId)
{
    return valueOr(remindDlgs(), twinsOf(baseId).first).get();
}

CRemindUseItemDlg* CRemindUseItemDlg::NewInstance(int baseId)
{
    static int cardsMade = 0;
    CRemindUseItemDlg* card = GetInstance(baseId);
    if (!card) {
        card = new CRemindUseItemDlg;
        // The counter only goes up, so no two cards are opened under the same number, even after
        // earlier ones have closed.
        card->open(cardsMade++);
        remindDlgs()[twinsOf(baseId).first] = card;
    }
    return card;
}

void CRemindUseItemDlg::CheckCloseDialog(int baseId)
{
    // A card counts as empty until AddRemindItem has filled it, so a new card must be filled
    // before this is called for its kind.
    if (CRemindUseItemDlg* card = GetInstance(baseId); card && card->shownId() == 0) {
        // The entry goes before the card closes, so GetInstance no longer finds a card that is on
        // its way out.
        remindDlgs().erase(twinsOf(baseId).first);
        card->OnClose();
    }
}

void CRemindUseItemDlg::ClearAllDialog()
{
    // The map is emptied before the first card is destroyed, so nothing that happens during the
    // destruction can disturb this loop.
    for (const auto& [baseId, card] : std::exchange(remindDlgs(), {}))
        if (card)
            card->DestroyDialog();
}

void CRemindUseItemDlg::OnCreate()
{
    m_name->setAlwaysOnTop(true);
    m_close->setVisible(mainRoleLevel() >= kLevelToDecline);
    subscribe(*m_cell, gui::Window::EventMouseLeavesSurface, CToolTipsDlg::OnExit);
    markForBeginner(*m_use);
}

void CRemindUseItemDlg::AddRemindItem(int baseId)
{
    const auto& row = itemRowOf(baseId);
    // A kind that is already shown stays untouched, together with its count.
    if (shownId() == baseId || row.id == XMLCONFIG::kNoId)
        return;
    ItemView::show(*m_cell, baseId, 1, ItemView::Tap::doesNothing);
    m_use->setID(baseId);
    m_name->setText(gui::fromWide(row.name));
}

void CRemindUseItemDlg::OnItemNumChangeNotify(const ItemIDParameter& changed)
{
    const Twins twins = twinsOf(changed.baseid);
    if (!GetWindow() || twinsOf(shownId()).first != twins.first)
        return;
    // Both twins count together, and the first is shown while any of it is left: 2 and 3 show the
    // first with 5, 0 and 3 show the second with 3.
    const int ofFirst = bagItemCount(twins.first), count = boundedSum(ofFirst, bagItemCount(twins.second));
    if (count > 0) {
        AddRemindItem(ofFirst > 0 ? twins.first : twins.second);
        // This has to follow AddRemindItem, which shows a newly chosen kind with a count of 1.
        ItemView::setCount(*m_cell, count);
    } else {
        m_cell->Clear();
        m_name->setText("");
        m_use->setID(0);
    }
}

void CRemindUseItemDlg::HandleUseItem()
{
    if (shownId() == 0)
        return ShowTip(kUsedUpTip);
    const int key = GetRoleItemManager()->GetItemKeyByBaseID(shownId(), true);
    // The script gets the key first; the item is used from here only when the script returns 0.
    if (key != 0 && CallScriptFunction("UseItemHandler.remindUseItem", key) == 0)
        GetRoleItemManager()->UseItem(bagItem(key));
}

void CRemindUseItemDlg::HandleShowTooltip()
{
    const gui::Vector2f at = m_cell->getPixelPosition();
    CToolTipsDlg::GetSingletonDialog()->RefreshItemTipsByBaseID(shownId(), at.d_x, at.d_y);
}

void CRemindUseItemDlg::OnBattleBegin()
{
    for (const eConfirmType type : {eConfirmCloseRemindUseItemTip, eConfirmLevel3Drug})
        GetMessageManager()->CloseConfirmBox(type, true);
}
