/*
 * Brings the game up in numbered steps and takes it down at the exit. OnInit does one step per
 * call: the log first, then network and scripts, the tables and the login screen. Meanwhile
 * OnRenderInit draws a loading picture, and on the last step it ends the start through
 * finishStart. OnExit clears up in an order in which scripts outlast the GUI and the log outlasts
 * both.
 */
#include "app/bindings/catalogue_bindings.h"
#include "app/bridge/channel_manager.h"
#include "app/frame/application.h"
#include "app/frame/cover_screen.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/script/protocol_handlers.h"
#include "app/services/global_texts.h"
#include "app/settings/game_config.h"
#include "base/survive.h"
#include "config/framework/manager.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "protocol/catalogue.h"

#include <utility>

// Made by add_script_bindings.
void openShellBindings(lua_State* state);

namespace {

using namespace Lorivane;

// The values are the step numbers that OnInit is given, counted from 0, so moving a name moves its
// work to another moment of the start.
enum StartStep {
    logStep,
    networkAndScriptsStep,
    tablesStep,
    engineStep,
    loginScreenStep,
    firstIdleStep,
    secondIdleStep
};

constexpr wchar_t kLoadingPicture[] = L"/image/loading/waiting.jpg";
// Width over height, 1.6. The float literal matters: 1280 / 800 in integers would be 1.
constexpr float kLoadingPictureAspect = 1280.0f / 800;

/// Does `work` and logs how many milliseconds it took.
void timed(const wchar_t* format, auto work)
{
    const int start = GetMilliSeconds();
    work();
    // Looked up after the work, because in the first step the work itself creates the logger. The
    // line is Informative, so it is dropped while the level is the Warnings that openGameLog sets.
    if (ZVOR::Logger* logger = GetZVORLogger())
        logger->logEvent(ZVOR::Informative, format, elapsedBetween(start, GetMilliSeconds()));
}

} // namespace

void CGameApplication::OnInit(int step)
{
    switch (step) {
    case logStep: timed(L"初始化时间为 %d \n", InitZVORLog); break;
    case networkAndScriptsStep:
        timed(L"init net  lua use time %d \n", [this] {
            InitNetModule();
            InitLuaScriptModule();
        });
        break;
    case tablesStep: timed(L"init xmltable use time %d \n", [this] { initTables(); }); break;
    case engineStep: timed(L"init font use time %d \n", [] {}); break;
    case loginScreenStep: initLoginScreen(); break;
    case firstIdleStep:
    case secondIdleStep: break;
    default: app::managers().start(app::order::kEndOfStart);
    }
}

void CGameApplication::InitZVORLog()
{
    app::openGameLog();
}

void CGameApplication::CleanupZVORLog()
{
    ZVOR::Logger::RemoveInstance();
}

void CGameApplication::InitNetModule()
{
    ProtocolDef::RegisterProtocols();
    authc::startup();
    // Set last, so that CleanupNetModule has nothing to undo when one of the lines above throws.
    m_networkRuns = true;
}

void CGameApplication::CleanupNetModule()
{
    // Clears the flag while reading it, so a second cleanup returns here.
    if (!std::exchange(m_networkRuns, false))
        return;
    // The reverse of the order in InitNetModule.
    authc::cleanup();
    ProtocolDef::UnregisterProtocols();
}

void CGameApplication::InitLuaScriptModule()
{
    ZVOR::CProtocolLuaFunManager::NewInstance();
    // The engine has to be current before the next line dereferences it.
    SetScriptEngine(ScriptEngine::engine());
    ScriptEngine& scripts = *GetScriptEngine();
    scripts.openBindings(openShellBindings);
    scripts.openBindings(openCatalogueBindings);
    for (const auto open : app::hooks().scriptBindings)
        scripts.openBindings(open);
    // executeScriptFile looks only in the search paths, so the path is added first. The main
    // script runs last, when the bindings it may call are open.
    scripts.addSearchPath("/video/");
    scripts.executeScriptFile("dofile_main.lua");
}

void CGameApplication::CleanupLuaScriptModule()
{
    // Handler 0 replaces the ticker's, whose reference is released through the engine. Once the
    // engine is gone, that would do nothing.
    RegisterTickerHandler(0);
    ZVOR::CProtocolLuaFunManager::RemoveInstance();
    SetScriptEngine(nullptr);
}

void CGameApplication::initTables()
{
    XMLCONFIG::Initialize(L"/config/autoconfig", L"", L"/config/autobinconfig", m_bReadXmlFromBinary);
    XMLCONFIG::InitialAsync();
    m_bXmlBeanReady = true;
    // Needs the script engine of the earlier step; the answer is 0 when the function is missing or
    // fails.
    m_maxDisplayedPlayers = CallScriptFunction("AdvanSettingDlg.GetMaxDisplayPlayerNum");
    InitGlobalStringRes();
}

void CGameApplication::initLoginScreen()
{
    timed(L"init gameui use time %d \n", [] {
        CGameStateManager::NewInstance();
        app::managers().start(app::order::kGui);
        CGameConfigManager::NewInstance();
        if (ZVOR::ChannelManager::GetPlatformLoginSuffix() == L"ydjd")
            CallScriptFunction("SoundEnable.Handle");
        app::managers().create(app::order::kLoginScreen);
    });
    timed(L"init login use time %d \n", [] { app::managers().start(app::order::kLoginScreen); });
}

void CGameApplication::OnRenderInit(int /*now*/, int current, int total)
{
    // After the start the picture has been freed, and drawing on would load it again.
    if (m_started)
        return;
    Renderer& renderer = *GetEngine()->GetRenderer();
    if (!m_loadingPicture)
        m_loadingPicture = renderer.LoadPicture(kLoadingPicture);
    // Asked for in each frame, so the picture follows a change of the screen's size.
    const XDisplayMode screen = renderer.GetDisplayMode();
    renderer.DrawPicture(*m_loadingPicture, app::coverScreen(screen.width, screen.height, kLoadingPictureAspect),
                         0xFFFFFFFF);
    if (current == total)
        finishStart();
}

void CGameApplication::finishStart()
{
    // The flag is set before the work, so a call that comes back here during it does nothing.
    if (std::exchange(m_started, true))
        return;
    if (m_loadingPicture)
        GetEngine()->GetRenderer()->FreePicture(*m_loadingPicture);
    m_loadingPicture.reset();
    VARQ_UTILS::flurryEvent(L"GameApplication_show_sdk_login_incpp", true);
    app::hooks().showLogin(true, true);
    app::hooks().finishGuiSetup();
}

void CGameApplication::OnExit()
{
    // The GUI stops while the script engine still exists. The log goes last, so that the steps
    // before it can still write to it.
    base::inTurn({
        [this] { ExitGame(eExitToLoginTypeLogout); }, // from here on no script can ask for it
        [this] { m_leaving.clear(); },
        // The connections go first, while the network thread can still close them; and no login screen comes back.
        [this] { leaveWorld([this] { DestroyNetConnection(); }); },
        [] { GetEngine()->ClearUserTask(); },
        [this] { CleanupNetModule(); },
        [] { app::hooks().stopGui(); },
        [this] { CleanupLuaScriptModule(); },
        [] { CleanupZVORLog(); },
    });
    m_stopped = true;
}
