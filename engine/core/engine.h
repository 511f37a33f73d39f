#pragma once

#include "engine/base/timer.h"
#include "engine/core/engine_base.h"
#include "engine/core/engine_parameter.h"
#include "engine/core/iengine.h"
#include "engine/core/system_resources.h"
#include "engine/core/task_queue.h"

#include <optional>

namespace Lorivane {

class EngineApp;
class ScreenEffects;
class World;
class iadapter;

/// Owns every manager of the engine, starts them one step a frame so that a loading screen can be drawn in
/// between, and then runs the main loop.
class Engine final : public IEngine, public EngineBase {
public:
    Engine();
    ~Engine() override;

    /// Before `Run`. Not owned.
    void SetAdapter(iadapter* adapter) { m_adapter = adapter; }
    iadapter* GetAdapter() const { return m_adapter; }

    bool Run(const EngineParameter& parameter) override;
    bool Exit() override;
    void OnIdle() override;
    void Draw() override;
    void Render(bool) override;
    bool OnWindowsMessage(unsigned param, unsigned code, int x, int y) override;
    /// Housekeeping, which the scripts ask for now and then.
    void OnTimer(int now);

    /// The start is over and the main loop runs.
    bool isRunning() const { return m_state == State::Running; }
    /// `Exit` has been carried out: the host may end the process.
    bool hasExited() const { return m_state == State::Exited; }

    void PutTask(std::unique_ptr<IRunnable> task) override { m_tasks.post(std::move(task)); }
    void PutTask(std::function<void()> work) override { m_tasks.post(std::move(work)); }
    void RunUserTask() { m_tasks.run(); }
    void ClearUserTask() override { m_tasks.clear(); }
    void HoldUserTask(bool held) override { m_tasks.hold(held); }
    /// The tasks of this frame that are still to run.
    size_t GetTaskListCount() const { return m_tasks.dueCount(); }
    size_t GetQueueOfIOTaskSize() const;

    bool ScheduleTimer(ITimer* timer, int period) override;
    bool CancelTimer(ITimer* timer) override { return timer && timer->cancel(); }

    int GetTick() const override { return m_tick; }
    /// Scales the `delta` that everything is updated with; timers keep real time.
    void SetGameTimeSpeedScale(float scale) { m_speedScale = scale; }
    float GetGameTimeSpeedScale() const { return m_speedScale; }
    bool IsAsyncRead() const override { return m_parameter.asyncRead; }
    void SetAsyncRead(bool async) override { m_parameter.asyncRead = async; }

    IApp* GetApp() override { return m_parameter.app; }
    Renderer* GetRenderer() override { return m_renderer.get(); }
    IFileIO* GetFileIO() override;
    FileIOManager* GetFileIOManager() override { return m_fileIO.get(); }
    Env* GetEnv() const override { return m_env.get(); }
    ConfigManager* GetConfigManager() override;
    SystemResourceManager* GetSystemResourceManager() override { return &m_systemResources; }
    AniManager* GetAniManager() override { return m_animations.get(); }
    SpriteManager* GetSpriteManager() override { return m_spriteManager.get(); }
    EffectManager* GetEffectManager() override { return m_effects.get(); }
    astar::PathFinder* GetPathFinder() override { return m_pathFinder.get(); }
    IWorld* GetWorld() const override;
    IWorld* GetQZWorld() override { return GetWorld(); }
    /// The same, with what only the engine needs of it.
    World* world() const { return m_world.get(); }
    void SetEngineLayer(plat::Layer* layer) override { m_layer = layer; }
    plat::Layer* GetEngineLayer() const override { return m_layer; }

    int GetScreenWidth() const override;
    int GetScreenHeight() const override;
    /// Only kept for `GetCleanColor`: frames begin with kCleanColor whatever is set.
    void SetCleanColor(QZCOLOR color) override { m_cleanColor = color; }
    QZCOLOR GetCleanColor() const override { return m_cleanColor; }

    // The world's answers, or neutral ones while there is no world.
    int GetGameTime() const override;
    CRECT GetViewport() const override;
    float GetWorldScale() const override;
    bool GetLightPos(CPOINT& position) const override;
    bool GetWaterDepth(const CPOINT& point, unsigned& depth) const override;
    void GetSpriteShadowParam(float& first, float& second) const;
    int CaptureWorld() override;
    /// As `GetSpritePictureHandle`, for translucent sprites.
    int GetAlphaSpritePictureHandle() const { return 0; }

