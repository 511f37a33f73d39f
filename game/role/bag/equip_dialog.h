#pragma once

#include "game/role/items/role_item.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/effects/ui_effects.h"
#include "ui/framework/child.h"

/// The worn equipment around a model of the role. Its windows stand in the bag's layout.
class CEquipDialog : public ui::WindowOwner {
public:
    using Cells = ui::Children<gui::ItemCell, 10>;

    void OnCreate(const gui::String& layout);

    /// By slot.
    const Cells& cells() const { return m_cells; }
    /// A veil is shown in the first mask cell; null for a slot that is not shown.
    gui::ItemCell* GetCell(int slot) const;
    /// Whether something is worn where that type goes; true for what is no equipment.
    static bool IsEquip(int itemType);
    void Unequip(CRoleItem& item);
    /// Puts a link to the worn item into the line being written.
    static void HandleShiftClickItem(const CRoleItem& item);

    /// Shows the role as it looks now, and the awake cells that its level opens.
    void Refresh();
    void UpdateEquipTotalScore();
    /// A bit for each awake cell.
    void OnAwakeStateUpdate(int mask);
    void UpdataModel();
    void RefreshInscriptionBtn();

private:
    static constexpr int kAwakeCells = 5;

    void InitAwakeCell();
    void InitSpriteModel();
    void SetFootprint(int id);
    void HandleCellDoubleClick(int slot);
    void HandleAwakeCellClick(int index);

    Cells m_cells{this,
                  {"EquipDialog/arms", "EquipDialog/cuff", "EquipDialog/adorn", "EquipDialog/loricae",
                   "EquipDialog/waistband", "EquipDialog/boot", "EquipDialog/tire", "EquipDialog/kitbag",
                   "EquipDialog/mask", "EquipDialog/mask1"},
                  gui::ItemCell::EventCellDoubleClick,
                  &CEquipDialog::HandleCellDoubleClick};
    ui::Children<gui::ItemCell, kAwakeCells> m_awakeCells{this, "EquipDialog/juexing", 0, gui::Window::EventMouseClick,
                                                          &CEquipDialog::HandleAwakeCellClick};
    ui::Children<gui::Window, kAwakeCells> m_awakeLocks{this, "EquipDialog/juexing0/suolian", 0};
    ui::Child<> m_modelPlace{this, "EquipDialog/spriteBack"};
    ui::Child<> m_score{this, "EquipDialog/point"};
    ui::Child<> m_ornamentScore{this, "EquipDialog/ring"};
    ui::Child<> m_ground{this, "EquipDialog/point1"};
    ui::Button m_inscription{this, "EquipDialog/Back/mingwen"};

    int m_footprint = 0;
    ui::EffectRef m_footprintEffect;
};
