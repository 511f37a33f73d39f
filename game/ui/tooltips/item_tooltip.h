#pragma once

#include "base/weak.h"
#include "game/role/items/role_item.h"
#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"

/// The tooltip of an item, with the buttons that fit its bag. It shows itself when it is filled, and a press outside
/// hides it. Points are on the screen.
///
///     CToolTipsDlg::GetSingletonDialog()->SetTipsItem(item, x, y, true);
class CToolTipsDlg : public CSingletonDialog<CToolTipsDlg> {
public:
    CToolTipsDlg();
    void OnCreate() override;
    void OnClose() override;

    /// The item may end right after the call. While its data is missing, the tooltip waits hidden for `RefreshTips`.
    void SetTipsItem(const CRoleItem* item, float x, float y, bool hideButtons);
    /// 0 when it has no item.
    int RefreshTips();
    /// What the tables say of a kind of item; 0 for an unknown one.
    int RefreshItemTipsByBaseID(int itemId, float x, float y, bool unused = false, int parameter = 0,
                                bool hideButtons = true);
    void HideToolTipsDialog();
    void ResetPostion();
    /// Those that fit its item.
    void SetButtonsVisible(bool visible);

    /// Whether it shows that item, or waits for its data.
    bool IsShowing(const CRoleItem& item) const { return m_source.get() == &item; }
    /// From now on a tap on the cell shows the tooltip of whatever item it holds.
    static void SetWindowShowtips(gui::ItemCell& cell);

    /// Keeps it open while its item is swapped with the worn one. Filling or hiding it clears this.
    bool keepsOpen = false;

private:
    static bool HandleShowTip(const gui::EventArgs& args);
    void HandleClickUseButton();
    void HandleClickDestroyButton();

    void forget();
    void showButtonsFor(const CRoleItem& item, bool hideButtons);
    void beginTips(const std::wstring& name, uint32_t colour, int icon);
    void finishTips(float boxMargin);

    Child<gui::RichEditbox> m_box{this, "ItemTips"};
    Child<> m_name{this, "ItemTips/name"};
    Child<> m_icon{this, "ItemTips/icon"};
    Child<> m_lock{this, "ItemTips/lockicon"};
    Child<> m_bind{this, "ItemTips/bind"};
    Child<> m_colour{this, "ItemTips/colorimage"};
    Button m_delete{this, "ItemTips/delete", &CToolTipsDlg::HandleClickDestroyButton};
    Button m_use{this, "ItemTips/use", &CToolTipsDlg::HandleClickUseButton};

    gui::Vector2f m_anchor{0, 0};
    base::Weak<const CRoleItem> m_source;
    std::shared_ptr<CRoleItem> m_copy; ///< shown once the source is gone
    ItemRef m_owned;                   ///< the role's item, for the buttons
    CEGUI::USize m_boxSize, m_dialogSize;
    gui::String m_deleteCaption;
};
