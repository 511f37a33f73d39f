#pragma once

#include "app/services/tick_timer.h"
#include "base/singleton.h"
#include "game/role/items/role_item.h"
#include "game/role/notify.h"
#include "protocol/item_records.h"

#include <set>

namespace gui {
class ItemTable;
}

using kestal::gsp::item::BagTypes;

/// Everything the role carries; only the server's messages change it. An unknown bag is an empty one.
/// An item's pointer is good until the next message: keep an `ItemRef`. Lists are replaced, and in the order of the
/// keys unless they are said to be by position.
class CRoleItemManager : public CSingleton<CRoleItemManager> {
public:
    using Items = std::vector<CRoleItem*>;
    using Keys = std::vector<int>;

    CRoleItemManager();
    ~CRoleItemManager() override;

    CBroadcastEvent EventPackMoneyChange;
    CBroadcastEvent EventDepotMoneyChange;
    CBroadcastEvent EventXunbaoMoneyChange;
    CBroadcastEvent EventSMoneyChange;
    CBroadcastEvent EventItemsRemoved;  ///< several at once
    CBroadcastEvent EventItemPosChange; ///< to a position that was empty
    // With the item's key.
    CEvent<int> EventBagItemAdded;
    CEvent<int> EventEquipItemAdded;

    // Finding items: item_lookups.cpp.
    /// Mind the order: the key comes first.
    CRoleItem* FindItemByBagAndThisID(int key, int bag) const;
    CRoleItem* FindItemByBagIDAndPos(int bag, int position) const;
    CRoleItem* GetBagItem(int key) const { return FindItemByBagAndThisID(key, BagTypes::BAG); }
    CRoleItem* AlreadyHaveEquip(int key) const { return FindItemByBagAndThisID(key, BagTypes::EQUIP); }
    /// The first of that kind; with `preferBound` the first bound one, failing that the last.
    CRoleItem* GetItemByBaseID(int baseId, bool preferBound = false, int bag = BagTypes::BAG) const;
    int GetItemKeyByBaseID(int baseId, bool preferBound = false, int bag = BagTypes::BAG) const;
    CRoleItem* GetCurrentEquip(int bag, int slot) const;
    /// By the second type, which all ornaments share.
    int GetCurrentEquipId(int bag, int secondType) const;
    std::wstring GetEquipTypeName(int slot) const;
    int GetSelectedHuanTongDan(bool alternative) const;

    int GetItemNumByBaseID(int baseId, int bag = BagTypes::BAG) const;
    int GetItemTotalNumByBaseID(int baseId, int bag = BagTypes::BAG) const { return GetItemNumByBaseID(baseId, bag); }
    int GetNotLockItemTotalNumByBaseID(int baseId) const;
    int GetNotLockItemTotalNumByBaseID(int baseId, bool bound) const;
    int GetItemTotalNumByTypeID(int itemType, int bag = BagTypes::BAG) const;

    void GetItemListByBag(Items& items, int bag = BagTypes::BAG) const;
    void GetItemListByType(Items& items, int itemType, int bag = BagTypes::BAG) const;
    void GetItemListNoLockByType(Items& items, int itemType, int bag = BagTypes::BAG) const;
    void GetItemListNoLockByBaseID(Items& items, int baseId, int bag = BagTypes::BAG) const;
    void GetItemKeyListByBag(Keys& keys, int bag = BagTypes::BAG) const;
    /// Those whose type ends in the hexadecimal digits of `typePrefix`: 8 is all equipment.
    void GetItemKeyListByType(Keys& keys, int typePrefix, int bag = BagTypes::BAG) const;
    void GetPetUseItemList(Keys& keys) const;
    void GetNotRequestTipsEquips(Keys& keys) const;
    // By position.
    void GetEquipsInBag(Items& items) const;
    void GetEquippedItems(Items& items) const;
    void GetEquipsCanSellInBag(Items& items) const;
    void GetAccessoriesInBag(Items& items) const;
    void GetAccessoriesEquipedItems(Items& items) const;
    void GetAllMyEquipItem(Items& items) const;
    void GetAllMyGem(Items& items) const;
    void GetAllMyCrystal(Items& items) const;

    bool HaveEquipHantie(int level) const;
    bool HaveEquipTuzhi(int equipType, int level) const;
    bool HaveFactionBattleRepairItemNum() const;
    bool HaveFactionBattleAttackItemNum() const;

    bool HasBag(int bag) const { return m_bags.contains(bag); }
    int GetBagCapacity(int bag = BagTypes::BAG) const;
    /// A bag that the server never spoke of is full, but for the main bag.
    bool IsBagFull(int bag = BagTypes::BAG) const;
    bool IsBagHaveEnoughCell(int cells, int bag = BagTypes::BAG) const;
    bool IsTemporyPackEmpty() const { return itemsOf(BagTypes::TEMP).empty(); }

