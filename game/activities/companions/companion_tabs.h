/*
 * Declares the tab strip and the base class of the screens it stands beside. The two are separate
 * dialogs, so the strip would stay behind if a screen's close button did not end it too.
 */
#pragma once

#include "ui/framework/dialog.h"

/// The tabs beside the companion screens.
class CDaXiaLuMainframe : public CSingletonDialog<CDaXiaLuMainframe> {
public:
    CDaXiaLuMainframe() : CSingletonDialog("Lable.layout") {}
    void OnCreate() override;

    void setAlwaysOnTopEnable(bool on) { GetWindow()->setAlwaysOnTop(on); }
    void setAlpha(float alpha) { GetWindow()->setAlpha(alpha); }

private:
    void HandleDaxialuBtnClick();
    void HandleZhandoupaixuBtnClick();

    Button m_tavern{this, "Lable/button", &CDaXiaLuMainframe::HandleDaxialuBtnClick};
    Button m_battleOrder{this, "Lable/button2", &CDaXiaLuMainframe::HandleZhandoupaixuBtnClick};
    // Two windows numbered from 3, "Lable/button3" and "Lable/button4", which OnCreate hides.
    Children<gui::Window, 2> m_unused{this, "Lable/button", 3};
};

/// A companion screen: its close button takes the tabs along.
class CompanionScreen : public CDialog {
public:
    using CDialog::CDialog;

protected:
    void HandleCloseBtnClick() override;
};
