/*
 * Runs the cards that offer better equipment. Each card follows its item by m_key alone and looks
 * it up in the bag again at each use. When the item leaves the bag, the key becomes 0, a notice is
 * shown and a timer closes the card, while a card that still has a key asks before it closes.
 */
#include "game/role/cards/replace_card.h"

#include "engine/core/iengine.h"
#include "game/npc/guide/guide.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kOnStallTip = 142683;
constexpr int kNeverAgainQuestion = 142106;
constexpr int kLingerMs = 1000;

} // namespace

CEquipReplaceDialog* CEquipReplaceDialog::newInstance()
{
    auto* card = new CEquipReplaceDialog;
    card->open(++s_iCount);
    return card;
}

void CEquipReplaceDialog::Offer(CRoleItem& item)
{
    // The observers double as the list of open cards, since OnCreate enters each card there. The
    // cast passes over observers of other kinds.
    for (const CItemDelNotify* observer : kestal::notifySet<CItemDelNotify>().GetSafeList())
        if (const auto* card = dynamic_cast<const CEquipReplaceDialog*>(observer); card && card->m_key == item.GetKey())
            return;
    newInstance()->AddOneReplaceEquip(item);
}

void CEquipReplaceDialog::OnCreate()
{
    kestal::notifySet<CItemDelNotify>().InsertNotify(*this);
    m_info->hide();
    markForBeginner(*m_equip);
}

void CEquipReplaceDialog::AddOneReplaceEquip(CRoleItem& item)
{
    m_key = item.GetKey();
    m_cell->setID(m_key);
    m_cell->SetImage(GetIconManager()->GetItemIconByID(item.GetIcon()));
    m_name->setID(item.GetEquipSlot());
    gui::of(*m_name).SetTextColor(item.GetNameColour(), gui::fromWide(item.GetName()));
}

// The card stays open after the request; it goes when OnItemDelNotify hears that the item has left
// the bag.
void CEquipReplaceDialog::HandleEquipItem()
{
    const CRoleItem* item = bagItem(m_key);
    if (!item)
        return;
    if (item->HasFlag(kestal::gsp::Item::ONSTALL))
        return ShowTip(kOnStallTip);
    CRoleItemManager::PlayItemSound(item, CRoleItemManager::ePickUpSound);
    CRoleItemManager::RequestEquip(m_key, item->GetEquipSlot());
}

void CEquipReplaceDialog::HandleShowTooltips()
{
    const gui::Vector2f at = m_cell->getPixelPosition();
    if (const CRoleItem* item = bagItem(m_key))
        CToolTipsDlg::GetSingletonDialog()->SetTipsItem(item, at.d_x, at.d_y, true);
}

void CEquipReplaceDialog::OnItemDelNotify(const ItemIDParameter& gone)
{
    if (gone.key != m_key || gone.bag != BagTypes::BAG || !GetWindow()) {
        Lorivane::GetEnginePtr()->CancelTimer(this);
        return;
    }
    // Cleared before the timer starts, so that the OnClose it calls finds 0 and closes without a
    // question.
    m_key = 0;
    m_cell->setID(0);
    m_info->show();
    Lorivane::GetEnginePtr()->ScheduleTimer(this, kLingerMs);
}

void CEquipReplaceDialog::OnClose()
{
    if (m_key == 0)
        ItemCard::OnClose();
    else
        Ask(this, eConfirmCloseReplaceEquip, TipText(kNeverAgainQuestion),
            &CEquipReplaceDialog::HandleConfirmCloseDialog);
}

void CEquipReplaceDialog::HandleConfirmCloseDialog()
{
    // Checked again, as the item may have left the bag while the question was open.
    if (m_key != 0)
        GetRoleItemManager()->AddNotEquipReplaceToList({m_key});
    // The base is called directly, since this class's own OnClose would ask once more.
    ItemCard::OnClose();
}
