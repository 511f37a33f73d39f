#pragma once

#include "ui/framework/dialog.h"

/// The button that leaves the dream, or the one that leads back into it.
class CDreamSceneDlgDlg : public CSingletonDialog<CDreamSceneDlgDlg> {
public:
    CDreamSceneDlgDlg() : CSingletonDialog("dreamscenedlg.layout", 0) {}
    void OnCreate() override;
    void OnClose() override;

    /// By the scene's dream status; 1 closes the dialog.
    void RefreshBtnState(int status);

private:
    void HandleExitBtnClick();
    void HandleReturnBtnClick();

    Button m_exit{this, "DreamSceneDlg/ExitDream", &CDreamSceneDlgDlg::HandleExitBtnClick};
    Button m_return{this, "DreamSceneDlg/RetrunDream", &CDreamSceneDlgDlg::HandleReturnBtnClick};
    Child<> m_exitGlow{this, "DreamSceneDlg/ExitEffect"};
    Child<> m_returnGlow{this, "DreamSceneDlg/ReturnEffect"};
};
