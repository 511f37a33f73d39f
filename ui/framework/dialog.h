#pragma once

#include "base/maybe.h"
#include "ui/framework/child.h"

#include <optional>

/// One layout file on the screen, and what it does. A dialog consists of its windows, its set-up and its reactions:
///
///     class CRenameDlg : public CSingletonDialog<CRenameDlg> {
///     public:
///         CRenameDlg() : CSingletonDialog("Rename.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE) {}
///         void OnCreate() override { m_name->setMaxTextLength(12); }
///
///     private:
///         void Confirm();
///
///         Child<gui::Editbox> m_name{this, "Rename/name"};
///         Button m_ok{this, "Rename/OK", &CRenameDlg::Confirm};
///         Button m_cancel{this, "Rename/Cancel", &CRenameDlg::OnClose};
///     };
///
/// The dialog and its window end together, whichever goes first. GL thread only, while the GUI runs.
class CDialog : public ui::WindowOwner {
public:
    enum Flag {
        /// Closes itself when its life time is over.
        TIMED_CLOSE = 0x1,
        CLOSE_BEFORE_BATTLE = 0x2,
        /// Can be dragged, and closes on a press of the right button.
        MOVABLE = 0x8,
        CLOSE_BEFORE_MAP_CHANGE = 0x10,
        /// The window is put nowhere: the dialog places it itself.
        UNATTACHED = 0x20,
        /// Goes onto the sheet of a cut-scene that is playing, instead of waiting under the root window.
        OVER_CUT_SCENE = 0x40,
        CENTRED = 0x80,
        DEFAULT_FLAGS = MOVABLE
    };

    explicit CDialog(gui::String layoutFile, int flags = DEFAULT_FLAGS);
    ~CDialog() override;

    /// Loads the layout with the prefix before every name, binds the members and runs `OnCreate()`. Without a parent
    /// the dialog is top-level: the mass closes and the resets reach it. A layout that cannot be shown is logged and
    /// replaced by a window that never shows.
    void OnCreate(gui::Window* parent, const gui::String& namePrefix);
    /// The dialog's own set-up.
    virtual void OnCreate() {}
    /// For the accessors that create a single instance.
    virtual gui::String GetNamePrefix() { return {}; }

    /// Plays the close effect, if there is one; then ends the dialog, or hides one that is hide-only.
    virtual void OnClose();
    /// Ends the dialog at once. One that somebody owns stays as an object without a window, and may be created again.
    virtual void DestroyDialog();
    virtual void RemoveWindowEvent();

    virtual void SetVisible(bool visible);
    bool IsVisible() const;

    /// Null before `OnCreate` and after the end.
    gui::Window* GetWindow() const { return m_window.get(); }
    /// Null unless the window is a frame window.
    gui::Window* GetCloseBtn() const;
    const gui::String& GetLayoutFileName() const { return m_layoutFile; }
    /// Memory didn't suffice for all of its layouts, and nobody sees what there is of it.
    bool IsLeftOut() const { return !m_isWhole && (!m_hasLayout || (m_hideOnly && !IsVisible())); }
    bool HasFlag(Flag flag) const { return m_flags & flag; }

    /// The main character has walked away, and the dialog is about to be closed: see `CCheckDisTimer`.
    virtual void CheckDisTimerCallBack() {}

protected:
    template <class T = gui::Window>
    using Child = ui::Child<T>;
    template <class T, int Count>
    using Children = ui::Children<T, Count>;
    using Button = ui::Button;

    virtual void HandleCloseBtnClick() { OnClose(); }
    virtual bool HandleRightButtonDown(const gui::MouseEventArgs& press);
    virtual void HandleTimePast();
    virtual void HandleCloseEffectEnd();

    void SetFlag(Flag flag, bool on) { m_flags = on ? m_flags | flag : m_flags & ~flag; }

    // For the constructors.
    int m_lifeTimeMs = 0;
    bool m_hideOnly = false;

private:
    gui::Window* load(gui::Window* parent, const gui::String& namePrefix) const;
    gui::Window* defaultParent() const;
    void wire(gui::Window& window);
    void beginCreateEffect(gui::Window& window) const;
    void beginCloseEffect(gui::Window& window);
    void finishClose();
    void releaseWindow();

    gui::String m_layoutFile;
    int m_flags;
    ui::WindowRef m_window;
    bool m_hasLayout = false;
    bool m_isWhole = true; ///< Else it ends when it is closed, to be made anew by whoever asks next.
    int m_openedAt = 0;
    bool m_closingByEffect = false;
    std::optional<CEGUI::UVector2> m_placeBeforeEffect;
};

/// Base of a dialog `T` that exists at most once.
template <class T, std::derived_from<CDialog> Base = CDialog>
class CSingletonDialog : public Base {
public:
    using Base::Base;

    /// Null while there is none.
    static T* GetSingleton() { return m_sSingletonDlg; }

    /// Creates the dialog if need be. It may have closed itself in its set-up, and one of the world is `Missing`
    /// outside.
    static base::Maybe<T> GetSingletonDialog()
    {
        if (!m_sSingletonDlg) {
            CDialog* dialog = m_sSingletonDlg = new T;
            dialog->OnCreate(nullptr, dialog->GetNamePrefix());
        }
        return m_sSingletonDlg;
    }

    /// A new dialog that hides itself in its set-up stays hidden.
    static base::Maybe<T> GetSingletonDialogAndShowIt()
    {
        if (!m_sSingletonDlg)
            return GetSingletonDialog();
        const auto held = m_sSingletonDlg->hold();
        m_sSingletonDlg->SetVisible(true);
        return m_sSingletonDlg;
    }

    static void ToggleOpenHide()
    {
        if (m_sSingletonDlg && m_sSingletonDlg->IsVisible())
            OnExit();
        else
            GetSingletonDialogAndShowIt();
    }

    /// Closes the dialog if it exists.
    static void OnExit()
    {
        if (CDialog* dialog = m_sSingletonDlg) {
            const auto held = dialog->hold();
            dialog->OnClose();
        }
    }

    void DestroyDialog() override
    {
        if (m_sSingletonDlg == this)
            m_sSingletonDlg = nullptr;
        const auto held = this->hold();
        Base::DestroyDialog();
        this->retire();
    }

private:
    static inline T* m_sSingletonDlg = nullptr;
};
