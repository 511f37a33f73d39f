#include "app/script/calls.h"
#include "config/role.h"
#include "game/role/data/role_data.h"
#include "game/role/items/bag_walks.h"
#include "game/role/items/item_cells.h"
#include "game/role/role.h"

using namespace kestal::gsp;
using kestal::notifySet;

namespace {

/// In later levels only new equipment glows.
constexpr int kLastLevelOfGlowingItems = 30;

bool isWatched(int bag)
{
    return bag == BagTypes::BAG || bag == BagTypes::QUEST;
}

void refreshScripts()
{
    CallScriptFunction("BagItemsChangeManager.RefreshBagItems");
}

} // namespace

CRoleItemManager::CRoleItemManager() = default;

CRoleItemManager::~CRoleItemManager()
{
    for (const auto& [type, bag] : m_bags)
        for (const auto& [key, item] : bag)
            item->OnRemove();
}

void CRoleItemManager::AddBagItem(int bag, const kestal::gsp::Bag& contents)
{
    if (bag == BagTypes::BAG)
        SetPackMoney(contents.money);
    else if (bag == BagTypes::DEPOT)
        SetDeportMoney(contents.money);
    else if (bag == BagTypes::XUNBAOBUYBAG)
        SetXunbaoDrawMoney(contents.money);

    m_bags.try_emplace(bag);
    SetBagCapacity(bag, contents.capacity);
    for (const Item& item : contents.items)
        AddItem(bag, item, false);
}

std::shared_ptr<CRoleItem> CRoleItemManager::store(int bag, const Item& record)
{
    Bag& items = m_bags[bag];
    auto item = std::make_shared<CRoleItem>();
    if (!item->SetItemData(bag, record))
        return nullptr;
    if (const auto replaced = std::exchange(items[record.key], item))
        replaced->OnRemove();
    return item;
}

void CRoleItemManager::AddItem(int bag, const Item& record, bool checkReplace)
{
    const std::shared_ptr<CRoleItem> item = store(bag, record);
    if (!item)
        return;
    if (bag == BagTypes::EQUIP)
        EventEquipItemAdded(record.key);
    if (!isWatched(bag))
        return;

    if (bag == BagTypes::BAG)
        welcome(*item, checkReplace);
    else if (record.id == kGuideNotesItem)
        sendAbout<item::CItemTips>(*item);
    FireItemNumChange({record.key, record.id, bag});
    if (record.isnew && (mainRoleLevel() <= kLastLevelOfGlowingItems || item->IsEquip()))
        item->MarkAsNew();
    if (const stObjLocation inBattle{record.position, TableType::kBattleBag};
        bag == BagTypes::BAG && GetItemCellByLoc(inBattle))
        item->CopyTo(inBattle);
}

void CRoleItemManager::welcome(CRoleItem& item, bool checkReplace)
{
    EventBagItemAdded(item.GetKey());
    CallScriptFunction("BagItemsChangeManager.FindItembyThisID", item.GetKey());

    const CMainRoleDataManager* role = GetMainRoleDataManager();
    if (checkReplace && !item.isSchoolMasterGiveEquip() && item.GetData().isnew && role &&
        role->IsNeedCheckEquipReplace() && item.CanReplaceEquip())
        CheckReplaceEquip(item);
    if (item.isGradedAntique() || isResumeDrug(item.GetItemTypeID()))
        sendAbout<item::CItemTips>(item);
}

void CRoleItemManager::AddRepurchaseItems(const kestal::gsp::Bag& contents, const std::map<int, int>& prices)
{
    m_bags.try_emplace(BagTypes::REPURCHASE);
    for (const Item& record : contents.items)
        if (const auto item = store(BagTypes::REPURCHASE, record); item && prices.contains(record.key))
            item->SetPrice(prices.at(record.key));
}

bool CRoleItemManager::discard(int bag, int key)
{
    std::shared_ptr<CRoleItem> item = valueOr(itemsOf(bag), key);
    if (!item)
        return false;
    const ItemIDParameter gone{key, item->GetBaseID(), bag};
    item->OnRemove();
    m_bags[bag].erase(key);
    item.reset();

    if (isWatched(bag)) {
        FireItemDel(gone);
        FireItemNumChange(gone);
    }
    if (bag == BagTypes::BAG)
        RemoveNotEquipReplaceFromList(key);
    return true;
}

bool CRoleItemManager::RemoveItem(int bag, int key)
{
    if (!discard(bag, key))
        return false;
    refreshScripts();
    return true;
}

void CRoleItemManager::RemoveItemList(int bag, const Keys& keys)
{
    for (const int key : keys)
        discard(bag, key);
    EventItemsRemoved.Bingo();
    refreshScripts();
}

void CRoleItemManager::ClearBag(int bag)
{
    if (m_bags.contains(bag))
        for (const auto& [key, item] : std::exchange(m_bags[bag], {}))
            item->OnRemove();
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
    const bool wasFree = !FindItemByBagIDAndPos(bag, position);
    item->ChangePos(position);
    if (wasFree)
        EventItemPosChange.Bingo();
}

void CRoleItemManager::SetBagCapacity(int bag, int capacity)
{
    m_capacities[bag] = capacity;
}

void CRoleItemManager::SetPackMoney(int64_t money)
{
    m_packMoney = money;
    EventPackMoneyChange.Bingo();
}

void CRoleItemManager::SetDeportMoney(int64_t money)
{
    m_depotMoney = money;
    EventDepotMoneyChange.Bingo();
}

void CRoleItemManager::SetXunbaoDrawMoney(int64_t money)
{
    m_xunbaoMoney = money;
    EventXunbaoMoneyChange.Bingo();
}

void CRoleItemManager::SetSMoney(int64_t money)
{
    m_sMoney = std::max<int64_t>(money, 0);
    EventSMoneyChange.Bingo();
}

int64_t CRoleItemManager::CheckMoneyOverLimit() const
{
    return role::GetCResMoneyConfigTableInstance().getRecorder(mainRoleLevel()).resmoney;
}

void CRoleItemManager::FireItemNumChange(const ItemIDParameter& item)
{
    notifySet<CItemNumChangeNotify>().FireNotify(&CItemNumChangeNotify::OnItemNumChangeNotify, item);
}

void CRoleItemManager::FireItemDel(const ItemIDParameter& item)
{
    notifySet<CItemDelNotify>().FireNotify(&CItemDelNotify::OnItemDelNotify, item);
}

void CRoleItemManager::RemoveItemNumChangeNotify(CItemNumChangeNotify& observer)
{
    notifySet<CItemNumChangeNotify>().RemoveNotify(observer);
}

int CRoleItemManager::InsertLuaItemNumChangeNotify(int handler)
{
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

void CRoleItemManager::ClearItemNumChangeNotify()
{
    notifySet<CItemNumChangeNotify>().Clear();
    m_scriptObserver.reset();
}

void CRoleItemManager::EnableUseFlyFlagToFly(bool enable)
{
    m_useFlyFlag = enable;
    if (CallScriptFunction("WorldMapdlg.GetSingleton"))
        CallScriptFunction("WorldMapdlg.SigleUpdateUseFlyFlagState");
}
