/*
 * Declares a dialog whose cells each stand for one position of the temporary table, with one
 * button to discard everything and one to close. A double click hands the cell's index to
 * HandleTableClick.
 */
#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// What did not fit into the bag. Closing only hides it.
class CTemporaryPack : public CSingletonDialog<CTemporaryPack> {
public:
    static constexpr int sCellNum = 15;

    CTemporaryPack();
    void OnCreate() override;
    void OnClose() override;
    /// The scripts' button follows.
    void SetVisible(bool visible) override;

    // Null for a position outside 0 to 14.
    gui::ItemCell* GetItemCellByPos(int position) const;

private:
    void HandleTableClick(int position);
    void HandleClearPack();

    Children<gui::ItemCell, sCellNum> m_cells{this, "temporarybackpack/Icon", 0, gui::ItemCell::EventCellDoubleClick,
                                              &CTemporaryPack::HandleTableClick};
    Button m_discard{this, "temporarybackpack/OK", &CTemporaryPack::HandleClearPack};
    Button m_close{this, "temporarybackpack/closed", &CTemporaryPack::OnClose};
};
