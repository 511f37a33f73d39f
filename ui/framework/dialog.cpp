#include "ui/framework/dialog.h"

#include "app/frame/managers.h"
#include "engine/base/milliseconds.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "ui/framework/ui_manager.h"

using gui::of;
using gui::Window;

namespace {

void playSound(const gui::WindowExtras& window, const gui::String& sound)
{
    if (window.d_enableSound && GetGameUIManager())
        GetGameUIManager()->PlayUISound(sound);
}

void setModalIfWanted(gui::WindowExtras& window, bool modal)
{
    if (window.isModalAfterShow())
        window.setModal(modal);
}

// The cast is unchecked, so only handlers of events that carry WindowEventArgs may use this.
gui::WindowExtras& windowOf(const gui::EventArgs& args)
{
    return of(static_cast<const gui::WindowEventArgs&>(args).window);
}

bool HandleDialogOpen(const gui::EventArgs& args)
{
    playSound(windowOf(args), windowOf(args).d_soundResource);
    setModalIfWanted(windowOf(args), true);
    return true;
}

bool HandleDialogClose(const gui::EventArgs& args)
{
    playSound(windowOf(args), windowOf(args).d_closeSoundResource);
    setModalIfWanted(windowOf(args), false);
    return true;
}

} // namespace

CDialog::CDialog(gui::String layoutFile, int flags) : m_layoutFile(std::move(layoutFile)), m_flags(flags) {}

CDialog::~CDialog()
{
    releaseWindow();
}

void CDialog::OnCreate(Window* parent, const gui::String& namePrefix)
{
    if (GetWindow())
        return;
    // The handlers and the set-up below may end the dialog while this method still needs its
    // members.
    const auto held = hold();
    // The count is compared again after the set-up, so a layout left out by anything created in
    // between counts too: 2 before and 3 after make this dialog incomplete.
    const int layoutsLeftOut = gui::system().layoutsLeftOut();
    Window* loaded = load(parent, namePrefix);
    Window& window = loaded ? *loaded : ui::createStandIn(CEGUI::DefaultWindow::WidgetTypeName);
    m_window = &window;
    m_hasLayout = loaded != nullptr;
    if (m_hasLayout)
        bindWindows(m_layoutFile, namePrefix);
    // The player could neither use nor leave it.
    of(window).d_mayBeModal = GetCloseBtn() || !lacksAllControls();
    wire(window);
    // A dialog with a parent isn't registered; it ends with the window that contains it.
    if (!parent && GetGameUIManager())
        GetGameUIManager()->AddUIDialog(&window, this);
    playSound(of(window), of(window).d_soundResource);
    base::survive([this] {
        try {
            OnCreate();
        } catch (const base::Missing&) {
            // The window is already on the screen here, so it is taken down before the exception
            // goes on to survive().
            DestroyDialog(); // it is of the world, and there is none
            throw;
        }
    });
    m_isWhole = gui::system().layoutsLeftOut() == layoutsLeftOut;
    // Whatever opens by itself, at the login and with the main screen, does so again when memory may suffice.
    if (!m_isWhole && GetGameUIManager() && !GetGameUIManager()->IsGameStarted())
        DestroyDialog();
}

Window* CDialog::load(Window* parent, const gui::String& namePrefix) const
{
    Window* window = gui::system().loadWindowLayout(m_layoutFile, namePrefix);
    if (!window || HasFlag(UNATTACHED))
        return window;
    if (!parent)
        parent = defaultParent();
    // The parent refuses a second child of one name.
    if (parent && !base::survive([&] { parent->addChild(window); })) {
        gui::logError("The layout '" + m_layoutFile + "' could not be shown.");
        ui::destroyWindow(std::exchange(window, nullptr));
    }
    return window;
}

Window* CDialog::defaultParent() const
{
    // During a cut-scene the current sheet isn't the place for ordinary dialogs, so they go under
    // the root window.
    const bool waitsForCutScene = app::managers()[app::Manager::sceneMovie].isActive() && !HasFlag(OVER_CUT_SCENE);
    return waitsForCutScene && GetGameUIManager() ? GetGameUIManager()->GetRootWindow() : gui::system().getGUISheet();
}

void CDialog::wire(Window& window)
{
    if (HasFlag(CENTRED))
        of(window).CenterInParent();
    beginCreateEffect(window);

    if (Window* button = GetCloseBtn())
        subscribe(*button, CEGUI::PushButton::EventClicked, &CDialog::HandleCloseBtnClick);
    if (HasFlag(MOVABLE)) {
        subscribe(window, Window::EventMouseButtonDown, &CDialog::HandleRightButtonDown);
        of(window).SetHandleDragMove(true);
    }
    if (HasFlag(TIMED_CLOSE)) {
        m_openedAt = Lorivane::GetMilliSeconds();
        subscribe(window, Window::EventUpdated, &CDialog::HandleTimePast);
    }
    // These three touch only the window passed in the event, never the dialog, so they are plain
    // functions. Destruction counts as closing, which lets go of the modal state even when the
    // window was never hidden.
    window.subscribeEvent(Window::EventShown, HandleDialogOpen);
    window.subscribeEvent(Window::EventHidden, HandleDialogClose);
    window.subscribeEvent(Window::EventDestructionStarted, HandleDialogClose);
    // Ends the dialog when the window is destroyed from elsewhere, for instance along with its
    // parent.
    subscribe(window, Window::EventDestructionStarted, &CDialog::DestroyDialog);
    subscribe(window, gui::EventCloseWndEffectEnd, &CDialog::HandleCloseEffectEnd);
    // A modal window that doesn't show would block the game for good.
    setModalIfWanted(of(window), window.isVisible());
}

