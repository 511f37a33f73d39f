/*
 * Sets up two tab captions and gives the tab framework the page that belongs to an index.
 */
#include "game/panels/character/character_label.h"

#include "game/panels/character/information_page.h"
#include "game/panels/character/property_page.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

void CCharacterLabelDlg::OnCreate()
{
    // In the order of Tab, because a label's index picks its page.
    constexpr int kCaptions[] = {2694, 2695};
    CLabelDlg::OnCreate();
    for (const int caption : kCaptions)
        AddLabel(gui::fromWide(StringText(caption)));
}

CDialog* CCharacterLabelDlg::GetDialogInstance(int index, bool create)
{
    switch (index) {
    case kProperties: return pageOf<CCharacterPropertyDlg>(create);
    case kInformation: return pageOf<CCharecterinfoDlg>(create);
    default: return nullptr;
    }
}
