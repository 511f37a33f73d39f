#pragma once

#include "app/bridge/channel_platform.h"
#include "app/frame/tip_echo.h"
#include "base/hook.h"
#include "engine/base/geometry.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct lua_State;
namespace kestal::gsp {
class RoleDetail;
}

namespace app {

using base::Hook;

struct PlayedRole {
    std::wstring name;
    int level = 0;
};

/// What the shell asks of the subsystems above it, besides the phases of their manager slots. `ui/ui.cpp` and
/// `game/hooks.cpp` fill it before the start; a hook checks that its managers exist. GL thread only.
struct Hooks {
    /// Opened in this order behind the shell's own, before the main script runs.
    std::vector<void (*)(lua_State*)> scriptBindings;

    // The GUI's manager.
    Hook<void()> finishGuiSetup;
    Hook<void()> stopGui;
    Hook<void(int reason)> exitGuiToLogin;
    /// The world is left for another one.
    Hook<void()> exitGuiToRoles;
    Hook<void(const std::wstring& text, TipEcho)> addMessageTip;
    /// The world is about to be left: its questions end with the answer, and those that come are the next screen's.
    Hook<std::shared_ptr<void>()> setQuestionsAside;
    /// True when a press there closed the soft keyboard.
    Hook<bool(int x, int y)> closeKeyboard;
    Hook<void(bool visible)> setGameUiVisible;
    /// Whether there is anything to see or to tap, tips aside.
    Hook<bool()> showsDialogs;
    Hook<void()> updateGuiTextureState;
    Hook<void()> updateGuiFonts;

    // The login screens.
    Hook<void(bool, bool)> showLogin;
    ChannelResultCallback onPlatformLogin = nullptr;
    Hook<void()> closePlatformLoginDialog;
    /// And the account dialog with it.
    Hook<void()> closeQuickLoginDialog;
    /// Every frame, also while the account dialog is closed.
    Hook<void(float seconds)> fadeInAccountDialog;
    /// The world is entered: the login screens' data can go.
    Hook<void()> clearLogin;
    /// Draws the loading picture and its bar at 0 to 100 into the current frame.
    Hook<void(float progress)> drawLoadingBar;
    Hook<void()> unloadLoadingPicture;

    /// The game's managers have been made, and take the role.
    Hook<void(const kestal::gsp::RoleDetail&)> enterWorld;

    // The scene.
    /// Of each message from the server, before the scripts may take it.
    Hook<void(uint32_t type)> messageArrives;
    Hook<bool()> isEnteringWorld;
    /// True when a cut-scene plays and its picture was drawn in place of the loading bar.
    Hook<bool(float progress)> drawMovieCapture;
    /// A press that nobody took.
    Hook<void(Lorivane::CPOINT)> updateObjectUnderFinger;
    Hook<void()> playMapMusic;
    Hook<bool()> isMainCharacterInSpecialMode;

    // The battle.
    /// Fought or watched; a little game is none.
    Hook<bool()> isBattleRunning;
    /// True when a battle or a little game is on, and its music was started.
    Hook<bool()> playBattleMusic;
    Hook<void()> resetBattleGround;
    Hook<void(int picture)> setWorldBackbuffer;

    // The role, its quests and its chat.
    Hook<std::optional<PlayedRole>()> playedRole;
    Hook<void()> resetChatChannel;
    /// The server time of the next local midnight, told whenever the server sets the clock.
    Hook<void(int64_t milliseconds)> offerNextMidnight;
};

inline Hooks& hooks()
{
    static Hooks instance;
    return instance;
}

} // namespace app