void CDialog::beginCreateEffect(Window& window) const
{
    if (of(window).d_createEffectType == gui::CreateEffect::None)
        return;
    if (HasFlag(CENTRED))
        of(window).CenterInParent();
    of(window).BeginCreateEffect();
}

void CDialog::beginCloseEffect(Window& window)
{
    // Keeps the first place: if an effect starts while another still runs, the window is already
    // on its way and its position is no longer the one to restore.
    if (!m_placeBeforeEffect)
        m_placeBeforeEffect = window.getPosition();
    of(window).BeginCloseEffect();
}

void CDialog::OnClose()
{
    Window* window = GetWindow();
    // Further calls while the effect plays do nothing, such as those that HandleTimePast() makes
    // at every update.
    if (!window || m_closingByEffect)
        return;
    // An effect that SetVisible(false) has started isn't played a second time; the dialog ends at
    // once.
    if (of(window).d_closeEffectType == gui::CloseEffect::None || of(window).isClosing())
        return finishClose();
    // Set before the effect begins, so that an effect which ends immediately still finds it and
    // finishes the close.
    m_closingByEffect = true;
    beginCloseEffect(*window);
}

void CDialog::HandleCloseEffectEnd()
{
    // The effect has carried the window off the screen, where it must not be when it is shown again.
    if (const auto place = std::exchange(m_placeBeforeEffect, std::nullopt))
        GetWindow()->setPosition(*place);
    // True only if OnClose() started the effect. After SetVisible(false) it is false, and the
    // dialog stays.
    if (std::exchange(m_closingByEffect, false))
        finishClose();
}

void CDialog::finishClose()
{
    // A hide-only dialog that lacks layouts is destroyed all the same, as hiding would keep the
    // incomplete one.
    if (m_hideOnly && m_isWhole)
        GetWindow()->hide();
    else
        DestroyDialog();
}

void CDialog::DestroyDialog()
{
    releaseWindow();
}

void CDialog::releaseWindow()
{
    // The reference to the window is emptied before the window is destroyed. Destruction raises an
    // event that leads back here, and that nested call must find no window.
    endLife();
    if (GetGameUIManager())
        GetGameUIManager()->forgetDialog(this);
    m_closingByEffect = false;
    m_placeBeforeEffect.reset();
    ui::destroyWindow(std::exchange(m_window, nullptr).get());
}

void CDialog::RemoveWindowEvent()
{
    if (Window* window = GetWindow())
        of(window).cleanupAllEvent();
}

void CDialog::SetVisible(bool visible)
{
    Window* window = GetWindow();
    if (!window || !m_hasLayout)
        return;
    gui::WindowExtras& extras = of(window);
    if (visible && extras.isClosing()) {
        // Cleared first, so that the end of the effect puts the window back in its place but
        // doesn't finish a close that has been called off.
        m_closingByEffect = false;
        extras.EndCloseEffect();
    }
    if (visible && !window->isVisible()) {
        beginCreateEffect(*window);
    } else if (!visible && window->isVisible() && extras.d_closeEffectType != gui::CloseEffect::None) {
        // Hiding isn't closing: the end of this effect must not end the dialog.
        m_closingByEffect = false;
        beginCloseEffect(*window);
    }

    // From here on a subscriber may have ended the dialog.
    const ui::WindowRef shown = m_window;
    window->setVisible(visible);
    if (!visible || !shown.get())
        return;
    // A window that lets the mouse through doesn't take the focus from the one below it.
    if (!window->isMousePassThroughEnabled())
        window->activate();
    // Activating runs subscribers too, so the window is checked once more before it is used.
    if (shown.get())
        setModalIfWanted(extras, true);
}

bool CDialog::IsVisible() const
{
    return m_hasLayout && GetWindow() && GetWindow()->isEffectiveVisible();
}

Window* CDialog::GetCloseBtn() const
{
    const auto* frame = dynamic_cast<const CEGUI::FrameWindow*>(GetWindow());
    // The button is sought by name first, because CEGUI throws when asked for a child that a frame
    // doesn't have.
    return frame && frame->isChild(CEGUI::FrameWindow::CloseButtonName) ? frame->getCloseButton() : nullptr;
}

bool CDialog::HandleRightButtonDown(const gui::MouseEventArgs& press)
{
    // A modal window swallows the press of any button, and so can't be closed by the right one.
    if (of(GetWindow()).isModal())
        return true;
    if (press.button != CEGUI::RightButton)
        return false;
    OnClose();
    return true;
}

void CDialog::HandleTimePast()
{
    // The time must be exceeded: with a life of 3000 ms the dialog stays at 3000 and closes at
    // 3001.
    if (Lorivane::elapsedBetween(m_openedAt, Lorivane::GetMilliSeconds()) > m_lifeTimeMs)
        OnClose();
}
