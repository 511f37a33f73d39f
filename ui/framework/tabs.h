#pragma once

#include "ui/framework/dialog.h"

/// A strip of tab buttons that switches between the dialogs of a panel. It creates these pages when they are first
/// wanted, shows only while one of them does, and closes them with itself.
class CLabelDlg : public CDialog {
public:
    static constexpr int kMostTabs = 5;

    CLabelDlg();

    /// A strip's own set-up calls this first, then adds its labels.
    void OnCreate() override;
    gui::String GetNamePrefix() override { return std::to_string(getPrefix()); }
    void OnClose() override;
    static void CloseAllLabel();

    /// False when the strip is full.
    bool AddLabel(const gui::String& caption);
    /// False when there is no such tab.
    bool Show(int index);
    /// Whether one of the pages is visible and nearly opaque.
    bool getNeedShow();

protected:
    /// The page of a tab; null when it doesn't exist and `create` is false, or the tab has none.
    virtual CDialog* GetDialogInstance(int index, bool create) = 0;
    /// That answer for a page that exists at most once.
    template <class Page>
    static CDialog* pageOf(bool create)
    {
        if (create)
            Page::GetSingletonDialog();
        return Page::GetSingleton();
    }
    /// Tells this strip's windows from those of the others.
    virtual int getPrefix() = 0;
    /// False for a page that the strip stays beside while it is hidden and shown, as it does with the bag.
    virtual bool followsVisibilityOf(const CDialog&) const { return true; }

private:
    void HandleLabelClick(int clicked);
    void HandleDlgStateChange();
    void showPage(int index, CDialog& page);
    void hidePagesBut(int chosen);
    CDialog* wiredPage(int index);

    Children<gui::Window, kMostTabs> m_buttons{
        this,
        {"Lable/button", "Lable/button1", "Lable/button2", "Lable/button3", "Lable/button4"},
        gui::Window::EventMouseClick,
        &CLabelDlg::HandleLabelClick};
    /// The page windows whose changes the strip hears of.
    std::array<ui::WindowRef, kMostTabs> m_wired;
    int m_tabCount = 0;
};

/// A page of a `CLabelDlg`.
class CDialogWithLabel : public CDialog {
public:
    using CDialog::CDialog;

    void OnClose() override;
    void SetVisible(bool visible) override;

protected:
    /// True when the page's panel has taken care of closing it.
    virtual bool CloseLabel() = 0;
};
