#pragma once

#include "ui/framework/dialog.h"

/// Types a number into a window, and opens beside it. Its first digit replaces the number that stands there. A press
/// outside closes it.
///
///     CNumInputDlg::OpenFor(*m_count);
class CNumInputDlg : public CSingletonDialog<CNumInputDlg> {
public:
    CNumInputDlg() : CSingletonDialog("numberinput.layout", CLOSE_BEFORE_BATTLE) {}
    void OnCreate() override;
    void OnClose() override;

    static void OpenFor(gui::Window& target) { GetSingletonDialogAndShowIt()->setTargetWindow(&target); }
    void setTargetWindow(gui::Window* target);

private:
    void HandleNumBtnClicked(int digit);
    void HandleDelBtnClicked();
    void HandleClearBtnClicked() { show({}); }
    void ajustPostion();
    /// No digits stand for "0".
    gui::String digits() const;
    void show(const gui::String& digits);

    Children<CEGUI::PushButton, 10> m_digits{this, "numberinput/btn", 0, CEGUI::PushButton::EventClicked,
                                             &CNumInputDlg::HandleNumBtnClicked};
    Button m_delete{this, "numberinput/btn10", &CNumInputDlg::HandleDelBtnClicked};
    Button m_clear{this, "numberinput/btn11", &CNumInputDlg::HandleClearBtnClicked};
    Button m_close{this, "numberinput/closed", &CNumInputDlg::OnClose};
    ui::WindowRef m_target;
    bool m_startsAnew = false;
};
