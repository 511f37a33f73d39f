#pragma once

#include "game/role/notify.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/kit/pager.h"

class CPetPropertyDlg;

/// The bag's items that a pet can be given, for the property panel: two taps give one to its selected pet. Not every
/// layout has them.
class PetItemCells : public ui::WindowOwner, public CItemNumChangeNotify {
public:
    static constexpr char kRoot[] = "PetPropertyDlg/Items";

    explicit PetItemCells(CPetPropertyDlg& panel);
    void InitPetItems();

private:
    static constexpr int kCellCount = 18;

    void OnItemNumChangeNotify(const ItemIDParameter& item) override;
    void showPage();

    ui::Children<gui::ItemCell, kCellCount> m_cells;
    ui::Pager m_pager{this,
                      kCellCount,
                      {"PetPropertyDlg/Items/previous", "PetPropertyDlg/Items/next", "PetPropertyDlg/Items/page"},
                      &PetItemCells::showPage};
    std::vector<int> m_keys;
};
