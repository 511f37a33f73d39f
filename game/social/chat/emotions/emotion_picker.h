#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/group_button.h"
#include "ui/framework/dialog.h"

#include <map>

/// The emotions pack by pack, above the button that it is attached to. Closing only hides it.
class CEmotionsDlg : public CSingletonDialog<CEmotionsDlg> {
public:
    CEmotionsDlg() : CSingletonDialog("EmotionsDlg.layout") { m_hideOnly = true; }
    void OnCreate() override;

    /// It moves with the button, and goes when the button does.
    void SetToggleBtn(gui::Window* button);
    void UpdatePos();
    void InitPackEmotion(int pack);
    void RefreshEmotionPackInf();
    /// Null when the layout has none for the pack.
    gui::GroupButton* GetBtnByPackID(int pack) const;

private:
    void InitAllGroupButton();
    void OnMouseEnterGroupBtn(int pack);
    void HandleEmotionClicked(int id);
    void HandleEmotionMouseEnter(int id);

    Child<gui::RichEditbox> m_box{this, "EmotionDlg/Box"};
    Child<> m_tips{this, "EmotionDlg/Box/Tips"};
    std::map<int, ui::WindowRef> m_packButtons;
    ui::WindowRef m_toggle;
};
