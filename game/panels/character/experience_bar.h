#pragma once

#include "ui/effects/ui_effects.h"
#include "ui/framework/dialog.h"

/// The strip along the bottom of the main screen. Its fill only ever climbs: to get lower, it runs through full and
/// starts again. At rest it costs no redraw.
class CMainRoleExpDlg : public CSingletonDialog<CMainRoleExpDlg> {
public:
    CMainRoleExpDlg() : CSingletonDialog("MainRoleExpBar.layout") {}
    void OnCreate() override;

private:
    void UpdateUserExp();
    void HandleUpdateWindow();
    void UpdateSeparatorPos();

    void CreateAddExpEffect();
    void CreateFullExpEffect();
    void ReleaseEffect();
    void UpdataEffectLoction();
    /// At that share of the bar, and that many pixels further right and higher.
    void place(const ui::EffectRef& effect, float share, int right, int higher = 0) const;

    Child<CEGUI::ProgressBar> m_bar{this, "MainRoleExpBar/Back/Bar"};
    Children<gui::Window, 10> m_separators{this, "MainRoleExpBar/Segmet", 1};

    ui::EffectRef m_light; ///< at the end of the fill
    ui::EffectRef m_full;
    std::array<ui::EffectRef, 2> m_climbing;
};
