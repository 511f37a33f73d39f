// The engine's life: start, frame and exit. What it offers in between is in engine_services.cpp.

#include "engine/core/engine.h"

#include "base/log.h"
#include "base/survive.h"
#include "engine/anim/ani_manager.h"
#include "engine/base/milliseconds.h"
#include "engine/core/adapter.h"
#include "engine/core/engine_layer.h"
#include "engine/core/env.h"
#include "engine/core/iapp.h"
#include "engine/core/screen_effects.h"
#include "engine/effect/effect_manager.h"
#include "engine/io/file_io_manager.h"
#include "engine/particle/iparticle_manager.h"
#include "engine/render/renderer.h"
#include "engine/world/path/path_finder.h"
#include "engine/world/sprite/sprite_manager.h"
#include "engine/world/world.h"
#include "platform/hooks.h"

#include <atomic>
#include <cstdlib>
#include <new>
#include <system_error>
#include <utility>

namespace Lorivane {
namespace {

// Values of m_step during State::EngineSteps. With 130 models there are 3 batches: steps 0 to 2
// are the named ones, 3 to 5 the batches, and 6 to 8 the late steps.
enum EngineStep { SettingsStep, AnimationsStep, ModelListStep, FirstModelBatchStep };
/// Those that follow the batches of models.
enum LateEngineStep { ModelsDoneStep, EffectsStep, WorldStep, LateStepCount };

constexpr int kModelsPerBatch = 64;
constexpr unsigned kFramesPerCollection = 64;

constexpr int engineStepCount(int modelBatches)
{
    // FirstModelBatchStep equals the number of steps before the batches, so 3 batches make 3 + 3 +
    // 3 = 9.
    return FirstModelBatchStep + modelBatches + LateStepCount;
}

constinit std::atomic<Engine*> s_instance = nullptr;

/// The worker must not be inside the file system while the process takes that apart.
void stopWorkerAtProcessEnd()
{
    // The static registers the handler once per process, however many engines are made. The
    // handler looks up s_instance when it runs, so it finds the present engine or none.
    [[maybe_unused]] static const int registered = std::atexit([] {
        if (Engine* engine = s_instance; engine && engine->GetFileIOManager())
            engine->GetFileIOManager()->Destroy();
    });
}

} // namespace

Engine* GetEngine()
{
    // Keeps two threads from each making an engine; the second check catches one made while
    // waiting for the lock. The constructor must not call GetEngine: s_instance is still null
    // then, and the mutex isn't recursive.
    static constinit std::mutex making;
    if (!s_instance) {
        std::lock_guard lock(making);
        if (!s_instance)
            s_instance = new Engine;
    }
    return s_instance;
}

// Unlike GetEngine, this makes nothing: the answer is null until an engine exists and has been
// given a layer.
IEngine* GetEnginePtr()
{
    Engine* engine = s_instance;
    return engine && engine->GetEngineLayer() ? engine : nullptr;
}

void DestroyEngine()
{
    // It stays reachable while it goes: listeners of its effects call it.
    delete s_instance.load();
    s_instance = nullptr;
}

Engine::Engine() : m_tick(GetMilliSeconds()) {}

Engine::~Engine()
{
    // Comes before the managers are freed, and is skipped if no file manager was kept. Renderer,
    // platform app and file manager themselves go afterwards, as members, in reverse order of
    // declaration.
    if (m_fileIO)
        m_fileIO->Destroy();
    freeManagers();
}

void Engine::RendererDeleter::operator()(Renderer* renderer) const
{
    DestroyRenderer(renderer);
}

void Engine::RestoreTask::Run()
{
    // The renderer may be restored while the start is still under way, so either manager can be
    // missing.
    if (engine.m_animations)
        engine.m_animations->tryAgain();
    if (engine.m_world)
        engine.m_world->OnRendererRestore();
}

template <class Step>
auto Engine::startOrExit(Step step)
{
    // Success returns from inside the try, so the code below it runs only after a shortage of
    // memory or threads. Other exceptions pass through unchanged.
    try {
        return step();
    } catch (const std::bad_alloc&) {
    } catch (const std::system_error& error) {
        if (error.code() != std::errc::resource_unavailable_try_again) // there is no memory for a thread
            throw;
    }
    Exit();
    if (m_state == State::Off)
        carryOutExit(); // no frame will do it
    throw std::runtime_error("The game can't start: there is too little memory.");
}

bool Engine::Run(const EngineParameter& parameter)
{
    plat::hooks().analytics_event("Engine_run");
    // m_fileIO also marks that an earlier call got past mounting, so a second Run is refused. A
    // failed mount resets it.
    if (!parameter.app || !m_adapter || m_fileIO)
        return false;
    m_parameter = parameter;
    return startOrExit([this] { return start(); });
}

bool Engine::start()
{
    m_pathFinder = std::make_unique<astar::PathFinder>();

    m_fileIO = std::make_unique<FileIOManager>();
    if (!m_fileIO->Init()) {
        m_fileIO.reset(); // so that the host may try again
        base::log(base::LogPriority::Error, "main", "The game's resources cannot be mounted.");
        plat::hooks().resource_load_error();
        return false;
    }
    stopWorkerAtProcessEnd();
    base::log(base::LogPriority::Debug, "main", "fileio init pass .\n");

    m_platformApp = std::make_unique<EngineApp>(*this);
    plat::app().start(*m_platformApp);
    m_adapter->init();
    if (!startRenderer()) {
        base::log(base::LogPriority::Error, "main", "The renderer cannot be started.");
        return false;
    }
    // Set last: until then OnIdle runs no step and Render draws nothing.
    m_state = State::EngineSteps;
    return true;
}

bool Engine::startRenderer()
{
    Renderer* renderer = nullptr;
    if (CreateRenderer(&renderer, m_parameter.displayMode, m_fileIO.get(), m_parameter.rendererFlags, QZRV_QERRO2D,
                       m_parameter.multiSampleType) != 0)
        return false;
    m_renderer.reset(renderer);
    m_renderer->SetAutoTestDevice(false);
    m_renderer->SetRestoreTask(&m_restoreTask);
    return true;
}

void Engine::beginFrame()
{
    // Asked for between frames, or in one that wasn't drawn.
    carryOutExit();
    // The exit may have been carried out just above, and the app must hear of no new frame after
    // OnExit.
    if (GetApp() && !hasExited())
        GetApp()->OnFrameStart();
}

void Engine::OnIdle()
{
    beginFrame();
    switch (m_state) {
    // One step a call. m_step is raised before the step's body runs, so the 0 that createWorld
    // sets for the app's steps stays.
    case State::EngineSteps: return startOrExit([this] { runEngineStep(m_step++); });
    case State::AppSteps: return runAppStep();
    case State::Running: return MainLoop();
    case State::Off:
    case State::Exited: return;
    }
}

void Engine::runEngineStep(int step)
{
    switch (step) {
    case SettingsStep: plat::hooks().analytics_event("Engine_OnIdle_init_start"); return createSettings();
    case AnimationsStep: m_animations = std::make_unique<AniManager>(this); return;
    case ModelListStep: return listSpriteModels();
    }

    // With 3 batches, step 5 is batch 2 and starts at model 128, while step 6 gives 3 - 3 = 0,
    // ModelsDoneStep. Without models, step 3 is already ModelsDoneStep. m_spriteBatches is known
    // here, because ModelListStep has set it.
    const int batch = step - FirstModelBatchStep;
    if (batch < *m_spriteBatches) {
        m_spriteManager->Init(batch * kModelsPerBatch, kModelsPerBatch);
        return;
    }

    switch (batch - *m_spriteBatches) {
    case ModelsDoneStep: m_spriteManager->PostInit(); return;
    case EffectsStep: return createEffects();
    case WorldStep: return createWorld();
    }
}

void Engine::createSettings()
{
    constexpr QZCOLOR kStatisticColors[] = {0xFFFFFF00, 0xFFFF0000, 0xFF00FF00, 0xFFFF00FF, 0xFFFFFFFF};
    constexpr QZFRAMESTAT_TYPE kShownStatistics = 3;

    m_env = std::make_unique<Env>(*this);
    m_env->Init();
    m_env->SetConsoleInfo(~QZCONSOLE_INFO{0}, true);
    for (QZFRAMESTAT_TYPE type = 0; type < ConfigManager::kFrameStatisticCount; ++type) {
        m_env->SetFrameStateInfo(type, type < kShownStatistics);
        m_env->SetFrameStateColor(type, kStatisticColors[type]);
    }
}

void Engine::listSpriteModels()
{
    m_spriteManager = std::make_unique<SpriteManager>(this);
    // A list that is missing or partly damaged must not keep the player from the login screen.
    m_spriteManager->PreInit();
    // Rounds up, so that a partial batch gets its own step: 0 models give 0, 64 give 1 and 65 give
    // 2.
    m_spriteBatches = static_cast<int>((m_spriteManager->pendingModelCount() + kModelsPerBatch - 1) / kModelsPerBatch);
}

void Engine::createEffects()
{
    m_effects = std::make_unique<EffectManager>(this);
    m_screenEffects = std::make_unique<ScreenEffects>(*m_effects);
}

void Engine::createWorld()
{
    m_world = std::make_unique<World>(*this, m_adapter->get_logic_w(), m_adapter->get_logic_h());
    m_world->Init();
    m_step = 0;
    m_state = State::AppSteps;
}

void Engine::runAppStep()
{
    // OnInit gets the numbers from 0 to appInitSteps - 1, one a frame. The call after the last one
    // switches to Running and goes straight into the main loop.
    if (m_step < m_parameter.appInitSteps) {
        base::log(base::LogPriority::Debug, "main", "enter engine app init \n");
        return startOrExit([this] { GetApp()->OnInit(m_step++); });
    }
    plat::hooks().analytics_event("Engine_OnIdle_init_end");
    m_state = State::Running;
    MainLoop();
}

void Engine::InitNotify()
{
    // Moves the clock along while loading, so that the first running frame isn't charged for the
    // whole start.
    m_tick = GetMilliSeconds();
    const int engineSteps = engineStepCount(m_spriteBatches.value_or(0));
    const int progress = m_state == State::AppSteps ? engineSteps + m_step : m_step;
    // The total is -1 until the models are counted. With 130 models and 5 app steps it is 9 + 5 =
    // 14, and an m_step of 2 among the app's steps reports 11.
    GetApp()->OnRenderInit(m_tick, progress, m_spriteBatches ? engineSteps + m_parameter.appInitSteps : -1);
}

void Engine::MainLoop()
{
    m_timers->Tick();
    // Messages that came during a pause are handled in their own time: none is charged what passed before it.
    const int now = GetMilliSeconds();
    // Each stop is a small update of its own, with beginFrame after it. If that carries out an
    // exit, the managers are gone and the loop must not go on.
    while (const std::optional<int> stop = nextStop(now)) {
        advanceTo(*stop, *stop);
        beginFrame();
        if (hasExited())
            return;
    }
    advanceTo(now);
}

std::optional<int> Engine::nextStop(int now)
{
    // After hours there would be too many stops. The longer ago, the less a message's exact time matters.
    constexpr int kUsualStep = 200, kPartOfPause = 64;

    // With 64000 ms to catch up the step is 1000; with 5000 it is 200, since 5000 / 64 is only 78.
    // It is worked out anew at each stop.
    const int step = std::max(kUsualStep, elapsedBetween(m_tick, now) / kPartOfPause);
    const std::optional<int> stop = m_tasks.nextPostedAfter(m_tick + step);
    // A stop at or after now is dropped; MainLoop's last advanceTo covers that stretch.
    return stop && elapsedBetween(*stop, now) > 0 ? stop : std::nullopt;
}

void Engine::advanceTo(int now, std::optional<int> tasksBefore)
{
    // Without a delta nothing below runs, and posted tasks stay queued. m_tick has moved on all
    // the same.
    const std::optional<int> delta = advanceTick(now);
    if (!delta)
        return;

    m_tasks.run(tasksBefore);
    m_fileIO->OnUpdate();
    m_effects->OnTick();
    base::inTurn({
        [&] { GetApp()->OnTick(m_tick, *delta); },
        [&] { m_world->OnTick(m_tick, *delta); },
        [&] { showViewToParticles(); },
        [&] { UpdateSpriteAction(*delta); },
        [&] { m_screenEffects->update(*delta); },
        [&] { m_world->UpdateBeforeRender(*delta); },
        [&] { m_world->SortMid(); },
    });
    m_animations->Run(*delta);
    // Collects at counts 0, 64, 128 and so on. Catch-up stops count as well, while calls without a
    // delta don't.
    if (m_frames++ % kFramesPerCollection == 0)
        m_animations->GarbageCollection(m_tick);
}

void Engine::showViewToParticles()
{
    if (IParticleManager* particles = m_renderer->GetParticleManager()) {
        particles->OnViewportUpdate(GetViewport());
        particles->setScreenSize(GetScreenWidth(), GetScreenHeight());
    }
}

std::optional<int> Engine::advanceTick(int now)
{
    constexpr double kWeek = 7 * 24 * 60 * 60 * 1000;

    // m_tick takes the new time even if the delta is refused. As unsigned, a step back of 5 ms
    // becomes 4294967291, which at scale 1 exceeds a week and is dropped. At scale 0.5, 16 ms pass
    // as 8; less than 1 counts as nothing.
    const double delta = static_cast<unsigned>(elapsedBetween(std::exchange(m_tick, now), now)) * double{m_speedScale};
    return delta >= 1 && delta <= kWeek ? std::optional(static_cast<int>(delta)) : std::nullopt;
}

void Engine::Render(bool)
{
    if (m_state == State::Off || m_state == State::Exited)
        return;

    m_renderer->Begin(kCleanColor);
    // During the start this reports progress in place of OnBeforeRender, so a loading screen can
    // be drawn.
    base::survive([this] { isRunning() ? GetApp()->OnBeforeRender(m_tick) : InitNotify(); });
    GetApp()->OnReloadAllTexture();
    if (m_world)
        base::survive([this] { m_world->Render(m_tick, true); });
    base::survive([this] { GetApp()->OnRenderUI(m_tick); });
    m_renderer->End();
}

void Engine::Draw()
{
    Render(false);
    // Follows the drawing, so that an exit asked for in it frees the managers once the renderer
    // has ended the frame.
    carryOutExit();
}

bool Engine::OnWindowsMessage(unsigned param, unsigned code, int x, int y)
{
    return GetApp() && !hasExited() && (GetApp()->OnWindowsMessage(param, code, x, y) & IApp::kMessageConsumed);
}

bool Engine::Exit()
{
    // The caller is usually a script, whose own state the exit destroys.
    m_exitAsked = true;
    return true;
}

void Engine::carryOutExit()
{
    if (!m_exitAsked || hasExited())
        return;
    // Set before OnExit, so that a nested call returns at once and OnExit is called just once.
    m_state = State::Exited;
    if (GetApp())
        GetApp()->OnExit();
    freeManagers();
}

void Engine::freeManagers()
{
    // Users go before what they use: ScreenEffects holds the EffectManager, and the sprites go
    // before their manager. A second call, from the destructor after an exit, finds the pointers
    // null and resets nothing.
    m_tasks.clear();
    releaseEngineSprites();
    m_screenEffects.reset();
    m_world.reset();
    m_effects.reset();
    m_spriteManager.reset();
    m_animations.reset();
    m_pathFinder.reset();
}

} // namespace Lorivane
