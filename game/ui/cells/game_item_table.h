#pragma once

#include "gui/widgets/cells/item_table.h"
#include "ui/framework/windows.h"

class CRoleItem;

/// Stands in front of an item table of a bag: sizes it, and makes a tap on a cell show the tooltip of its item.
/// Without a table, or for an index without a cell, nothing happens and the answer is null.
class CGameItemTable {
public:
    /// The bit of a cell's type mask that says its user data is an item.
    static constexpr int kItemCell = 1;

    /// The cells of the table before are destroyed.
    void SetItemTable(gui::ItemTable* table, int rows, int columns, bool haveSelectedState);
    gui::ItemTable* GetTable() const { return static_cast<gui::ItemTable*>(m_table.get()); }
    /// -1 without a table.
    int GetCellCount() const;
    void SetVisible(bool visible);

    gui::ItemCell* GetCell(int index) const;
    gui::ItemCell* GetCellByItem(const CRoleItem* item) const;
    gui::Window* GetCellAtPoint(const gui::Vector2f& point) const;
    gui::ItemCell* AddCell(int index);
    void DelCell(int index);
    void DestroyAllCell();

    /// The lowest of the bits 1, 2 and 4 that the cell's type mask has, else 0.
    int GetCellType(int index) const;
    bool AddItem(CRoleItem* item, int index);
    CRoleItem* GetItem(int index) const;
    void SetImage(int index, const gui::String& imageset, const gui::String& image);
    void SetText(int index, const gui::String& text, gui::ItemCell::ItemCellTextType type);

    static void ShowItemTips(const CRoleItem* item, float x, float y);
    static void SetTipsButtonVisible(bool visible);
    // For a cell's click; neither shows anything in a battle.
    static bool HandleShowTootips(const gui::EventArgs& args);
    /// Of the kind of item that the window's id names.
    static bool HandleShowTootipsWithItemID(const gui::EventArgs& args);

private:
    ui::WindowRef m_table;
};
