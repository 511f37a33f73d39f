/*
 * Declares a view of one page of the ranking. Both buttons end in turn, with -1 for the page
 * before and 1 for the next, while RefreshInfo redraws the rows once the manager has them.
 */
#pragma once

#include "gui/widgets/lists/multi_column_list.h"
#include "ui/framework/dialog.h"

/// A page of the arena's ranking.
class CPkranklistDlg : public CSingletonDialog<CPkranklistDlg> {
public:
    CPkranklistDlg() : CSingletonDialog("pkranklist.layout") {}

    void RefreshInfo();

private:
    void HandlePkranklist_beforeBtnClicked() { turn(-1); }
    void HandlePkranklist_nextBtnClicked() { turn(1); }
    void turn(int step);
    void updateButtonState();

    Child<gui::MultiColumnList> m_list{this, "pkranklist/main"};
    Child<> m_ownRank{this, "pkranklist/num"};
    Button m_before{this, "pkranklist/before", &CPkranklistDlg::HandlePkranklist_beforeBtnClicked};
    Button m_next{this, "pkranklist/next", &CPkranklistDlg::HandlePkranklist_nextBtnClicked};
};
