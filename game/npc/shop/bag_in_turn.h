#pragma once

#include "game/role/bag/bag_dialog.h"

// The bag makes room for the shop and the sale, and comes back after one that it has opened itself.
namespace shop {

inline void putBagAway()
{
    if (const CMainPackDlg* bag = CMainPackDlg::GetSingleton(); bag && bag->IsVisible())
        CMainPackDlg::OnExit();
}

/// `opener` is the name of a window.
inline void returnToBagIfItIs(const gui::String& opener)
{
    if (const CMainPackDlg* bag = CMainPackDlg::GetSingleton(); bag && bag->GetWindow()->getName() == opener)
        CMainPackLabelDlg::GetSingletonDialog()->Show(0);
}

} // namespace shop
