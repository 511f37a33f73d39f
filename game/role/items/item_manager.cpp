/*
 * Applies the server's changes to the role's bags and balances, then tells observers, dialogs and
 * scripts. Additions pass through `store`, which puts a record under its key; removals pass
 * through `discard` for one item or `ClearBag` for a whole bag. Those paths call `OnRemove` on an
 * item that leaves. Notices about a lost item go out after the map has changed, so whoever counts
 * items in response gets the new number. Batch operations hold back the script refresh until their
 * end.
 */
#include "app/script/calls.h"
#include "config/role.h"
#include "config/rules/items.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/cards/use_reminder_card.h"
#include "game/role/combine/combine_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/flights/item_flights.h"
#include "game/role/items/bag_walks.h"
#include "game/role/items/item_cells.h"
#include "game/role/role.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/system/system.h"

using namespace kestal::gsp;
using kestal::notifySet;

namespace {

/// In later levels only new equipment glows.
constexpr int kLastLevelOfGlowingItems = 30;

// Additions and losses are broadcast for these two bags; `AddItem` and `tellGone` both ask here.
bool isWatched(int bag)
{
    return bag == BagTypes::BAG || bag == BagTypes::QUEST;
}

// Kept out of `discard`, so that removing a list refreshes the scripts once and not per item.
void refreshScripts()
{
    CallScriptFunction("BagItemsChangeManager.RefreshBagItems");
}

void refreshShop(int changedBag)
{
    if (CNpcSellItemDlg* shop = CNpcSellItemDlg::GetSingleton(); shop && changedBag == BagTypes::REPURCHASE)
        shop->UpdateRepurchaseItem();
}

// The hit test alone isn't enough: the cell must also be the window that the pointer would reach,
// or an item covered by another window would raise its tooltip.
void showTooltipIfPointedAt(const CRoleItem& item, const gui::ItemCell* cell)
{
    CToolTipsDlg* tooltip = CToolTipsDlg::GetSingleton();
    if (tooltip && cell && cell->isEffectiveVisible() && cell->isHit(gui::system().pointerPosition()) &&
        gui::system().getTargetWndAtPosition(gui::system().pointerPosition()) == cell)
        tooltip->SetTipsItem(&item, cell->getPixelPosition().d_x, cell->getPixelPosition().d_y, false);
}

} // namespace

CRoleItemManager::CRoleItemManager() = default;

// The maps are members and outlive this body, so `OnRemove` still finds the manager's data intact.
CRoleItemManager::~CRoleItemManager()
{
    for (const auto& [type, bag] : m_bags)
        for (const auto& [key, item] : bag)
            item->OnRemove();
    CAddNewItemsEffect::RemoveInstance();
    ClearFossickEffect();
}

void CRoleItemManager::AddBagItem(int bag, const kestal::gsp::Bag& contents)
{
    if (bag == BagTypes::BAG)
        SetPackMoney(contents.money);
    else if (bag == BagTypes::DEPOT)
        SetDeportMoney(contents.money);
    else if (bag == BagTypes::XUNBAOBUYBAG)
        SetXunbaoDrawMoney(contents.money);

    // Even a bag without items gets an entry, which is what makes `HasBag` true. What an existing
    // bag holds stays.
    m_bags.try_emplace(bag);
    SetBagCapacity(bag, contents.capacity);
    // False, since filling a whole bag shouldn't offer equipment for each item in it.
    for (const Item& item : contents.items)
        AddItem(bag, item, false);
    refreshShop(bag);
}

void CRoleItemManager::ReplaceBag(int bag, const kestal::gsp::Bag& contents)
{
    // `tellGone` needs the base id, which can't be looked up once the bag is cleared.
    std::vector<ItemIDParameter> before;
    for (const auto& [key, item] : itemsOf(bag))
        before.push_back({key, item->GetBaseID(), bag});
    ClearBag(bag);
    AddBagItem(bag, contents);
    // Runs after the refill and reports just the keys that didn't come back. If the bag held 5 and
    // 7 and now holds 7 and 9, only 5 is told as gone.
    for (const ItemIDParameter& item : before)
        if (!FindItemByBagAndThisID(item.key, bag))
            tellGone(item);
}

std::shared_ptr<CRoleItem> CRoleItemManager::store(int bag, const Item& record)
{
    Bag& items = m_bags[bag];
    // First, or the cell that both share would keep the old one's grey and glow.
    if (const auto replaced = items.extract(record.key))
        replaced.mapped()->OnRemove();
    auto item = std::make_shared<CRoleItem>();
    // Filled before it enters the map, so a refused record never shows up in the bag. Callers must
    // check for null.
    if (!item->SetItemData(bag, record))
        return nullptr;
    return items[record.key] = item;
}

