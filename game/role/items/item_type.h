#pragma once

#include <algorithm>

// An item's `itemtypeid` is read by hexadecimal digits, from the lowest: its first, second and third type.

/// The first type.
enum eItemType : int {
    eItemTypePet = 1,
    eItemTypeFood,
    eItemTypeDrug,
    eItemTypeDimarm,
    eItemTypeGem,
    eItemTypeGrocery,
    eItemTypeEquipRelative,
    eItemTypeEquip,
    eItemTypeTask,
};

/// Weapon, cuff, accessories, armour, belt and shoe are the main equipment, the slots before this one.
inline constexpr int kMainEquipSlots = 6;

constexpr int firstTypeOf(int itemType)
{
    return itemType & 0xF;
}

constexpr int secondTypeOf(int itemType)
{
    return itemType >> 4 & 0xF;
}

constexpr int thirdTypeOf(int itemType)
{
    return itemType >> 8 & 0xF;
}

/// Where an equipment is worn, an item::EquipItemType. All ornaments share one second type.
constexpr int slotOf(int itemType)
{
    constexpr int kOrnament = 6;
    return secondTypeOf(itemType) == kOrnament ? thirdTypeOf(itemType) + 5 : secondTypeOf(itemType);
}

constexpr bool isMainEquipment(int itemType)
{
    return firstTypeOf(itemType) == eItemTypeEquip && secondTypeOf(itemType) < kMainEquipSlots;
}

constexpr bool isResumeDrug(int itemType)
{
    return firstTypeOf(itemType) == eItemTypeDrug && secondTypeOf(itemType) == 4;
}

constexpr bool isAntiqueItem(int itemType)
{
    return itemType >= 0x100 && itemType < 0x800 && secondTypeOf(itemType) == 0xB &&
           firstTypeOf(itemType) == eItemTypeGrocery;
}

/// 0 for what is no antique.
constexpr int GetAntiqueType(int itemType)
{
    return isAntiqueItem(itemType) ? itemType >> 8 : 0;
}

/// The base ids from `first` to `last`.
struct ItemIds {
    int first;
    int last = first;

    constexpr bool has(int baseId) const { return baseId >= first && baseId <= last; }
};

/// The same for ids that don't follow each other.
template <size_t Count>
struct ItemFamily {
    int ids[Count];

    constexpr bool has(int baseId) const { return std::ranges::find(ids, baseId) != std::end(ids); }
};
template <class... Ids>
ItemFamily(Ids...) -> ItemFamily<sizeof...(Ids)>;

inline constexpr ItemIds kFlyFlags{36022, 36025};
inline constexpr ItemIds kWordPuzzleAntiques{36079, 36090};
inline constexpr ItemIds kSchoolMasterGifts{49001, 49010};
inline constexpr ItemIds kCountedGoods{36293, 36297};
inline constexpr ItemIds kFeastDishes{36367, 36370};
inline constexpr ItemIds kStarCrystals{35195, 35197};
inline constexpr ItemFamily kTreasureMaps{36017, 36018, 36638};
/// Each refills its reserve; the first is used up first.
inline constexpr ItemFamily kHpReserveItems{32014, 32024}, kMpReserveItems{32015, 32025};
/// Each takes up where the one before it ends.
inline constexpr ItemFamily kDepotExpansions{36068, 36122, 36123, 36706, 36707, 36708, 36709};
inline constexpr ItemFamily kPetExpansions{36069, 36118, 36119, 36120, 36121};
inline constexpr int kBloodEssence = 36117;
inline constexpr int kTrumpetItem = 37741;
inline constexpr int kPetStarItem = 31093;
inline constexpr int kResetPointItem = 36026;
inline constexpr int kPaidResetPointItem = 36070;
inline constexpr int kFlyRune = 36000;
inline constexpr int kFirstBagExpansion = 36067;
inline constexpr int kDiggingSpade = 36124;
inline constexpr int kRebirthPill = 31002;
inline constexpr int kHighRebirthPill = 31087;
inline constexpr int kSmallFlagSupply = 36258;
inline constexpr int kFullFlagSupply = 36259;
inline constexpr int kGuideNotesItem = 50205;
/// No role may wear it, and its tooltip names none.
inline constexpr int kWeaponForNobody = 49197;
/// Experience and money as items: their amount is their name.
inline constexpr ItemIds kAmountItems{36984, 36985};

/// Pet souls whose item type doesn't tell.
constexpr bool isUntypedPetSoul(int baseId)
{
    return baseId == 50163 || baseId == 50202;
}

/// What a fly flag holds.
inline constexpr int kMostFlights = 30;

// Why something can't be done to an item, or to a pet.
inline constexpr int kThatIsLockedTip = 141078;
inline constexpr int kNoRoomInBagTip = 120059;
