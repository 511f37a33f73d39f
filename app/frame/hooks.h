#pragma once

#include "app/bridge/channel_platform.h"
#include "base/hook.h"

#include <optional>
#include <string>
#include <vector>

struct lua_State;

namespace app {

using base::Hook;

struct PlayedRole {
    std::wstring name;
    int level = 0;
};

struct WorldEntry;

/// Who takes a share of the role that enters the world, in the order in which they are called. The game's managers
/// exist by then.
struct WorldEntryReceivers {
    using Receiver = Hook<void(const WorldEntry&)>;

    /// The scene goes into its phase of entering the world.
    Hook<void()> beginScene;
    /// The role's data takes the character.
    Receiver character;
    /// The scene adds the main character, dresses it and notes it for this server.
    Receiver mainCharacter;
    Receiver formations;
    /// The bags, the money and the item flag.
    Receiver items;
    /// The pets, their column's capacity, `field61` and the titles.
    Receiver petsAndTitles;
    /// Only for a role that is past the first levels.
    Hook<void()> beginAutoOperate;
};

/// What the shell asks of the subsystems above it, besides the phases of their manager slots. Each fills in its own
/// before the start, and checks in it that its managers exist. GL thread only.
struct Hooks {
    /// Opened in this order behind the shell's own, before the main script runs.
    std::vector<void (*)(lua_State*)> scriptBindings;

    // The GUI's manager.
    Hook<void()> finishGuiSetup;
    Hook<void()> stopGui;
    Hook<void(int reason)> exitGuiToLogin;
    Hook<void(const std::wstring& text, bool, bool, bool)> addMessageTip;
    /// True when a press there closed the soft keyboard.
    Hook<bool(int x, int y)> closeKeyboard;
    Hook<void(bool visible)> setGameUiVisible;
    /// Whether the player has hidden the game's controls.
    Hook<bool()> isGameUiHidden;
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

    WorldEntryReceivers worldEntry;

    // The scene.
    Hook<bool()> isEnteringWorld;
    /// True when a cut-scene plays and its picture was drawn in place of the loading bar.
    Hook<bool(float progress)> drawMovieCapture;
    /// A press that nobody took.
    Hook<void()> updateObjectUnderFinger;
    Hook<void()> playMapMusic;
    Hook<bool()> isMainCharacterInSpecialMode;
    Hook<void()> releaseFinishedQuestEffect;

    // The battle.
    /// True when a battle or a little game is on, and its music was started.
    Hook<bool()> playBattleMusic;
    Hook<void()> resetBattleGround;
    Hook<void(int picture)> setWorldBackbuffer;

    // The role, its quests and its chat.
    Hook<std::optional<PlayedRole>()> playedRole;
    Hook<void()> purchaseStarted;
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
