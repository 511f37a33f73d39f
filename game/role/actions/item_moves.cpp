// Wearing, moving and destroying items.

#include "app/session/send.h"
#include "config/item.h"
#include "game/battle/battle.h"
#include "game/role/actions/item_use.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/window/gestures.h"
#include "protocol/item.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kWrongSexTip = 100066;
constexpr int kWrongRoleTip = 100068;
constexpr int kExpiredTip = 143934;
constexpr int kNotInBattleText = 1183;
constexpr int kMixQuestion = 142690;

constexpr int kIndestructibleTip = 141127;
constexpr int kDestroyWornTip = 142375;
constexpr int kDestroyInDepotText = 1182;
constexpr int kDestroyQuestion = 140402;
constexpr int kDestroyEquipmentQuestion = 142355;
constexpr int kDestroyTaskItemQuestion = 142291;
constexpr int kDestroyTaskItemAgainQuestion = 142292;
constexpr int kTaskItemGoneTip = 140869;

/// 0 when the role may wear it.
int refusalToWear(const CRoleItem& item)
{
    const auto* equipment = item.GetObjectAs<EquipObject>();
    // A sexNeed of 0 suits everyone. An item without equipment data skips this test and goes on to
    // the next.
    if (equipment && equipment->sexNeed != 0 && equipment->sexNeed != mainRole().sex)
        return kWrongSexTip;
    if (!item.IsEquipRoleNeed())
        return kWrongRoleTip;
    return item.HasFlag(Item::TIMEOUT) && item.isOutofTime() ? kExpiredTip : 0;
}

CToolTipsDlg* shownTooltip()
{
    CToolTipsDlg* tooltip = CToolTipsDlg::GetSingleton();
    return tooltip && tooltip->IsVisible() ? tooltip : nullptr;
}

void askToDestroy(CRoleItem& item, int question)
{
    // Bag and key are read from the item on confirmation, so a move made while the box is open
    // doesn't lead to a request with an outdated place.
    ItemUse::askAbout(item, eConfirmDropItem, TipText(question, {item.GetName()}), [](const CRoleItem& confirmed) {
        item::CDropItem request;
        request.bagid = confirmed.GetBag();
        request.itemkey = confirmed.GetKey();
        request.field3 = 0;
        Send(request);
    });
}

} // namespace

bool CRoleItemManager::EquipItem(CRoleItem& item, bool fromRightClick)
{
    // The method gives true even for a refusal, since the attempt has been dealt with. After a
    // drag the carried item has to go back to its cell; a tap has carried nothing.
    if (const int refusal = refusalToWear(item)) {
        if (!fromRightClick)
            CFloatItemDlg::PutBack();
        ShowTip(refusal);
        return true;
    }
    // Wearing by tap over an occupied slot marks a visible tooltip to stay open.
    if (fromRightClick && GetCurrentEquip(BagTypes::EQUIP, item.GetEquipSlot()) && shownTooltip())
        shownTooltip()->keepsOpen = true;
    RequestEquip(item.GetKey(), item.GetEquipSlot());
    return true;
}

void CRoleItemManager::RequestEquip(int key, int slot)
{
    item::CEquipement request;
    request.itemkey = key;
    request.pos = slot;
    Send(request);
}

bool CRoleItemManager::UnEquipItem(int key, int position)
{
    item::CUnequipement request;
    request.itemkey = key;
    request.pos = position;
    // In battle nothing is sent and the player gets a text instead; the caller sees true either
    // way.
    if (isInBattle())
        ShowText(kNotInBattleText);
    else
        Send(request);
    return true;
}

// True says that a request went out, not that the server made the move. Null sends nothing and
// gives false.
bool CRoleItemManager::MoveItem(const CRoleItem* moved, int count, int bag, int position)
{
    if (moved)
        Send(item::CMoveItem(moved->GetBag(), moved->GetKey(), count, bag, position, 0, -1));
    return moved != nullptr;
}

void CRoleItemManager::SplitItem(int bag, int position)
{
    // The item and the amount come from the drag in progress. With a target outside the bag and
    // the depot nothing is sent.
    if (bag == BagTypes::BAG || bag == BagTypes::DEPOT)
        MoveItem(CFloatItemDlg::GetUserData(), CFloatItemDlg::splitItemNum, bag, position);
}

void CRoleItemManager::AddMixBindItemConfirmBox(const std::wstring& text, CRoleItem& item, int bag, int position)
{
    if (const std::wstring question = TipText(kMixQuestion, {text}); !question.empty())
        ItemUse::askAbout(item, eConfirmMixBindItem, question,
                          [=](const CRoleItem& confirmed) { MoveItem(&confirmed, kWholeStack, bag, position); });
}

bool CRoleItemManager::HandleDefaultTableDown(gui::ItemCell& cell, int, int, int gestureState)
{
    if (gestureState != static_cast<int>(gui::Gesture::Phase::Began))
        return false;
    CRoleItem* item = itemIn(cell);
    // Read before PutBack ends the drag, to tell the caller whether the press on an empty cell put
    // something back.
    const bool wasDragging = CFloatItemDlg::GetUserData() != nullptr;
    if (!item) {
        CFloatItemDlg::PutBack();
        return wasDragging;
    }
    if (CToolTipsDlg* tooltip = shownTooltip())
        tooltip->HideToolTipsDialog();
    PlayItemSound(item, ePickUpSound);
    CFloatItemDlg::Carry(*item, item->GetNum());
    // Grey marks the item that is being carried; DestroyItem takes the mark off again.
    item->SetAshy(true);
    return true;
}

bool CRoleItemManager::DestroyItem(bool confirm, CRoleItem* item)
{
    // With a split amount set, only the carried cell is reset and nothing is destroyed.
    if (CFloatItemDlg::splitItemNum >= 1) {
        CFloatItemDlg::ResetCell();
        return true;
    }
    // Null stands for the carried item, which has to be fetched before PutBack below ends the
    // drag.
    if (!item && !(item = CFloatItemDlg::GetUserData()))
        return false;
    item->SetAshy(false);
    CFloatItemDlg::PutBack();
    if (!confirm)
        return true;

    const int bag = item->GetBag();
    // The first test that fits decides, so an indestructible item that is also locked gets the
    // first tip. A bag not named here gives false.
    if (!item->GetItemAttr().bManuleDesrtrol)
        ShowTip(kIndestructibleTip);
    else if (item->isLock())
        ShowTip(kThatIsLockedTip);
    else if (bag == BagTypes::QUEST)
        DestroyTaskItem(*item);
    else if (bag == BagTypes::BAG || bag == BagTypes::TEMP)
        askToDestroy(*item, item->IsMainEquip() ? kDestroyEquipmentQuestion : kDestroyQuestion);
    else if (bag == BagTypes::EQUIP)
        ShowTip(kDestroyWornTip);
    else if (bag == BagTypes::DEPOT)
        ShowText(kDestroyInDepotText);
    else
        return false;
    return true;
}

void CRoleItemManager::DestroyTaskItem(CRoleItem& item)
{
    // The item may vanish while the first box is open, so it is held weakly. Ask is used directly
    // because askAbout would drop the answer silently, where this shows a tip.
    const auto askAgain = [asked = item.weak_from_this()] {
        if (const auto confirmed = asked.lock())
            askToDestroy(*confirmed, kDestroyTaskItemAgainQuestion);
        else
            ShowTip(kTaskItemGoneTip);
    };
    Ask(this, eConfirmDropItem, TipText(kDestroyTaskItemQuestion, {item.GetName()}), askAgain, {.id = item.GetKey()});
}
