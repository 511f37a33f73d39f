/*
 * Holds the list of combinable stacks and the state of the one that is chosen. Rows and selection
 * refer to a stack by its item key, so the bag remains the owner of the items. Whoever adds a row
 * calls Reposition afterwards, which drops dead rows, sorts the rest and places them.
 */
#pragma once

#include "game/role/bag/bag_label.h"
#include "game/role/combine/combine_row.h"
#include "gui/widgets/scrolling/scrollable_pane.h"
#include "ui/kit/tab_page.h"

/// Lists the bag's stacks that can be combined into a better item, and has the chosen one combined.
class CQuickcombinDlg : public TabPage<CQuickcombinDlg, CMainPackLabelDlg>,
                        public CItemDelNotify,
                        public CItemNumChangeNotify {
public:
    CQuickcombinDlg() : TabPage("quickcombin.layout") {}
    void OnCreate() override;

    void OnAddPackItem(int key);
    void OnClearBag(int bag);
    void OnItemDelNotify(const ItemIDParameter& gone) override;
    void OnItemNumChangeNotify(const ItemIDParameter& changed) override;

private:
    // False when the item has no recipe. A new row has no place in the list until Reposition runs.
    bool addRow(CRoleItem& item);
    void Reposition();
    /// A key that the bag lacks selects nothing.
    void Select(int key);
    void UnselectItem();
    void showCost();
    bool CheckCombine() const;
    void HandleCombineClicked(int button);

    Child<gui::ScrollablePane> m_list{this, "quickcombin/rightback/main"};
    Child<gui::ItemCell> m_sourceCell{this, "Equipquick/equip0"};
    Child<gui::ItemCell> m_resultCell{this, "Equipquick/equip1"};
    Child<> m_sourceName{this, "Equipquick/Back/name0"};
    Child<> m_resultName{this, "Equipquick/Back/name1"};
    Child<> m_cost{this, "Equipquick/Back/txt1/num1"};
    Child<> m_secondCost{this, "Equipquick/Back/txt1/num2"};
    Children<CEGUI::PushButton, 2> m_buttons{this, "Equipquick/Back/hecheng", 1, CEGUI::PushButton::EventClicked,
                                             &CQuickcombinDlg::HandleCombineClicked};

    // In the order shown once Reposition has run. Declared after m_list, so the rows are destroyed
    // before it.
    std::vector<std::unique_ptr<CItemcommoncellDlg>> m_rows;
    // 0 while nothing is chosen.
    int m_selectedKey = 0;
    std::shared_ptr<CRoleItem> m_result;
};
