/*
 * Searches the bags by base id, type, slot, position or key and counts what it finds. Most queries
 * are a small test handed to first or all, which walk one bag, and tests can be wrapped to leave
 * out locked items. The results are then summed, sorted by position or turned into keys. Lists
 * passed in by the caller are replaced, not added to. The item pointers stay owned by the bags, so
 * they shouldn't be kept beyond a change of these.
 */
#include "game/role/data/attributes.h"
#include "game/role/items/bag_walks.h"

namespace {

using Items = CRoleItemManager::Items;
using Keys = CRoleItemManager::Keys;

// Item types.
constexpr int kDrawing = 0x27;
constexpr int kColdIron = 0x37;
constexpr int kCrystal = 0x57;
constexpr int kPetItemsToUse[] = {0x11, 0x21, 0x31, 0x71};

constexpr ItemIds kFactionAttackItems{50030, 50032};
constexpr ItemIds kFactionRepairItems{50033, 50035};

constexpr auto anyItem = [](const CRoleItem&) { return true; };
constexpr auto noMainEquipment = [](const CRoleItem& item) { return !item.IsMainEquip(); };

auto among(ItemIds ids)
{
    return [ids](const CRoleItem& item) { return ids.has(item.GetBaseID()); };
}

auto ofType(int itemType)
{
    return [itemType](const CRoleItem& item) { return item.GetItemTypeID() == itemType; };
}

// Calls the test through std::invoke, so that member functions such as IsMainEquip work as well as
// lambdas. The lock is checked first.
auto unlocked(auto test)
{
    return [test](const CRoleItem& item) { return !item.isLock() && std::invoke(test, item); };
}

// Sums the stacks rather than the items: stacks of 20 and 5 count as 25.
int countOf(const Items& items)
{
    int count = 0;
    for (const CRoleItem* item : items)
        count = boundedSum(count, item->GetNum());
    return count;
}

int keyOf(const CRoleItem* item)
{
    // 0 stands for no item found.
    return item ? item->GetKey() : 0;
}

Keys keysOf(const Items& items)
{
    Keys keys(items.size());
    std::ranges::transform(items, keys.begin(), keyOf);
    return keys;
}

// Takes a copy to sort; items that compare equal keep their order from the bag.
Items byPosition(Items items)
{
    std::ranges::stable_sort(items, comparewithItemPosition);
    return items;
}

// With unbound A, bound B and unbound C it picks B; without B it picks C, the last one. An empty
// list gives null.
CRoleItem* firstBoundOrLast(const Items& items)
{
    const auto bound = std::ranges::find_if(items, &CRoleItem::isBind);
    return bound != items.end() ? *bound : items.empty() ? nullptr : items.back();
}

} // namespace

const CRoleItemManager::Bag& CRoleItemManager::itemsOf(int bag) const
{
    // An unknown bag yields this shared empty one, so callers can loop without a check and the
    // lookup never creates a bag. For a known bag the reference is live, and code that may change
    // the bag while walking needs a copy.
    static const Bag none;
    const auto found = m_bags.find(bag);
    return found == m_bags.end() ? none : found->second;
}

CRoleItem* CRoleItemManager::FindItemByBagAndThisID(int key, int bag) const
{
    return valueOr(itemsOf(bag), key).get();
}

CRoleItem* CRoleItemManager::FindItemByBagIDAndPos(int bag, int position) const
{
    return first(bag, [position](const CRoleItem& item) { return item.GetPosition() == position; });
}

CRoleItem* CRoleItemManager::GetItemByBaseID(int baseId, bool preferBound, int bag) const
{
    // Without the preference the walk stops at the first match; with it, every match has to be
    // collected before choosing.
    return preferBound ? firstBoundOrLast(all(bag, among({baseId}))) : first(bag, among({baseId}));
}

int CRoleItemManager::GetItemKeyByBaseID(int baseId, bool preferBound, int bag) const
{
    return keyOf(GetItemByBaseID(baseId, preferBound, bag));
}

