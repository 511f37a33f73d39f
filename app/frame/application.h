#pragma once

#include "app/frame/managers.h"
#include "app/frame/tip_echo.h"
#include "app/script/lua_ticker.h"
#include "app/services/screen_roles.h"
#include "app/services/special_effects.h"
#include "base/life.h"
#include "engine/base/executor.h"
#include "engine/base/geometry.h"
#include "engine/core/iapp.h"
#include "net/login/login.h"

#include <atomic>
#include <optional>

class CResolutionAdapter;

namespace ZVOR {
class CNetConnection;
}

/// Only `eExitToLoginTypeLogout` closes the connection and brings the login screen back.
enum enumExitType {
    eExitToLoginTypeLogout,
    eExitToLoginTypeLogoutIn,
    eExitToLoginTypeChangeLogin,
    eExitToLoginTypeSpecial,
    eExitToLoginMax
};

// Why the game is left, as the GUI is told.
inline constexpr int kExitReasonDisconnected = 1;
inline constexpr int kExitReasonOther = 2;

/// The game as the engine drives it: the start, the frame, entering and leaving the world. It reaches the other
/// subsystems only through `app::managers()` and `app::hooks()`. GL thread only, except where noted.
class CGameApplication : public CLuaTickerRegister, public Lorivane::IApp, public app::ScreenRoleAdjustment {
public:
    using stSpecialEffect = app::SpecialEffect;

    static constexpr int kStartSteps = 8;

    /// Which form of the tables is read; the main script may change it.
    static inline bool m_bReadXmlFromBinary = true;
    static inline bool m_bXmlBeanReady = false;

    CGameApplication();
    ~CGameApplication() override;

    // The start and the end: start.cpp.
    void OnInit(int step) override;
    void OnRenderInit(int now, int current, int total) override;
    void OnExit() override;
    /// From the frame in which the loading screen gives way to the login.
    bool HasStarted() const { return m_started; }
    bool HasStopped() const { return m_stopped; }
    int GetMaxDisplayPlayerNum() const { return m_maxDisplayedPlayers; }

    // The frame: frame.cpp.
    void OnFrameStart() override { leaveNow(); }
    void OnTick(int now, int delta) override;
    void OnBeforeRender(int now) override;
    void OnRenderUI(int now) override;
    /// 0: nobody took it, 1: the game did, 2: the GUI did.
    int OnWindowsMessage(unsigned param, unsigned code, int x, int y) override;
    void OnUpdateSpriteAction(Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE type) override;
    void applicationEnterForeground() override;
    void applicationDidEnterBackground() override;
    void OnReloadAllTexture() override {}
    void On3DAssertErr() override {}
    void SetSceneDrawing(bool on) { m_drawScene = on; }
    void SetUIDrawing(bool on) { m_drawUi = on; }
    /// While the black screen of the first entry shows, every touch is swallowed.
    void SetFirstEntryBlackout(bool on) { m_firstEntryBlackout = on; }
    bool IsFirstEntryBlackout() const { return m_firstEntryBlackout; }
    /// As a tip, once he looks: one that rises in his pocket is gone before he can read it. For what stands nowhere
    /// else.
    void TellPlayer(const std::wstring& text, app::TipEcho echo = app::TipEcho::none);

    // The loading bar: loading.cpp.
    bool LoadingMapNotify(int percent) override;
    /// Draws and shows one frame at once, in the middle of long work.
    void DrawLoginBar(float progress);
    /// Between these two, touches do not reach the scene.
    void BeginDrawServantIntro() { m_loading = true; }
    void EndDrawServantIntro();
    bool IsDrawingServantIntro() const { return m_loading; }
    /// Whether every frame draws the bar, as it does while the server's answer to entering the world is awaited.
    void SetShowLoginBar(bool shown) { m_showLoadingBar = shown; }
    bool IsShowLoginBar() const { return m_showLoadingBar; }