void CRoleItemManager::AddItem(int bag, const Item& record, bool checkReplace)
{
    const std::shared_ptr<CRoleItem> item = store(bag, record);
    if (!item)
        return;
    // Has to come before the return below, because the worn equipment isn't a watched bag.
    if (bag == BagTypes::EQUIP)
        EventEquipItemAdded(record.key);
    refreshShop(bag);
    if (!isWatched(bag))
        return;

    // Before the battle bag hears of it, which knows better who may use it.
    if (const stObjLocation inBattle{record.position, TableType::kBattleBag};
        bag == BagTypes::BAG && GetItemCellByLoc(inBattle))
        item->CopyTo(inBattle);
    if (bag == BagTypes::BAG)
        welcome(*item, checkReplace);
    else if (record.id == kGuideNotesItem)
        sendAbout<item::CItemTips>(*item);
    FireItemNumChange({record.key, record.id, bag});
    // At level 30 whatever is flagged new glows; from 31 on, just new equipment.
    if (record.isnew && (mainRoleLevel() <= kLastLevelOfGlowingItems || item->IsEquip()))
        item->MarkAsNew();
}

void CRoleItemManager::welcome(CRoleItem& item, bool checkReplace)
{
    EventBagItemAdded(item.GetKey());
    CallScriptFunction("BagItemsChangeManager.FindItembyThisID", item.GetKey());

    // An offer needs all of these: the caller wants the check, the server flagged the item as new,
    // and the role has the check switched on.
    if (checkReplace && !item.isSchoolMasterGiveEquip() && item.GetData().isnew &&
        GetMainRoleDataManager()->IsNeedCheckEquipReplace() && item.CanReplaceEquip())
        CheckReplaceEquip(item);
    // The pointer may already rest on the cell that has just been filled.
    showTooltipIfPointedAt(item, GetItemCellByItem(item));
    if (item.isGradedAntique() || isResumeDrug(item.GetItemTypeID()))
        sendAbout<item::CItemTips>(item);
}

// Goes straight to `store`, past the notices of `AddItem`, so the shop is refreshed once, when the
// prices are set. A record without an entry in `prices` is stored without a call to `SetPrice`.
void CRoleItemManager::AddRepurchaseItems(const kestal::gsp::Bag& contents, const std::map<int, int>& prices)
{
    m_bags.try_emplace(BagTypes::REPURCHASE);
    for (const Item& record : contents.items)
        if (const auto item = store(BagTypes::REPURCHASE, record); item && prices.contains(record.key))
            item->SetPrice(prices.at(record.key));
    refreshShop(BagTypes::REPURCHASE);
}

// Removes one item without refreshing the scripts, which is left to the caller. False if the bag
// has no such key.
bool CRoleItemManager::discard(int bag, int key)
{
    std::shared_ptr<CRoleItem> item = valueOr(itemsOf(bag), key);
    if (!item)
        return false;
    // Copied now, because observers are told after the item has been let go.
    const ItemIDParameter gone{key, item->GetBaseID(), bag};
    if (CMainPackDlg* dialog = CMainPackDlg::GetSingleton(); dialog && bag == BagTypes::BAG)
        dialog->RemoveEquipEffect(key);
    item->OnRemove();
    m_bags[bag].erase(key);
    item.reset();

    refreshShop(bag);
    tellGone(gone);
    return true;
}

// Call it when the item has already left the map. `ClearBag` doesn't call it, so a cleared bag
// sends no such notices.
void CRoleItemManager::tellGone(const ItemIDParameter& item)
{
    if (isWatched(item.bag)) {
        FireItemDel(item);
        FireItemNumChange(item);
    }
    if (item.bag == BagTypes::BAG) {
        RemoveNotEquipReplaceFromList(item.key);
        CRemindUseItemDlg::CheckCloseDialog(item.baseid);
    }
}

bool CRoleItemManager::RemoveItem(int bag, int key)
{
    if (!discard(bag, key))
        return false;
    refreshScripts();
    return true;
}

// Unknown keys are skipped. The event and the refresh follow once, even for an empty list.
void CRoleItemManager::RemoveItemList(int bag, const Keys& keys)
{
    for (const int key : keys)
        discard(bag, key);
    EventItemsRemoved.Bingo();
    refreshScripts();
}

