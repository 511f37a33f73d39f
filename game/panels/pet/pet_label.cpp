/*
 * Gives the pet window its tabs and finds or creates the page behind each, with null for an
 * unknown index.
 */
#include "game/panels/pet/pet_label.h"

#include "game/panels/pet/property/property_dialog.h"
#include "game/panels/pet_services/blood_line.h"
#include "game/panels/pet_services/rebirth.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

// The labels are added in this order, so it must match the tab indexes that GetDialogInstance
// switches on.
constexpr int kTabCaptions[] = {2686, 2687, 2688};

} // namespace

void CPetLabelDlg::OnCreate()
{
    CLabelDlg::OnCreate();
    for (const int caption : kTabCaptions)
        AddLabel(gui::fromWide(StringText(caption)));
}

CDialog* CPetLabelDlg::GetDialogInstance(int index, bool create)
{
    switch (index) {
    case kPropertyTab: return pageOf<CPetPropertyDlg>(create);
    case kBloodLineTab: return pageOf<CPetXuemaiDlg>(create);
    case kRebirthTab: return pageOf<CPetReturnDlg>(create);
    default: return nullptr;
    }
}