    // The connection: connection.cpp. A new one takes the place of the old and starts its login at once.
    virtual void CreateConnection(const std::string& account, const std::string& password, const std::string& host,
                                  const std::string& port, bool exchangeFlag, const std::wstring& serverName,
                                  const std::wstring& areaName,
                                  authc::Login::AUTH_TYPE authType = authc::Login::AT_NORMAL,
                                  const std::string& accountSuffix = {},
                                  authc::Login::CONNECT_TYPE connectType = authc::Login::CT_NORMAL,
                                  const std::string& gatewayHost = {}, const std::string& gatewayPort = {});
    virtual void CreateCrossConnection(const std::string& account, const std::string& password, const std::string& host,
                                       const std::string& port,
                                       authc::Login::AUTH_TYPE authType = authc::Login::AT_NORMAL,
                                       authc::Login::CONNECT_TYPE connectType = authc::Login::CT_NORMAL,
                                       const std::string& gatewayHost = {}, const std::string& gatewayPort = {});
    ZVOR::CNetConnection* GetNetConnection() const { return m_connection.get(); }
    void DestroyNetConnection();
    void DestroyGameNetConnection() { DestroyNetConnection(); }
    /// How many keep-alives may stay unanswered; 0 or less for any number. Any thread.
    int getTimeoutCount() const { return m_keepAliveLimit; }
    void setTimeoutCount(int count) { m_keepAliveLimit = count; }
    /// The next frame that is drawn returns to the login screen and says why, unless the server is heard again before
    /// it. Any thread.
    void SetConnectionLost(bool lost = true) { m_connectionLost = lost; }
    /// Remembers the names, and adds the server to the visited ones in the account file.
    void SetAreaServerInfo(const std::wstring& area, const std::wstring& server);
    std::wstring GetSeverNameInfo() const { return m_areaName + L"--" + m_serverName; }

    // Entering the world: world.cpp.
    virtual void StartLogin();
    virtual void FinishLogin();
    virtual void StartGame();
    void EnterBattleDemo();
    void ExitBattleDemo();
    void EnterBattleAnimEdit();
    void ExitBattleAnimEdit();
    /// A little game counts as a battle.
    void EnterLittleGameState() { m_littleGame = true; }
    void ExitLittleGameState() { m_littleGame = false; }
    bool IsLittleGameState() const { return m_littleGame; }
    /// Also on the way to another server, until its own world takes this one's place.
    bool IsWorldOpen() const;
    void SetShieldState(bool on) { m_shieldState = on; }
    bool GetShieldState() const { return m_shieldState; }
    const std::vector<stSpecialEffect>& GetSpecialEffects() const { return m_specialEffects; }

    // Leaving it: leaving.cpp. The managers that end may be what is calling, so they end before the next frame does any
    // work, and the caller still finds its world.
    virtual void ExitGame(enumExitType type, int reason = kExitReasonOther);
    /// The same for whatever else ends a part of the world.
    void leaveLater(std::function<void()> leave);
    bool isLeaving() const { return !m_leaving.empty(); }
    /// For what is to be seen on the screen that comes: runs `work` behind the leaving that was asked for, or now.
    void onceLeft(std::function<void()> work);

    // A request to enter the world that waits for the tables: session/world_entry.cpp.
    void SetWaitToEnterWorld(bool waiting) { m_waitingToEnterWorld = waiting; }
    bool IsWaitToEnterWorld() const { return m_waitingToEnterWorld; }
    void SetEnterWorldRoleID(int64_t roleId) { m_roleIdToEnter = roleId; }
    int64_t GetEnterWorldRoleID() const { return m_roleIdToEnter; }
    void OnXmlBeanReady();
    void AddAsyncLoadBeanTask();

