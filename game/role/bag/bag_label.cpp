/*
 * Fills the tab strip beside the bag and finds the dialog behind each tab: index 0 is the bag, 1
 * the combine dialog, and any other index gives null.
 */
#include "game/role/bag/bag_label.h"

#include "game/role/bag/bag_dialog.h"
#include "game/role/combine/combine_dialog.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kTabCaptions[] = {2696, 2697, 3243};

} // namespace

void CMainPackLabelDlg::OnCreate()
{
    CLabelDlg::OnCreate();
    for (const int caption : kTabCaptions)
        AddLabel(gui::fromWide(StringText(caption)));
}

CDialog* CMainPackLabelDlg::GetDialogInstance(int index, bool create)
{
    return index == 0 ? pageOf<CMainPackDlg>(create) : index == 1 ? pageOf<CQuickcombinDlg>(create) : nullptr;
}

bool CMainPackLabelDlg::followsVisibilityOf(const CDialog& page) const
{
    // The bag is the exception.
    return &page != CMainPackDlg::GetSingleton();
}
