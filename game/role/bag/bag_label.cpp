#include "game/role/bag/bag_label.h"

#include "game/role/bag/bag_dialog.h"
#include "game/role/combine/combine_dialog.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kTabCaptions[] = {2696, 2697, 3243};

template <class Page>
CDialog* pageOf(bool create)
{
    return create ? Page::GetSingletonDialog() : Page::GetSingleton();
}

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
    return &page != CMainPackDlg::GetSingleton();
}
