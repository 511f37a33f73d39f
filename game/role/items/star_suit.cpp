/*
 * Works out which star suit the main equipment slots form and how many slots already reach the
 * next threshold. SetEquipStarNumMap turns the list of stars into a map by slot, derives the type
 * from it and then hands that type to the second count, so the type has to come first.
 */
#include "game/role/data/attributes.h"
#include "game/role/items/item_manager.h"

namespace {

/// The stars that every main slot needs to leave the types 1 to 5 behind.
constexpr int kThresholds[] = {4, 6, 8, 10, 12};

int slotsWith(const std::map<int, int>& stars, int least)
{
    int slots = 0;
    for (int slot = 0; slot < kMainEquipSlots; ++slot)
        slots += valueOr(stars, slot) >= least;
    return slots;
}

} // namespace

void CRoleItemManager::SetEquipStarNumMap(const std::vector<int>& stars)
{
    std::map<int, int> bySlot;
    for (int slot = 0; slot < kMainEquipSlots && slot < std::ssize(stars); ++slot)
        bySlot[slot] = stars[slot];
    m_suitStarType = GetSuitStarTypeByEquipStarMap(bySlot);
    m_nextSuitEquipment = GetNextSuitStarTypeEquipNum(bySlot, m_suitStarType);
}

int CRoleItemManager::GetSuitStarTypeByEquipStarMap(const std::map<int, int>& stars)
{
    int type = 1;
    // With every slot at 8 stars the thresholds 4, 6 and 8 are met, so the type is 1 + 3 = 4.
    for (const int threshold : kThresholds)
        type += slotsWith(stars, threshold) == kMainEquipSlots;
    return type;
}

int CRoleItemManager::GetNextSuitStarTypeEquipNum(const std::map<int, int>& stars, int type)
{
    // Type 4 counts against kThresholds[3], which is 10; type 6 has no further threshold and gives
    // 0.
    return type >= 1 && type <= std::ssize(kThresholds) ? slotsWith(stars, kThresholds[type - 1]) : 0;
}
