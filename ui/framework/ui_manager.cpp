/*
 * Starts the GUI system, gives it time and draws it each frame, and takes it down again.
 * InitGameUI creates the system, hooks its callbacks and hangs a root window as the sheet; Run and
 * Draw use the system unchecked, so they may only be called between a successful start and
 * UnInitGameUI. Windows are held as WindowRef, because scripts can destroy them between two
 * frames. Each use therefore asks the reference again, and Run replaces a lost sheet or FPS window
 * before time moves on.
 */
#include "ui/framework/ui_manager.h"

#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "base/memory.h"
#include "base/paths.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/tips/message_tip.h"
#include "gui/window/nesting.h"
#include "gui/window/window_extras.h"
#include "platform/app.h"
#include "ui/boxes/confirm_message.h"
#include "ui/boxes/message_manager.h"
#include "ui/framework/hooks.h"
#include "ui/framework/skin.h"

using app::Manager;
using app::managers;
using app::ManagerSlot;
using gui::Window;

namespace {

constexpr int kEmotionCount = 49;

void HandleUIPlaySound(const gui::String& name)
{
    // An empty name is dropped first, or the path would be that of the bare directory.
    if (!name.empty() && GetGameConfigManager() && GetGameConfigManager()->isPlayEffect())
        CGameApplication::PlayEffectSoundUtil("/sound/ui/" + gui::toUtf8(name));
}

} // namespace

CGameUImanager::CGameUImanager() = default;

CGameUImanager::~CGameUImanager()
{
    // After an earlier explicit call this finds no system and does nothing.
    UnInitGameUI();
}

bool CGameUImanager::InitGameUI()
{
    if (IsInitialised())
        return true;
    // Tested before m_gui is set, so a failed start leaves IsInitialised false and can be
    // repeated.
    if (!Lorivane::GetEngine()->GetRenderer())
        return false;

    m_gui = std::make_unique<gui::System>(
        gui::System::Options{.adapter = GetResolutionAdapter(),
                             .lua = GetScriptEngine() ? GetScriptEngine()->getLuaState() : nullptr,
                             .logFile = CFileUtil::MakePath(CFileUtil::GetCacheDir(), "CEGUI_ct.log")});
    ui::loadSkin();
    installCallbacks();
    createRootWindow();
    // The listeners run after the root window hangs, so they can already add windows to the sheet.
    for (const auto& started : ui::hooks().guiStarted)
        started();
    OnStartGameApp();
    return true;
}

void CGameUImanager::installCallbacks()
{
    m_gui->hooks.playUISound = HandleUIPlaySound;
    // The lambdas keep a bare this, which holds because the manager owns the system that stores
    // them.
    m_gui->hooks.clickEditArea = [this](const gui::String& text) { OnClickEditArea(text); };
    m_gui->hooks.windowLeaves = [this](const Window& window) { closeKeyboardWith(window); };
    m_gui->hooks.scriptError = [](const gui::String& message) { ShowScriptError(gui::toUtf8(message)); };
    m_gui->emotionCount = kEmotionCount;
}

void CGameUImanager::createRootWindow()
{
    Window* root = CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow", "root_wnd");
    root->setMousePassThroughEnabled(true); // a touch on the empty screen is the world's
    root->setDistributesCapturedInputs(true);
    m_gui->setGUISheet(root);
    m_root = root;
}

/// A script has destroyed the one that showed, which may have been its own.
void CGameUImanager::restoreSheet()
{
    // If a script's own sheet has gone, the root still lives and is hung again; only if the root
    // itself has gone is a new one made.
    if (Window* root = GetRootWindow())
        m_gui->setGUISheet(root);
    else
        createRootWindow();
}

bool CGameUImanager::InitGameUIPostInit()
{
    if (IsInitialised())
        ui::loadRestOfSkin();
    // True even before the start, when nothing was loaded.
    return true;
}

void CGameUImanager::UnInitGameUI()
{
    if (!IsInitialised())
        return;
    // The dialogs and the sheet need the living system, so m_gui is reset only after all of these
    // steps.
    base::inTurn({
        [this] { OnExitGameApp(); },
        [] { CConfirmMessage::RemoveInstance(); },
        [] { CMessageManager::RemoveInstance(); },
        [] {
            for (const auto& stopping : ui::hooks().guiStopping)
                stopping();
        },
    });
    m_gui.reset();
}

