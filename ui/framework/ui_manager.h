#pragma once

#include "base/singleton.h"
#include "ui/effects/new_item_queue.h"
#include "ui/effects/ui_effects.h"
#include "ui/effects/window_picture.h"
#include "ui/framework/dialog_registry.h"
#include "ui/framework/text_entry.h"
#include "ui/framework/touch_router.h"
#include "ui/tips/message_tips.h"

namespace gui {
class System;
}

/// The one object through which the application drives the GUI: it starts and ends it, gives it time, touches and
/// text, draws it, and clears it when the player leaves the world. GL thread only.
class CGameUImanager : public CSingleton<CGameUImanager>,
                       public ui::DialogRegistry,
                       public ui::TouchRouter,
                       public ui::TextEntry,
                       public ui::MessageTips,
                       public ui::UIEffects,
                       public ui::WindowPictures,
                       public ui::NewItemQueue {
public:
    // Validation patterns for edit boxes.
    static constexpr char UnsignedIntegerValidator[] = "[1-9]?\\d*";
    static constexpr wchar_t Chinese_Charset[] = L"[一-龥]*";

    CGameUImanager();
    ~CGameUImanager() override;

    /// False when the engine doesn't run yet. What the skin lacks is logged and left out.
    bool InitGameUI();
    /// Loads the part of the skin that the first screen can do without.
    bool InitGameUIPostInit();
    void UnInitGameUI();
    bool IsInitialised() const { return m_gui != nullptr; }

    void Run(int now, int delta);
    void Draw();
    void SetDrawGUI(bool on) { m_drawsGui = on; }
    /// True when the press at that point has closed the soft keyboard; its touch then goes nowhere else.
    bool DetachIME(int x, int y);

    /// Null before the start.
    gui::Window* GetRootWindow() const { return m_root.get(); }
    void AddWndToRootWindow(gui::Window* window);
    void SetGameUIVisible(bool visible);
    /// Whether any window but tips can be seen.
    bool ShowsDialogs() const;
    /// Silent outside the world.
    void PlayUISound(const gui::String& name) const;

    void OnStartGameApp();
    /// Opens the main screen, with the loading bar advancing meanwhile.
    void OnGameStart();
    bool IsGameStarted() const { return m_gameStarted; }

    // The resets. Each ends all top-level dialogs and destroys every window on the sheet.
    void OnExitGameToLogin(int reason);
    void OnExitGameToSelectRole();
    void OnExitGameApp();

    // Scripts may call these; a touch screen has no use for them.
    void postD3DReset() {}
    void AddTestWindow() {}
    void HandleEsc() {}
    void SetPointMode() {}
    void CloseDialogWhenOpenMutexDialog() {}
    void UISpriteRun() {}
    void AddUIExistEffect() {}
    void AddUIEffectWithoutChangingExistQZEffect() {}
    void RemoveUIEffectWithoutChangingExistQZEffect() {}
    void AddUIEffectBY() {}
    void RemoveUIEffectNew() {}
    void RemoveUIExistEffect() {}
    bool IsBagMirrorDlgOpen() const { return false; }

private:
    void installCallbacks();
    void createRootWindow();
    void restoreSheet();
    void createFpsWindow();
    void updateFpsWindow();
    /// False when memory doesn't suffice for all layouts of a part of the main screen.
    bool opensWhole(const std::function<void()>& open);
    /// Again later, if memory doesn't suffice for it.
    void openPart(std::function<void()> open);
    /// The last part.
    void startScripts();
    void openPartsLeftOut();
    /// When memory may suffice again.
    void bringBackWhatWasLeftOut();
    void closeDialogs();
    void clearSheet();

    std::unique_ptr<gui::System> m_gui;
    ui::WindowRef m_root;
    ui::WindowRef m_fpsWindow;
    bool m_drawsGui = true;
    bool m_gameStarted = false;
    std::vector<std::function<void()>> m_partsLeftOut; ///< of the main screen, but for the scripts'
    bool m_hasAllParts = true;
};

/// Null before the start has reached the GUI.
inline CGameUImanager* GetGameUIManager()
{
    return CGameUImanager::m_pInstance;
}