    // Engine sprites and the world's together.
    int GetAllSpriteCount() const;
    void GetAllSpriteDetail(std::map<std::wstring, int>& countsByModel) const;
    void UpdateSpriteAction(unsigned delta);

    IEffect* CreateEffect(const std::wstring& name, bool async) override;
    void DrawEffect(IEffect* effect) override;
    void ReleaseEffect(IEffect* effect) override;
    void HoldEffect(const std::wstring& name) override;
    void ReleaseEffect(const std::wstring& name) override;
    bool EnableParticle(bool enabled) override;

    void GCNow() override;
    void setGCCooldown(int milliseconds) override;
    void SetAniPicGCTime(int milliseconds);
    int GetAniPicGCTime() const;
    void SetAniXapGCTime(int milliseconds);
    int GetAniXapGCTime() const;

private:
    static constexpr QZCOLOR kCleanColor = 0x0000C090;

    enum class State { Off, EngineSteps, AppSteps, Running, Exited };

    struct RestoreTask : IRunnable {
        explicit RestoreTask(Engine& engine) : engine(engine) {}
        void Run() override;
        Engine& engine;
    };

    struct RendererDeleter {
        void operator()(Renderer* renderer) const;
    };

    std::unique_ptr<ISprite> newSprite(const std::wstring& modelName) override;
    void afterSpriteDrawn() override;

    /// Where memory doesn't suffice for a step of the start, the game ends and throws the reason: it would only seem to
    /// run.
    template <class Step>
    auto startOrExit(Step step);
    bool start();
    bool startRenderer();
    void runEngineStep(int step);
    void runAppStep();
    void createSettings();
    void listSpriteModels();
    void createEffects();
    void createWorld();
    void InitNotify();
    /// What the game asked for is carried out while nothing of it is running.
    void beginFrame();
    void MainLoop();
    /// The moment to stop at on the way to `now`, because a task was posted then, long after the last frame.
    std::optional<int> nextStop(int now);
    /// Lets the game's time pass until `now`. Tasks go first: all of them, or those posted before a time.
    void advanceTo(int now, std::optional<int> tasksBefore = {});
    /// The scaled time that passes until `now`; nothing when there is none or the clock has jumped.
    std::optional<int> advanceTick(int now);
    void showViewToParticles();
    void carryOutExit();
    void freeManagers();

    EngineParameter m_parameter;
    iadapter* m_adapter = nullptr;
    plat::Layer* m_layer = nullptr;

    State m_state = State::Off;
    bool m_exitAsked = false;
    int m_step = 0;                     ///< Start steps done in the present state.
    std::optional<int> m_spriteBatches; ///< Known once the models have been counted.
    int m_tick;
    float m_speedScale = 1;
    unsigned m_frames = 0;
    unsigned m_housekeepings = 0;
    QZCOLOR m_cleanColor = kCleanColor;

    std::shared_ptr<CTimerManager> m_timers = std::make_shared<CTimerManager>();
    TaskQueue m_tasks;
    RestoreTask m_restoreTask{*this};
    SystemResourceManager m_systemResources;

    // Each may use those above it, and is destroyed before them.
    std::unique_ptr<FileIOManager> m_fileIO;
    std::unique_ptr<EngineApp> m_platformApp;
    std::unique_ptr<Renderer, RendererDeleter> m_renderer;
    std::unique_ptr<Env> m_env;
    std::unique_ptr<astar::PathFinder> m_pathFinder;
    std::unique_ptr<AniManager> m_animations;
    std::unique_ptr<SpriteManager> m_spriteManager;
    std::unique_ptr<EffectManager> m_effects;
    std::unique_ptr<World> m_world;
    std::unique_ptr<ScreenEffects> m_screenEffects;
};

/// The one engine, made on first use. It is not destroyed with the process, which may have lost its GL
/// context by then. Any thread.
Engine* GetEngine();

/// Destroys the engine with all it has mounted and loaded, without telling the game; the next `GetEngine`
/// makes a new one. On the GL thread between frames, while no other thread uses the engine.
void DestroyEngine();

} // namespace Lorivane
