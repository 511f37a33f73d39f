/*
 * Answers questions about equipment: who can wear it, which gems, stars and crystals it takes,
 * what it sells for and how its colour looks. The answers combine the item's own EquipObject with
 * rows of the configuration tables and, for the score, a script. An item without an EquipObject
 * gets a neutral answer, such as 0 or false, though it counts as identified. Wearability is tested
 * both for a bare base id and for an actual item, through the same sex and shape helpers.
 */
#include "app/frame/application.h"
#include "app/script/calls.h"
#include "config/item.h"
#include "config/rules/items.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"

using namespace kestal::gsp;

namespace {

constexpr int kMostGemHoles = 15;
constexpr int kScoreColumns = 6;

/// The two effect types that each main slot has by nature.
constexpr std::pair<int, int> kBasicAttributes[kMainEquipSlots] = {{11, 12}, {13, 15}, {14, 53},
                                                                   {10, 13}, {8, 13},  {16, 13}};

// An upper bound on the stars, itself excluded, with the crystal used below it. The rows must stay
// in ascending order, because the search takes the first that fits.
struct Crystal {
    int belowStars;
    int item;
};
constexpr Crystal kCrystals[] = {{6, kStarCrystals.first}, {12, kStarCrystals.first + 1}, {16, kStarCrystals.last}};

bool suitsSex(int sexNeed)
{
    // A need of 0 suits both sexes.
    return sexNeed == 0 || sexNeed == mainRole().sex;
}

bool suitsShape(const std::vector<int>& shapes)
{
    // An empty list means that the equipment sets no demand on the shape.
    return shapes.empty() || std::ranges::count(shapes, GetMainRoleDataManager()->GetMainCharacterCreateShape()) > 0;
}

// Anything but equipment is looked up under kNoId, because GetEquipColor gives 0 for it and 0
// would be searched as a real colour.
const item::CEquipColorConfig& colourRowOf(const CRoleItem& item)
{
    return item::GetCEquipColorConfigTableInstance().getRecorder(item.IsEquip() ? item.GetEquipColor()
                                                                                : XMLCONFIG::kNoId);
}

} // namespace

bool CRoleItemManager::IsEquipSuitRole(int baseId)
{
    const auto& row = item::GetCEquipEffectTableInstance().getRecorder(baseId);
    // An unknown base id yields a row whose id is kNoId, and so suits nobody.
    return row.id != XMLCONFIG::kNoId && suitsSex(row.sexNeed) && suitsShape(row.roleNeed);
}

bool CRoleItem::IsIdentified() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    return !equipment || equipment->identified != 0;
}

bool CRoleItem::IsEquipRoleNeed() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    // The shape is tested for weapons alone; other equipment passes here whatever its roleNeed
    // says.
    return equipment && (GetSecondType() != item::EquipItemType::ARMS ||
                         (m_row->id != kWeaponForNobody && suitsShape(equipment->roleNeed)));
}

bool CRoleItem::CanReplaceEquip() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    // The end time counts only together with the TIMEOUT flag; without the flag the item never
    // expires here.
    const bool expired = HasFlag(Item::TIMEOUT) && GetData().loseeffecttime < GetServerTime();
    return equipment && IsMainEquip() && suitsSex(equipment->sexNeed) && IsEquipRoleNeed() &&
           GetLevel() <= mainRoleLevel() && !HasFlag(Item::ONSTALL) && !expired;
}

bool CRoleItem::CanRefineRecast() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    return equipment && IsIdentified() && !equipment->extendedProperties.empty();
}

bool CRoleItem::CanBeInlay(int gemId) const
{
    return IsEquip() && rules::gemFitsEquipment(gemId, GetItemTypeID());
}

bool CRoleItem::IsBasicAttribute(int effectType) const
{
    // Must come first, since the second type serves as an index into a table with rows for the
    // main slots only.
    if (!IsMainEquip())
        return false;
    const auto [one, other] = kBasicAttributes[GetSecondType()];
    return effectType == one || effectType == other;
}

int CRoleItem::GetGemHoleNum() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    if (!equipment)
        return 0;
    if (equipment->specialType == EquipObject::kFlawless)
        return kMostGemHoles;
    // One hole for every ten full levels, plus one for the extra-hole type: level 69 gives 6, or 7
    // with the extra one. The cap turns the 16 of such an item at level 150 into 15.
    return std::min(GetLevel() / 10 + (equipment->specialType == EquipObject::kExtraHole), kMostGemHoles);
}

int CRoleItem::GetMaxStarNum() const
{
    return IsEquip() ? rules::mostStarsOf(m_row->id) : 0;
}

int CRoleItem::GetUsingCrystalID() const
{
    if (const auto* equipment = GetObjectAs<EquipObject>())
        for (const Crystal& crystal : kCrystals)
            if (equipment->crystalnum < crystal.belowStars)
                return crystal.item;
    return 0;
}

int CRoleItem::GetRepairFailCount() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    return equipment ? equipment->repairFailures : 0;
}

void CRoleItem::SetRepairFailCount(int count)
{
    if (auto* equipment = GetObjectAs<EquipObject>())
        equipment->repairFailures = count;
}

int CRoleItem::GetSellPrice() const
{
    const auto* equipment = GetObjectAs<EquipObject>();
    if (!equipment)
        return 0;
    const auto price = static_cast<float>(item::GetCEquipEffectTableInstance().getRecorder(m_row->id).sellpricecoef);
    // Multiplies before truncating and never goes below 1 for equipment: a coefficient of 3 gives
    // 3, or 15 for a precious piece, and 0 gives 1.
    return std::max(truncated(equipment->specialType == EquipObject::kPrecious ? price * 5 : price), 1);
}

// Runs a script on each call, so don't call it while walking a live bag.
int CRoleItem::GetEquipScore() const
{
    return CallScriptFunction("GetEquipScore", GetBag(), GetKey(), 0, 0);
}

int CRoleItem::GetScoreConfigIndex(int index)
{
    // Turns an index outside 0 to 5 into -1, which GetWeight hands on to the rules as it is.
    return index >= 0 && index < kScoreColumns ? index : -1;
}

int CRoleItem::GetWeight(int scoreRow, int index, int part)
{
    return rules::equipmentWeight(scoreRow, GetScoreConfigIndex(index), part);
}

int CRoleItem::GetEquipColor() const
{
    return IsEquip() ? item::GetCEquipEffectTableInstance().getRecorder(m_row->id).equipcolor : 0;
}

std::wstring CRoleItem::GetEquipColorImageName() const
{
    return colourRowOf(*this).colorcellshow;
}

std::wstring CRoleItem::GetEquipEffectPathByColor() const
{
    return colourRowOf(*this).effectshow;
}