void CGameUImanager::OnStartGameApp()
{
    CGameStateManager::NewInstance();
}

void CGameUImanager::Run(int now, int delta)
{
    if (base::isMemoryBack())
        bringBackWhatWasLeftOut();
    // The sheet must be back before createFpsWindow, which hangs its window there. A cleared sheet
    // takes the FPS window with it, and the next Run makes another.
    if (m_gui->hasLostGUISheet())
        restoreSheet();
    if (!m_fpsWindow.get())
        createFpsWindow();
    // The GUI counts in seconds, the game in milliseconds: a delta of 16 becomes 0.016.
    m_gui->injectTimePulse(static_cast<float>(delta) / 1000);
    if (app::isInGame())
        managers().perform(app::order::kGuiTick, &ManagerSlot::guiTick, now, delta);
}

void CGameUImanager::Draw()
{
    if (!m_drawsGui || ui::hooks().isLoadingMap())
        return;
    const int now = Lorivane::GetMilliSeconds();
    if (!ui::hooks().isDreaming())
        DrawSysMsgEffect();
    // The order sets the layers: what was drawn so far lies under the windows, and what the
    // managers draw in drawOverGui lies above them.
    Lorivane::GetEngine()->GetRenderer()->FlushDrawPicture();
    m_gui->renderGUI();
    managers().perform(app::order::kDrawOverGui, &ManagerSlot::drawOverGui, now);
    // Comes after renderGUI, so a new figure is seen one frame later.
    updateFpsWindow();
}

void CGameUImanager::createFpsWindow()
{
    Window* sheet = m_gui->getGUISheet();
    if (!sheet)
        return;
    Window* window = &ui::createWindow({"TaharezLook/StaticText"});
    sheet->addChild(window);
    // Half the sheet's width less 50 pixels centres a window 100 wide: on a sheet of 960 it runs
    // from 430 to 530.
    window->setArea({0.5f, -50}, {0, 10}, {0, 100}, {0, 30});
    window->hide();
    window->setMousePassThroughEnabled(true);
    gui::of(window).setAllowModalState(true);
    m_fpsWindow = window;
}

void CGameUImanager::updateFpsWindow()
{
    Window* window = m_fpsWindow.get();
    if (!window)
        return;
    window->setVisible(plat::app().stats_shown());
    // The text is only formatted while the figure shows; snprintf cuts off whatever exceeds the
    // buffer.
    if (window->isVisible()) {
        char text[32];
        std::snprintf(text, sizeof text, "FPS:%.3f", plat::app().frame_rate());
        ui::setText(*window, text);
    }
}

bool CGameUImanager::DetachIME(int x, int y)
{
    if (!closeKeyboardUnlessEditing(x, y))
        return false;
    swallowTouch();
    return true;
}

void CGameUImanager::AddWndToRootWindow(Window* window)
{
    // The adding is left to the callback, so it holds the window by reference and looks up both
    // root and window when it runs. If either has gone by then, nothing is added.
    GetGameApplication()->onceLeft([this, added = ui::WindowRef(window)] {
        if (!GetRootWindow() || !added.get())
            return;
        // The exception goes to whoever runs the callback.
        if (const char* reason = gui::reasonAgainst(*GetRootWindow(), *added.get()))
            throw std::invalid_argument(reason);
        GetRootWindow()->addChild(added.get());
    });
}

void CGameUImanager::SetGameUIVisible(bool visible)
{
    // Acts on the root alone; a sheet that a script has set in its place is not touched.
    if (GetRootWindow())
        GetRootWindow()->setVisible(visible);
}

bool CGameUImanager::ShowsDialogs() const
{
    const Window* sheet = m_gui->getGUISheet();
    // Only direct children of the current sheet are looked at. One that has faded to alpha 0
    // counts as unseen, and without a sheet the answer is false.
    for (size_t index = 0; sheet && index < sheet->getChildCount(); ++index) {
        const Window& window = *sheet->getChildAtIdx(index);
        if (window.isEffectiveVisible() && window.getEffectiveAlpha() > 0 &&
            !dynamic_cast<const gui::MessageTip*>(&window))
            return true;
    }
    return false;
}

void CGameUImanager::PlayUISound(const gui::String& name) const
{
    // The GUI's own hook calls HandleUIPlaySound directly, so this test silences only sounds asked
    // for through the manager.
    if (m_gameStarted)
        HandleUIPlaySound(name);
}
