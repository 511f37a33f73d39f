#pragma once

#include "game/role/notify.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

class CRoleItem;

/// Sells up to four pieces of the bag's equipment at once. It keeps only their keys, and draws all from the bag.
class CSellItemToNpcDlg : public CSingletonDialog<CSellItemToNpcDlg>, public CItemDelNotify {
public:
    CSellItemToNpcDlg() : CSingletonDialog("SellItemToNpcDlg.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED) {}
    void OnCreate() override;
    void OnClose() override;

    /// `opener` is the name of a window; empty when an NPC has opened it.
    void SetNpcID(int64_t npcKey, const gui::String& opener);
    /// Into that sell cell, or for -1 into the first empty one.
    void SetSellItem(CRoleItem& item, int sellCell = -1);
    /// -1 when all are taken.
    int GetFirstEmptyCell() const;
    bool AlreadySelected(int bagCell) const;
    /// Also empties the sell cells whose pieces are gone.
    void InitEquipsInBag();
    void OnItemDelNotify(const ItemIDParameter&) override { InitEquipsInBag(); }

private:
    static constexpr int kBagCells = 12, kSellCells = 4;

    void UpdateEquipCells();
    void updateSellCells();
    void describe(const CRoleItem& item);
    /// Null for an empty cell.
    CRoleItem* pieceIn(int bagCell) const;

    void HandleToBeSoldTableClick(int bagCell);
    void HandleSellTableClick(int sellCell);
    void HandleSellBtnClick();

    Children<gui::ItemCell, kBagCells> m_bagCells{this, "SellItem/right/item", 0, gui::ItemCell::EventCellClick,
                                                  &CSellItemToNpcDlg::HandleToBeSoldTableClick};
    Children<gui::ItemCell, kSellCells> m_sellCells{this, "SellItem/cell", 1, gui::ItemCell::EventCellClick,
                                                    &CSellItemToNpcDlg::HandleSellTableClick};
    Children<gui::Window, kSellCells> m_prices{this, "SellItem/price", 1};
    Child<> m_total{this, "SellItem/sellMoney"};
    Child<> m_pieceName{this, "SellItem/intro/name"};
    Child<gui::RichEditbox> m_pieceTips{this, "SellItem/intro/info"};
    Button m_sell{this, "SellItem/sell", &CSellItemToNpcDlg::HandleSellBtnClick};

    int64_t m_npcKey = 0;
    gui::String m_opener;
    // Keys of the main bag; 0 in an empty sell cell.
    std::vector<int> m_sellable;
    std::array<int, kSellCells> m_offered{};
};