CRoleItem* CRoleItemManager::GetCurrentEquip(int bag, int slot) const
{
    // IsEquip keeps other kinds of items out before their slot is compared.
    return first(bag, [slot](const CRoleItem& item) { return item.IsEquip() && item.GetEquipSlot() == slot; });
}

int CRoleItemManager::GetCurrentEquipId(int bag, int secondType) const
{
    return keyOf(first(bag, [secondType](const CRoleItem& item) { return item.GetSecondType() == secondType; }));
}

std::wstring CRoleItemManager::GetEquipTypeName(int slot) const
{
    const CRoleItem* worn = GetCurrentEquip(BagTypes::EQUIP, slot);
    return worn ? worn->GetName() : std::wstring();
}

int CRoleItemManager::GetSelectedHuanTongDan(bool alternative) const
{
    const int pill = alternative ? kHighRebirthPill : kRebirthPill;
    // Locked pills are left out before the choice, so a bound but locked one is never picked.
    return keyOf(firstBoundOrLast(all(BagTypes::BAG, unlocked(among({pill})))));
}

int CRoleItemManager::GetItemNumByBaseID(int baseId, int bag) const
{
    return countOf(all(bag, among({baseId})));
}

int CRoleItemManager::GetNotLockItemTotalNumByBaseID(int baseId) const
{
    return countOf(all(BagTypes::BAG, unlocked(among({baseId}))));
}

int CRoleItemManager::GetNotLockItemTotalNumByBaseID(int baseId, bool bound) const
{
    // Counts one kind only: false gives the unbound items, not all of them.
    const auto matches = [=](const CRoleItem& item) { return item.GetBaseID() == baseId && item.isBind() == bound; };
    return countOf(all(BagTypes::BAG, unlocked(matches)));
}

int CRoleItemManager::GetItemTotalNumByTypeID(int itemType, int bag) const
{
    return countOf(all(bag, ofType(itemType)));
}

void CRoleItemManager::GetItemListByBag(Items& items, int bag) const
{
    items = all(bag, anyItem);
}

void CRoleItemManager::GetItemListByType(Items& items, int itemType, int bag) const
{
    items = all(bag, ofType(itemType));
}

void CRoleItemManager::GetItemListNoLockByType(Items& items, int itemType, int bag) const
{
    items = all(bag, unlocked(ofType(itemType)));
}

void CRoleItemManager::GetItemListNoLockByBaseID(Items& items, int baseId, int bag) const
{
    items = all(bag, unlocked(among({baseId})));
}

void CRoleItemManager::GetItemKeyListByBag(Keys& keys, int bag) const
{
    keys = keysOf(all(bag, anyItem));
}

void CRoleItemManager::GetItemKeyListByType(Keys& keys, int typePrefix, int bag) const
{
    const auto digits = static_cast<uint32_t>(typePrefix);
    uint32_t mask = 0xF;
    // Widens the mask to as many hex digits as the given value has, then compares the lowest
    // digits of the type. For 0x27 the mask grows from 0xF to 0xFF, so types 0x27 and 0x127 match
    // while 0x57 doesn't. The mask ends at 0xFFFFFFFF at the latest, so the loop stops for any
    // value.
    while (mask < digits)
        mask = mask << 4 | 0xF;
    keys = keysOf(all(bag, [=](const CRoleItem& item) { return (item.GetItemTypeID() & mask) == digits; }));
}

void CRoleItemManager::GetPetUseItemList(Keys& keys) const
{
    const auto forPets = [](const CRoleItem& item) {
        // Items of the pet type must be in the list above; for those of other types the item
        // itself decides.
        return item.GetFirstType() == eItemTypePet ? std::ranges::count(kPetItemsToUse, item.GetItemTypeID()) > 0
                                                   : item.CanUseToPet();
    };
    keys = keysOf(all(BagTypes::BAG, unlocked(forPets)));
}