void CRoleItemManager::ClearBag(int bag)
{
    // The bag is emptied before the first `OnRemove`, so a lookup made from there finds nothing.
    // The check keeps an unknown bag from being created by the access.
    if (m_bags.contains(bag))
        for (const auto& [key, item] : std::exchange(m_bags[bag], {}))
            item->OnRemove();
    if (CQuickcombinDlg* dialog = CQuickcombinDlg::GetSingleton())
        dialog->OnClearBag(bag);
}

void CRoleItemManager::RemoveBag(int bag)
{
    ClearBag(bag);
    m_bags.erase(bag);
    m_capacities.erase(bag);
}

bool CRoleItemManager::ChangeItemNum(int bag, int key, int number)
{
    CRoleItem* item = FindItemByBagAndThisID(key, bag);
    if (!item)
        return false;
    item->ChangeNum(number);
    // Observers expect the main bag here, and look the item up again.
    FireItemNumChange({key, item->GetBaseID(), BagTypes::BAG});
    return true;
}

void CRoleItemManager::ChangeItemPos(int bag, int key, int position)
{
    CRoleItem* item = FindItemByBagAndThisID(key, bag);
    if (!item)
        return;
    // Asked before the move, or the item would find itself at its new position. A move onto an
    // occupied position raises no event.
    const bool wasFree = !FindItemByBagIDAndPos(bag, position);
    item->ChangePos(position);
    if (wasFree)
        EventItemPosChange.Bingo();
}

void CRoleItemManager::SetBagCapacity(int bag, int capacity)
{
    m_capacities[bag] = capacity;
    if (CMainPackDlg* dialog = CMainPackDlg::GetSingleton(); dialog && bag == BagTypes::BAG)
        dialog->ExpendPackCapacity();
}

void CRoleItemManager::SetPackMoney(int64_t money)
{
    m_packMoney = money;
    // A new balance counts as the answer to a purchase, as a changed item count does in
    // `FireItemNumChange`.
    GetMainRoleDataManager()->purchase.answered();
    CheckMoneyOverLimit();
    EventPackMoneyChange.Bingo();
}

void CRoleItemManager::SetDeportMoney(int64_t money)
{
    m_depotMoney = money;
    CheckMoneyOverLimit();
    EventDepotMoneyChange.Bingo();
}

void CRoleItemManager::SetXunbaoDrawMoney(int64_t money)
{
    m_xunbaoMoney = money;
    EventXunbaoMoneyChange.Bingo();
}

void CRoleItemManager::SetSMoney(int64_t money)
{
    // A negative amount is kept as 0.
    m_sMoney = std::max<int64_t>(money, 0);
    EventSMoneyChange.Bingo();
}

int64_t CRoleItemManager::CheckMoneyOverLimit() const
{
    // The warning looks at pack and depot together, hence the call from both setters. They are
    // added as doubles, since the sum of two large balances could overflow an integer. The
    // returned limit doesn't depend on the dialog.
    if (CMainPackDlg* dialog = CMainPackDlg::GetSingleton())
        dialog->SetMoneyBackFlash(
            rules::isLowOnMoney(truncated<int64_t>(static_cast<double>(m_packMoney) + m_depotMoney)));
    return role::GetCResMoneyConfigTableInstance().getRecorder(mainRoleLevel()).resmoney;
}

void CRoleItemManager::FireItemNumChange(const ItemIDParameter& item)
{
    GetMainRoleDataManager()->purchase.answered();
    notifySet<CItemNumChangeNotify>().FireNotify(&CItemNumChangeNotify::OnItemNumChangeNotify, item);
}

void CRoleItemManager::FireItemDel(const ItemIDParameter& item)
{
    notifySet<CItemDelNotify>().FireNotify(&CItemDelNotify::OnItemDelNotify, item);
}

int CRoleItemManager::InsertLuaItemNumChangeNotify(int handler)
{
    // Created with the first handler; until then, removing one does nothing.
    if (!m_scriptObserver)
        m_scriptObserver = std::make_unique<LuaItemNumChangeNotify>();
    m_scriptObserver->InsertItemNumChangeNotify(handler);
    return handler;
}

void CRoleItemManager::RemoveLuaItemNumChangeNotify(int handler)
{
    if (m_scriptObserver)
        m_scriptObserver->RemoveItemNumChangeNotify(handler);
}

void CRoleItemManager::EnableUseFlyFlagToFly(bool enable)
{
    m_useFlyFlag = enable;
    // The flag is kept either way; the map is redrawn only if the script says that it exists.
    if (CallScriptFunction("WorldMapdlg.GetSingleton"))
        CallScriptFunction("WorldMapdlg.SigleUpdateUseFlyFlagState");
}
