/*
 * Puts looping marks on cells of the bag, takes them off again and keeps the warning button in
 * step with them. RemoveEquipEffect runs when an item is put on, and drops the warning with the
 * last mark. A separate glow points to the bag expansion when a small bag is full.
 */
#include "app/script/calls.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/role.h"

namespace {

constexpr int kWearableMark = 10605;
constexpr int kUnwornEquipmentWarning = 8;
constexpr int kExpansionGlow = 10221;
constexpr int kCapacityOfFirstExpansions = 50;

} // namespace

void CMainPackDlg::AddEquipEffect()
{
    for (gui::ItemCell* cell : usableCells()) {
        const CRoleItem* item = itemIn(*cell);
        if (item && !IsEquip(item->GetItemTypeID()) && !ui::UIEffects::IsWindowHaveEffect(cell)) {
            ui::playEffect(*cell, kWearableMark, {.loops = true});
            CallScriptFunction("WaringButtonDlg.InsertWarning", kUnwornEquipmentWarning);
        }
    }
}

void CMainPackDlg::RemoveEquipEffect(int key)
{
    const CRoleItem* leaving = bagItem(key);
    if (!leaving)
        return;
    const int type = leaving->GetItemTypeID();
    const bool slotIsFilled = IsEquip(type);
    for (gui::ItemCell* cell : usableCells()) {
        const CRoleItem* item = itemIn(*cell);
        // Cells with other wearable types keep their marks. If two marked swords and a marked
        // helmet lie in the bag and one sword is put on, both swords lose theirs and the helmet
        // doesn't.
        if (!item || !item->IsEquip() || item == leaving || (slotIsFilled && item->GetItemTypeID() == type))
            ui::removeEffects(*cell);
    }
    if (!IsEquipEffectLeft())
        CallScriptFunction("WaringButtonDlg.RemoveWarning", kUnwornEquipmentWarning);
}

void CMainPackDlg::RemoveAllEquipEffect()
{
    for (gui::ItemCell* cell : usableCells())
        ui::removeEffects(*cell);
}

bool CMainPackDlg::IsEquipEffectLeft() const
{
    return std::ranges::any_of(usableCells(), ui::UIEffects::IsWindowHaveEffect);
}

void CMainPackDlg::glowExpansionsIfFull()
{
    // Besides choosing when to glow, this check ensures that each usable cell holds an item, so
    // the loop may dereference itemIn without a test.
    if (m_capacity >= kCapacityOfFirstExpansions || GetFirstEmptyCell() >= 0)
        return;
    for (gui::ItemCell* cell : usableCells()) {
        // The flood light doubles as the record that the glow was started, since this runs each
        // time the bag is shown.
        if (itemIn(*cell)->GetBaseID() == kFirstBagExpansion && !cell->HasFloodLight()) {
            ui::playEffect(*cell, kExpansionGlow, {.loops = true});
            cell->SetFloodLight(true);
        }
    }
}