    // What the server changes: item_manager.cpp.
    /// Takes the bag's money, capacity and items.
    void AddBagItem(int bag, const kestal::gsp::Bag& contents);
    /// The same in place of all that the bag holds.
    void ReplaceBag(int bag, const kestal::gsp::Bag& contents);
    /// An item of an unknown kind is dropped; one with a key that the bag holds takes the old one's place.
    void AddItem(int bag, const kestal::gsp::Item& item, bool checkReplace);
    void AddRepurchaseItems(const kestal::gsp::Bag& contents, const std::map<int, int>& prices);
    bool RemoveItem(int bag, int key);
    void RemoveItemList(int bag, const Keys& keys);
    void ClearBag(int bag);
    /// As if the server had never spoken of it.
    void RemoveBag(int bag);
    /// False for an unknown item.
    bool ChangeItemNum(int bag, int key, int number);
    void ChangeItemPos(int bag, int key, int position);
    void SetBagCapacity(int bag, int capacity);

    int64_t GetPackMoney() const { return m_packMoney; }
    int64_t GetDeportMoney() const { return m_depotMoney; }
    int64_t GetXunbaoDrawMoney() const { return m_xunbaoMoney; }
    /// The second currency, which is bound to the role.
    int64_t GetSMoney() const { return m_sMoney; }
    /// Whether the two currencies together cover a price.
    bool CanPayWithBothMoneys(int64_t price) const { return price <= 0 || price - m_sMoney <= m_packMoney; }
    void SetPackMoney(int64_t money);
    void SetDeportMoney(int64_t money);
    void SetXunbaoDrawMoney(int64_t money);
    void SetSMoney(int64_t money);
    /// The limit at the role's level. Also has the bag warn of little money.
    int64_t CheckMoneyOverLimit() const;

    static void FireItemNumChange(const ItemIDParameter& item);
    static void FireItemDel(const ItemIDParameter& item);
    /// Takes over the reference `handler` and answers it.
    int InsertLuaItemNumChangeNotify(int handler);
    void RemoveLuaItemNumChangeNotify(int handler);

    bool isUseFlyFlagToFly() const { return m_useFlyFlag; }
    void EnableUseFlyFlagToFly(bool enable);
    int flyItemKey = 0; ///< the item for the next flight

    // The cells that show items: bag_cells.cpp. A dialog attaches its cells once; they go with their windows.
    void AttachCell(stObjLocation location, gui::ItemCell& cell);
    /// The table's cells are those of `first` and the positions after it.
    void AttachTable(stObjLocation first, gui::ItemTable& table);
    gui::ItemCell* GetItemCellByLoc(stObjLocation location) const;
    gui::ItemCell* GetItemCellByItem(const CRoleItem& item) const { return GetItemCellByLoc(item.GetLocation()); }
    /// The table of that cell, if it lies in one.
    gui::ItemTable* GetItemTableByLoc(stObjLocation location) const;
    gui::ItemCell* GetItemCellAtBag(int baseId) const;
    gui::ItemCell* GetItemCellAtQuestBag(int baseId) const;
    /// Draws the bag's items into the cells that are attached now.
    void InitBagItem(int bag);
    void InitBattleBagItem();
    void AddOrRemovePackageItemMirrorLoc(int tableType, bool add);
    void AddOrRemoveEquipItemMirrorLoc(int tableType, bool add);
    void AddOrRemovePackageItemMirrorLocForBattleBag(int tableType, bool add);
    void CopyPackageItemToGivenBag(int tableType);
    /// Locks the last cells of a page.
    static void InitTabCellLockState(gui::ItemTable& table, int locked);
    void ClearBagItemSelectState();

    // What the player does with items: the folder actions/. Each shows why it refuses, asks where it must, and sends
    // the request; the bags change with the server's answer. True only says that the matter has been dealt with.
    enum ItemSound : int { ePickUpSound, ePutDownSound };
    static constexpr int kWholeStack = -1;
    static constexpr int kAnyPosition = -1;

    /// Whatever a double tap on that kind of item does.
    bool RightClickItem(CRoleItem& item);
    bool UsingFormationElement(int baseId);
    /// On a target of that item::IDType; the id 0 is the role's own.
    bool UseItem(CRoleItem* item, int idType = 0, int64_t id = 0);
    bool UseAddHpItem(CRoleItem& item);
    bool UseAddMpItem(CRoleItem& item);
    bool UseAddHpMpItem(CRoleItem& item);
    bool UseResumeInjuryItem(CRoleItem& item);
    bool UseResumeHpInjuryItem(CRoleItem& item);
    bool UsePetFood(CRoleItem& item);
    bool UsePetSkillBook(CRoleItem& item);
    bool UseExtentDeportCapacityItem(CRoleItem& item, int baseId);
    bool UseExtentPetCapacityItem(CRoleItem& item, int baseId);
    bool UseTaskItem(CRoleItem* item);
    void UseFlyFlag(int mapId, int x, int y);
    void AddFlyFlagSupplyConfirmDlg(CRoleItem& flag, CRoleItem& supply);
    void AddPearlRepairConfirmDlg(CRoleItem& item, CRoleItem& pearl, int bag);