    // The server's clock, in milliseconds since 1970: server_clock.cpp.
    /// `asOf`: when it was that late, by GetMilliSeconds.
    void SetTime(int64_t serverTime, std::optional<int> asOf = {});
    /// Any thread.
    int64_t GetServerTime() const { return m_serverTime; }
    /// In seconds.
    int GetServerTimeSafe() const { return static_cast<int>(m_serverTime / 1000); }
    /// True in the last five seconds of the local day.
    bool IsZerosHours() const;

    // Small services: services.cpp.
    /// `name` lies below the game's resources, in the storage folder or the installed package; a missing one is silent.
    static void PlayEffectSoundUtil(const std::string& name);
    static void PlayBackGroundMusicUtil(const std::string& name, bool loop = true);
    /// Runs the task on the worker thread; it stays the caller's.
    static bool AddTask(Lorivane::Executor::CallbackTask* task);
    static void OnWorldBackbuffer(int picture);
    static Lorivane::CPOINT GetCursorPosition();
    static void InitFont();
    static void GCFontTexture();
    static void GCNow(int);
    static void setGCCooldown(int milliseconds);
    static void SetFps(double fps);
    /// There is no window whose title could say it.
    static void SetGameMainWindowTitle() {}

private:
    static void InitZVORLog();
    static void CleanupZVORLog();
    void InitNetModule();
    void CleanupNetModule();
    void InitLuaScriptModule();
    void CleanupLuaScriptModule();
    void initTables();
    void initLoginScreen();
    void finishStart();
    void advanceClock(int now, int delta);
    bool seesNothing() const;
    void tickWorld(int now, int delta);
    bool touchWorld(const app::Touch& touch);
    void beginLeaving();
    void reportLogout() const;
    void leaveNow();
    void carryOutExit();
    void leaveWorld(const std::function<void()>& between);

    bool m_networkRuns = false;
    bool m_started = false;
    bool m_stopped = false;
    std::optional<int> m_loadingPicture;
    int m_maxDisplayedPlayers = 0;

    bool m_drawScene = true;
    bool m_drawUi = true;
    bool m_firstEntryBlackout = false;
    std::vector<std::pair<std::wstring, app::TipEcho>> m_toTell;

    bool m_loading = false;
    bool m_showLoadingBar = false;
    std::optional<int> m_barDrawnAt;
    int m_barDrawnValue = 0;

    std::unique_ptr<ZVOR::CNetConnection> m_connection;
    std::atomic<int> m_keepAliveLimit = 30;
    std::atomic<bool> m_connectionLost = false;
    std::wstring m_areaName;
    std::wstring m_serverName;
    std::atomic<int64_t> m_serverTime = 0;
    std::optional<int> m_timeSetAsOf; ///< Since the last frame.

    struct Exit {
        enumExitType type;
        int reason;
    };
    std::optional<Exit> m_exit; ///< From being asked for until it is over.
    std::vector<std::function<void()>> m_leaving;
    std::shared_ptr<void> m_questions; ///< The world's, once it is being left.
    base::Life m_connectingLater;

    bool m_waitingToEnterWorld = false;
    int64_t m_roleIdToEnter = 0;
    int m_gameStartedAt = 0;
    bool m_littleGame = false;
    bool m_shieldState = true;
    std::vector<stSpecialEffect> m_specialEffects;
};

/// Made on first use. It is not destroyed with the process, which a host may end while the network thread runs.
CGameApplication* GetGameApplication();
/// After `OnExit`; the next `GetGameApplication` makes a new one.
void DestroyGameApplication();

/// The one screen adapter, of the engine and of the GUI.
CResolutionAdapter& GetResolutionAdapter();

/// Null while the player is not logging in or playing.
inline ZVOR::CNetConnection* GetNetConnection()
{
    return GetGameApplication()->GetNetConnection();
}

inline int64_t GetServerTime()
{
    return GetGameApplication()->GetServerTime();
}

/// In the background the frames go on, but draw nothing.
void SetBackgroundMode(bool background);
bool IsInBackground();

/// 1 for a viewport 1024 pixels wide, 2 for 1136, else 0.
int GetDisPlayMode();
