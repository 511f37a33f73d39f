/*
 * Starts, drives and ends the game for its host. `registerShell` fills the hook and message
 * tables, the first `initGl` starts the engine, and `runFrame` then steps it until the game has
 * stopped. A later `initGl` means a new GL context, so it adapts the screen and reloads the
 * textures instead. `shutDown` empties the tables as well, so `registerShell` has to come before
 * another start.
 */
#include "app/entry.h"

#include "app/bridge/host.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/log/survive.h"
#include "app/services/operate_state.h"
#include "app/session/message_tasks.h"
#include "app/settings/game_config.h"
#include "base/log.h"
#include "base/paths.h"
#include "base/utf8.h"
#include "config/framework/manager.h"
#include "engine/core/engine.h"
#include "engine/core/resolution_adapter.h"
#include "engine/render/renderer.h"
#include "engine/text/font_tex_pool.h"
#include "engine/text/ifont_manager.h"
#include "engine/world/world.h"
#include "net/protocol/handlers.h"
#include "platform/app.h"
#include "platform/hooks.h"
#include "protocol/common.h"

namespace {

// Set only by a successful start, so after a failed one the next `initGl` tries the whole start
// again.
bool hasRun = false;
bool texturesReloaded = false;

void registerEngineHooks()
{
    plat::Hooks& engine = plat::hooks();
    engine.analytics_event = [](const std::string& event) { VARQ_UTILS::flurryEvent(base::toWide(event)); };
    engine.resource_load_error = ChannelPlatformInterface_GameResLoadError;
    engine.call_script = [](const std::string& function) { CallScriptFunction(function); };
}

void registerMessages(ProtocolHandlers& handlers)
{
    using namespace kestal::gsp;
    // The handlers keep this pointer, so they serve only this game object. `shutDown` deletes the
    // object and clears them.
    CGameApplication* game = GetGameApplication();
    // The server's time was right when the message arrived, not when it is handled, so the arrival
    // goes along with it.
    handlers.on<SGameTime>(
        [game](const SGameTime& clock) { game->SetTime(clock.servertime, ZVOR::arrivalOfMessage()); });
    handlers.on<SReturnLogin>([game](const SReturnLogin&) { game->ExitGame(eExitToLoginTypeLogout); });
    // The flag is inverted: a set flag turns the shield state off, a cleared one turns it on.
    handlers.on<SNotifyShieldState>([game](const SNotifyShieldState& state) { game->SetShieldState(!state.flag); });
}

/// Scripts and layouts go by the logical size from the moment that the GUI is there.
void changeScreen(int width, int height)
{
    // Without the GUI, the world gets its view size here, in logical units rather than the
    // surface's pixels.
    CResolutionAdapter& screen = GetResolutionAdapter();
    if (app::managers()[app::Manager::gameUi].isPresent())
        return screen.resize(width, height);
    screen.fit(width, height);
    if (Lorivane::World* world = Lorivane::GetEngine()->world())
        world->SetViewSize(screen.get_logic_w(), screen.get_logic_h());
}

std::string hostFolder(const char* method)
{
    return app::callHost<std::string>(app::java::kFolders, method).value_or("");
}

} // namespace

void app::registerShell()
{
    base::setFailureLog(logFailure);
    registerEngineHooks();
    registerMessages(ProtocolHandlers::instance());
    managers().add<CGameOperateState>(Manager::operateState);
}

bool app::initGl(int width, int height)
{
    plat::app().set_surface(width, height);
    if (!hasRun) {
        // The paths must be set before the start, which already asks for the root folder.
        CFileUtil::SetHostPaths(hostFolder("getAssetsOutDir"), hostFolder("getApkDir"));
        return hasRun = RunGameApplication();
    }
    changeScreen(width, height);
    plat::hooks().notice("event_come_to_foreground");
    SetReloadAllTexturesState(true);
    ReloadAllTextures();
    return true;
}

bool app::runFrame()
{
    // The stop is read after the step, so a frame that ends the game answers false at once, even
    // if it threw.
    survive([] { plat::app().step(); });
    return !GetGameApplication()->HasStopped();
}

void app::shutDown()
{
    // The flag is cleared in either case, but `OnExit` is skipped for a game that never ran or has
    // already stopped.
    if (std::exchange(hasRun, false) && !GetGameApplication()->HasStopped())
        GetGameApplication()->OnExit();
    managers().clear();
    CGameConfigManager::RemoveInstance();
    CGameStateManager::RemoveInstance();
    DestroyGameApplication();
    Lorivane::DestroyEngine();
    XMLCONFIG::Uninitialize();

    // The hooks stay filled until the managers, the game and the engine are gone, as these may
    // still call them while they end. Host answers still waiting are dropped, or they would run in
    // the next game.
    hooks() = {};
    plat::hooks() = {};
    ProtocolHandlers::instance().clear();
    forgetPlatformCallbacks();
    dropHostAnswers();
    SetBackgroundMode(false);
}

bool RunGameApplication()
{
    VARQ_UTILS::flurryEvent(L"GameApplication_runGameApplication", false);
    base::log(base::LogPriority::Info, "main", CFileUtil::GetRootDir());

    // The engine gets the same adapter that `changeScreen` alters, so both work with one screen
    // size.
    Lorivane::Engine* engine = Lorivane::GetEngine();
    engine->SetAdapter(&GetResolutionAdapter());
    return engine->Run({.appName = L"AppTest",
                        .windowName = L"KestalEngineWindow",
                        .displayMode = {1024, 768, 32, 0},
                        .asyncRead = true,
                        .appInitSteps = CGameApplication::kStartSteps,
                        .app = GetGameApplication()});
}

void ReloadAllTextures()
{
    using app::ManagerSlot;
    base::log(base::LogPriority::Debug, "main", "OnReloadAllTexture: gl reset");
    Lorivane::Renderer* renderer = Lorivane::GetEngine()->GetRenderer();
    if (!renderer)
        return;
    renderer->OnResetDevice();
    renderer->ResetAllTextureUName();
    if (Lorivane::IFontManager* fonts = renderer->GetFontManager())
        fonts->GetFontTexturePool()->Release();

    // Everything is released before anything is reloaded, and the order is mirrored: the name
    // textures go first and come back last, after the GUI's.
    app::managers().perform(app::order::kNameTextures, &ManagerSlot::releaseTextures);
    app::managers().perform(app::order::kGui, &ManagerSlot::releaseTextures);
    app::managers().perform(app::order::kGui, &ManagerSlot::reloadTextures);
    app::managers().perform(app::order::kNameTextures, &ManagerSlot::reloadTextures);

    renderer->OnReloadAllTexture();
}

void SetReloadAllTexturesState(bool reloaded)
{
    texturesReloaded = reloaded;
}

bool GetReloadAllTexturesState()
{
    return texturesReloaded;
}
