/*
 * Uses a bag item on the selected pet. A click passes from HandleTableClick to useOnPet, which
 * refuses what would be wasted or is barred by a lock, and then asks first, opens the skill page
 * or gives the item at once, depending on the item. Questions keep keys instead of pointers, and
 * both item and pet are looked up again when the player agrees.
 */
#include "game/battle/battle.h"
#include "game/panels/pet/kit/refusals.h"
#include "game/panels/pet/property/property_dialog.h"
#include "game/panels/pet/skills/skill_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kRebirthType = 33, kResetType = 113;
constexpr int kItemsForUnlockedPets[] = {32004, 32009};

constexpr int kHpFullTip = 142427, kMpFullTip = 142428, kUnlockFirstTip = 142513, kReallyUseTip = 142996;
constexpr int kTooYoungToResetTip = 143010, kNothingToResetTip = 143012;
constexpr int kLeastLevelToReset = 30;
/// An attribute can be reset when it is more than this above the level.
constexpr int kUnresettablePoints = 20;

struct ResetItem {
    int id;
    int attribute;
    int attributeText;
};
constexpr ResetItem kResetItems[] = {{31220, AttrType::STR, 2185},
                                     {31221, AttrType::CONS, 2186},
                                     {31222, AttrType::AGI, 2187},
                                     {31223, AttrType::IQ, 2188},
                                     {31224, AttrType::ENDU, 2189}};

void giveToPet(CRoleItem* item, int petKey)
{
    // The question may be answered long after it was put, so either the item or the pet can be
    // missing by now; then nothing is used.
    if (item && carriedPet(petKey))
        GetRoleItemManager()->UseItem(item, kestal::gsp::item::IDType::PET, petKey);
}

bool refusesItem(const CRoleItem& item, const stMainPetData& pet)
{
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    // Healing items are refused only when the matching bar is full. The lock matters here just for
    // the listed items; reset items check it themselves.
    return refuses({{item.CanAddPetHp() && role.IsPetHpFull(pet.key), kHpFullTip},
                    {item.CanAddPetMp() && role.IsPetMpFull(pet.key), kMpFullTip},
                    {pet.bLock && std::ranges::count(kItemsForUnlockedPets, item.GetBaseID()), kUnlockFirstTip}});
}

} // namespace

// Returns whether the click counts as dealt with. Without a pet or in battle that is true whatever
// was hit. Otherwise a window that is no item cell gives false, a cell hit with another button
// gives true, and a right click gives true only if the cell holds an item.
bool CPetPropertyDlg::HandleTableClick(const gui::MouseEventArgs& click)
{
    const stMainPetData* pet = selectedPet();
    if (!pet)
        return true;
    if (isInBattle()) {
        ShowTip(kInBattleTip);
        return true;
    }
    const auto* cell = dynamic_cast<const gui::ItemCell*>(click.window);
    if (!cell || click.button != CEGUI::RightButton)
        return cell != nullptr;
    CRoleItem* item = itemIn(*cell);
    if (item)
        useOnPet(*item, *pet);
    return item != nullptr;
}

void CPetPropertyDlg::useOnPet(CRoleItem& item, const stMainPetData& pet)
{
    if (refusesItem(item, pet))
        return;
    // This comes before the choice by type, so an item that needs confirming goes straight to the
    // question, whatever its type.
    if (item.IsNeedSecondConfirmUse())
        return UseNeedSecondConfirmItem(item, pet);
    switch (item.GetItemTypeID()) {
    case kResetType: return useResetItem(item, pet);
    case PetSkillBooks::kBookType: return CPetSkillDlg::GetSingletonDialogAndShowIt()->OpenDialogByBook(item.GetKey());
    case kRebirthType: return; // the bag opens the page where it is taken
    default: return giveToPet(&item, pet.key);
    }
}

void CPetPropertyDlg::useResetItem(CRoleItem& item, const stMainPetData& pet)
{
    const auto* reset = std::ranges::find(kResetItems, item.GetBaseID(), &ResetItem::id);
    // A pet of level 40 with 60 in the attribute has nothing to reset, since 40 + 20 is 60; with
    // 61 the question follows. An item that is not in the table skips this comparison and goes to
    // the question as well.
    if (pet.bLock)
        ShowTip(kUnlockFirstTip);
    else if (pet.GetLevel() < kLeastLevelToReset)
        ShowTip(kTooYoungToResetTip, {pet.name, item.GetName()});
    else if (reset != std::end(kResetItems) && pet.GetValue(reset->attribute) <= pet.GetLevel() + kUnresettablePoints)
        ShowTip(kNothingToResetTip, {pet.name, StringText(reset->attributeText), item.GetName()});
    else
        UseNeedSecondConfirmItem(item, pet);
}

void CPetPropertyDlg::UseNeedSecondConfirmItem(const CRoleItem& item, const stMainPetData& pet)
{
    // It goes to the pet that the question names, wherever the selection has gone meanwhile.
    Ask(this, eConfirmPetSkillBook, TipText(kReallyUseTip, {pet.name, item.GetName()}),
        [itemKey = item.GetKey(), petKey = pet.key] { giveToPet(bagItem(itemKey), petKey); }, {.id = item.GetKey()});
}