void CRoleItemManager::GetNotRequestTipsEquips(Keys& keys) const
{
    // Takes in all equipment, not just the main slots, and locked items too.
    keys = keysOf(all(BagTypes::BAG, [](const CRoleItem& item) { return item.IsEquip() && item.IsNeedRequireData(); }));
}

void CRoleItemManager::GetEquipsInBag(Items& items) const
{
    items = byPosition(all(BagTypes::BAG, &CRoleItem::IsMainEquip));
}

void CRoleItemManager::GetEquippedItems(Items& items) const
{
    items = byPosition(all(BagTypes::EQUIP, &CRoleItem::IsMainEquip));
}

void CRoleItemManager::GetEquipsCanSellInBag(Items& items) const
{
    GetEquipsInBag(items);
    // Erasing keeps the order by position.
    std::erase_if(items, std::not_fn(&CRoleItem::CanSellToNpc));
}

void CRoleItemManager::GetAccessoriesInBag(Items& items) const
{
    items = byPosition(all(BagTypes::BAG, unlocked(noMainEquipment)));
}

void CRoleItemManager::GetAccessoriesEquipedItems(Items& items) const
{
    items = byPosition(all(BagTypes::EQUIP, unlocked(noMainEquipment)));
}

void CRoleItemManager::GetAllMyEquipItem(Items& items) const
{
    items.clear();
    for (const int bag : {BagTypes::EQUIP, BagTypes::BAG})
        std::ranges::copy(byPosition(all(bag, unlocked(&CRoleItem::IsMainEquip))), std::back_inserter(items));
}

void CRoleItemManager::GetAllMyGem(Items& items) const
{
    const auto isGem = [](const CRoleItem& item) { return item.GetFirstType() == eItemTypeGem; };
    items = byPosition(all(BagTypes::BAG, unlocked(isGem)));
}

void CRoleItemManager::GetAllMyCrystal(Items& items) const
{
    items = byPosition(all(BagTypes::BAG, unlocked(ofType(kCrystal))));
}

bool CRoleItemManager::HaveEquipHantie(int level) const
{
    const auto fits = [=](const CRoleItem& item) {
        return item.GetItemTypeID() == kColdIron && item.GetLevel() <= level;
    };
    return first(BagTypes::BAG, unlocked(fits));
}

bool CRoleItemManager::HaveEquipTuzhi(int equipType, int level) const
{
    const auto fits = [=](const CRoleItem& item) {
        const auto* drawing = item.GetObjectAs<EquipRelativeObject>();
        // The null check comes first, as items without drawing data have no equipment type to
        // compare.
        return drawing && item.GetItemTypeID() == kDrawing && item.GetLevel() <= level &&
               drawing->equiptype == equipType;
    };
    return first(BagTypes::BAG, unlocked(fits));
}

bool CRoleItemManager::HaveFactionBattleRepairItemNum() const
{
    return first(BagTypes::QUEST, among(kFactionRepairItems));
}

bool CRoleItemManager::HaveFactionBattleAttackItemNum() const
{
    return first(BagTypes::QUEST, among(kFactionAttackItems));
}

int CRoleItemManager::GetBagCapacity(int bag) const
{
    return valueOr(m_capacities, bag);
}

bool CRoleItemManager::IsBagFull(int bag) const
{
    // Until its capacity is known, the main bag counts as not full. Other bags in that state go
    // through the check below.
    if (bag == BagTypes::BAG && !m_capacities.contains(bag))
        return false;
    return !IsBagHaveEnoughCell(1, bag);
}

bool CRoleItemManager::IsBagHaveEnoughCell(int cells, int bag) const
{
    // Each item takes one cell, whatever its stack: with a capacity of 25 and 24 items, one more
    // cell fits but two don't. A bag that isn't there has no room at all.
    return m_bags.contains(bag) && GetBagCapacity(bag) >= std::ssize(itemsOf(bag)) + cells;
}
