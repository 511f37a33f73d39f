/*
 * Answers what an item can be used for and whether it can be sold, without changing anything. The
 * answers come from the item's row, the food and drug table, the bind and lock flags, and the data
 * object where a kind has one. The questions about restoring join two tests: whom outbattleuse
 * allows, and what funtionid restores.
 */
#include "config/item.h"
#include "game/role/items/role_item.h"
#include "protocol/item_records.h"

using namespace kestal::gsp;

namespace {

/// `outbattleuse`: on whom an item is used outside battle.
enum Target { kNobody, kRoleOnly, kPetOnly, kRoleOrPet };

/// `funtionid`: what food or a drug restores.
enum Restores { kNothing, kHp, kMp, kInjury, kHpAndMp, kHpAndInjury };

constexpr int kPetFodder = 32000;
constexpr int kDrugTakenUnasked = 0x133;
constexpr int kNotBoughtTip = 100007;
constexpr int kLockedTip = 100006;

bool restores(int baseId, std::initializer_list<Restores> kinds)
{
    return std::ranges::count(kinds, item::GetCFoodAndDrugEffectTableInstance().getRecorder(baseId).funtionid) > 0;
}

bool helpsRole(const item::CItemAttr& row)
{
    // Excludes two values instead of listing the allowed ones, so a value above kRoleOrPet would
    // pass here, though not in CanUseToCharacter.
    return row.outbattleuse != kNobody && row.outbattleuse != kPetOnly;
}

} // namespace

bool CRoleItem::isUseInBattle() const
{
    // True only for what has no use outside battle; CanUseInBattle also accepts items that work in
    // both.
    return m_row->outbattleuse == kNobody && CanUseInBattle();
}

bool CRoleItem::CanUseInBattle() const
{
    return m_row->battleuse != 0;
}

bool CRoleItem::CanUseToPet() const
{
    return m_row->outbattleuse == kPetOnly || m_row->outbattleuse == kRoleOrPet;
}

bool CRoleItem::CanUseToCharacter() const
{
    return !IsResetPointItem() && (m_row->outbattleuse == kRoleOnly || m_row->outbattleuse == kRoleOrPet);
}

bool CRoleItem::IsResetPointItem() const
{
    return GetFirstType() == eItemTypeGrocery && (m_row->id == kResetPointItem || m_row->id == kPaidResetPointItem);
}

bool CRoleItem::IsNeedSecondConfirmUse() const
{
    // The second digit of the type must be 3: 0x233 asks for confirmation, 0x133 is the exception.
    return GetFirstType() == eItemTypeDrug && GetSecondType() == 3 && GetItemTypeID() != kDrugTakenUnasked;
}

bool CRoleItem::CanAddHp() const
{
    return helpsRole(*m_row) && restores(m_row->id, {kHp, kHpAndMp, kHpAndInjury});
}

bool CRoleItem::CanAddMp() const
{
    return helpsRole(*m_row) && restores(m_row->id, {kMp, kHpAndMp});
}

bool CRoleItem::CanResumeInjury() const
{
    return helpsRole(*m_row) && restores(m_row->id, {kInjury, kHpAndInjury});
}

bool CRoleItem::CanAddPetHp() const
{
    // The fodder passes by its id, whatever its row and the table say. For the rest the comparison
    // relies on the order of Target, where kPetOnly and kRoleOrPet come last.
    return m_row->id == kPetFodder ||
           (m_row->outbattleuse >= kPetOnly && restores(m_row->id, {kHp, kHpAndMp, kHpAndInjury}));
}

bool CRoleItem::CanAddPetMp() const
{
    return m_row->outbattleuse >= kPetOnly && restores(m_row->id, {kMp, kHpAndMp});
}

bool CRoleItem::CanSupplyFly() const
{
    const auto* flag = GetObjectAs<GroceryObject>();
    // A flag with 29 uses can be supplied, one with 30 can't. Before its tips are decoded usesLeft
    // is 0, so it counts as not full.
    return flag && kFlyFlags.has(m_row->id) && flag->usesLeft < kMostFlights;
}

bool CRoleItem::CanStallSale() const
{
    return m_row->bCanSale && !isBind() && !isLock();
}

bool CRoleItem::CanSellToNpc() const
{
    // The bag needs its own test, because GetSellRefusalTip answers 0 for worn equipment too and
    // would let it pass as sellable.
    return GetBag() != item::BagTypes::EQUIP && GetSellRefusalTip() == 0;
}

int CRoleItem::GetSellRefusalTip() const
{
    if (GetBag() == item::BagTypes::EQUIP)
        return 0;
    // The row is asked before the lock, so an item that is locked and also not bought gives
    // 100007.
    return !m_row->bCanSaleToNpc ? kNotBoughtTip : isLock() ? kLockedTip : 0;
}

int CRoleItem::GetDrugLevel() const
{
    return GetFirstType() == eItemTypeDrug ? item::GetCFoodAndDrugEffectTableInstance().getRecorder(m_row->id).level
                                           : 0;
}

int CRoleItem::GetProgressBarTime() const
{
    const auto* task = GetObjectAs<TaskObject>();
    return task ? task->progressTime : 0;
}

std::wstring CRoleItem::GetProgressBarText() const
{
    const auto* task = GetObjectAs<TaskObject>();
    return task ? task->progressText : std::wstring();
}

int CRoleItem::GetAntiqueGrade() const
{
    const auto* antique = GetObjectAs<GroceryObject>();
    // Any other grocery also answers 0, since GroceryObject::read fills the grade for antiques
    // only.
    return antique ? antique->grade : 0;
}