    bool EquipItem(CRoleItem& item, bool fromRightClick);
    /// Without a check.
    static void RequestEquip(int key, int slot);
    static bool UnEquipItem(int key, int position);
    static bool MoveItem(const CRoleItem* item, int count, int bag, int position);
    /// Moves what has been split off the dragged item.
    static void SplitItem(int bag, int position);
    static void AddMixBindItemConfirmBox(const std::wstring& text, CRoleItem& item, int bag, int position);
    /// Picks the cell's item up when a long press begins.
    static bool HandleDefaultTableDown(gui::ItemCell& cell, int, int, int gestureState);
    /// Null is the dragged item. Without `confirm` the item is only put back.
    bool DestroyItem(bool confirm, CRoleItem* item = nullptr);
    void DestroyTaskItem(CRoleItem& item);

    static void PlayItemSound(const CRoleItem* item, ItemSound kind);
    void PlayUseItemEffect(const CRoleItem& item, bool atPointer) const;

    // Equipment: equipment.cpp, equipment_offers.cpp, star_suit.cpp.
    static bool IsEquipSuitRole(int baseId);
    void RequestEquipTipsInfo() const;
    /// False when data was missing: it has been asked for, try again when it is there.
    bool CheckIfBagEquipHaveTipsBeforeSell(int64_t npcId) const;
    void CheckBagAppropriateEquip();
    /// Offers the item if it is better than the worn one, or first asks for the data that tells.
    void CheckReplaceEquip(CRoleItem& item);
    bool IsBetterThanWorn(const CRoleItem& item) const;
    void AddNotEquipReplaceToList(const Keys& keys) { m_declinedEquipment.insert(keys.begin(), keys.end()); }
    void RemoveNotEquipReplaceFromList(int key) { m_declinedEquipment.erase(key); }

    void SetEquipStarNumMap(const std::vector<int>& stars);
    int GetMySuitStarTypeByEquipStarMap() const { return m_suitStarType; }
    int GetMyNextSuitStarTypeEquipNum() const { return m_nextSuitEquipment; }
    /// 1 to 6, for stars by slot.
    static int GetSuitStarTypeByEquipStarMap(const std::map<int, int>& stars);
    /// How many slots have the stars of the type after `type`.
    static int GetNextSuitStarTypeEquipNum(const std::map<int, int>& stars, int type);

    // The antiques of the main bag: antiques.cpp. "First" and "page" count only fine ones.
    void GetAllAntiqueID(std::vector<int>& baseIds) const;
    void GetAllAntiqueTips() const;
    static int64_t GetAntiquePrice(int baseId, int grade);
    CRoleItem* GetFirstPackAntiqueKeyByBaseID(int baseId) const;
    int GetFirstPackAntiqueType() const;
    /// The best grade by base id; false when there is none.
    bool GetPackAntiquePageInf(int antiqueType, std::map<int, int>& grades) const;

    // Time limits and the protection of belongings: item_limits.cpp.
    void OnTick(int now, int delta) { m_timeLimitTick.OnTick(now, delta); }
    void UpdateTimeLimitItems();
    int GetProtectBelogingsState() const { return m_protection; }
    /// 0 lifts every lock.
    void SetProtectBelogingsState(int state);
    /// The state with which the role enters the world; the items' locks stay as they came.
    void InitProtectBelogingsState(int8_t state) { m_protection = state; }
    void ClearProtectBelogings();
    void ClearItemsLockState(int bag);
    /// Minutes.
    int GetLeftSafetyTime() const;
    static void RequestClearPassword(bool force);
    int64_t forceClearTime = 0; ///< server time of the request to clear the password by force

private:
    using Bag = std::map<int, std::shared_ptr<CRoleItem>>;

    class CTimeLimitItemTick : public ITickTimer {
    public:
        CTimeLimitItemTick() : ITickTimer(1000) {}
        void OnTimer() override { GetInstance()->UpdateTimeLimitItems(); }
    };

    const Bag& itemsOf(int bag) const;
    // The walks over a bag: bag_walks.h.
    template <class Test>
    CRoleItem* first(int bag, Test test) const;
    template <class Test>
    Items all(int bag, Test test) const;

    std::shared_ptr<CRoleItem> store(int bag, const kestal::gsp::Item& item);
    void welcome(CRoleItem& item, bool checkReplace);
    bool discard(int bag, int key);
    void tellGone(const ItemIDParameter& item);
    void mirrorBag(int bag, int tableType, bool add);

    std::map<int, Bag> m_bags{{BagTypes::BAG, {}}};
    std::map<int, int> m_capacities;
    std::map<stObjLocation, ui::WindowRef> m_cells;
    int64_t m_packMoney = 0;
    int64_t m_depotMoney = 0;
    int64_t m_xunbaoMoney = 0;
    int64_t m_sMoney = 0;
    std::unique_ptr<LuaItemNumChangeNotify> m_scriptObserver;
    std::set<int> m_declinedEquipment;
    int m_suitStarType = 0;
    int m_nextSuitEquipment = 0;
    int8_t m_protection = 0;
    bool m_useFlyFlag = true;
    CTimeLimitItemTick m_timeLimitTick;
};

/// Null outside the world.
inline base::Maybe<CRoleItemManager> GetRoleItemManager()
{
    return CRoleItemManager::GetInstance();
}
