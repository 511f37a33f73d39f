#pragma once

#include "engine/base/runnable.h"
#include "engine/core/engine_sprites.h"
#include "engine/core/window_state.h"

#include <functional>

namespace plat {
class Layer;
}

namespace Lorivane {

class Env;
class IApp;
class IFileIO;
class ITimer;
class IWorld;
class Renderer;
struct EngineParameter;

/// The engine as the game sees it. GL thread only, but for `PutTask`.
class IEngine : public EngineSprites {
public:
    /// Mounts the packages and starts the platform and the renderer; the rest of the start follows one step a
    /// frame. After a failure the frames do nothing.
    virtual bool Run(const EngineParameter& parameter) = 0;
    /// Asks for the end, which comes when the running frame is over: `IApp::OnExit`, then the world, the
    /// effects and the animations are freed and later frames do nothing. The process goes on.
    virtual bool Exit() = 0;

    virtual void OnIdle() = 0;
    virtual void Draw() = 0;
    /// Passes input to the game; true when that used it up.
    virtual bool OnWindowsMessage(unsigned param, unsigned code, int x, int y) = 0;
    void OnActive(bool) {}

    /// Any thread. Tasks run in posting order at the start of the next frame of the main loop.
    virtual void PutTask(std::unique_ptr<IRunnable> task) = 0;
    virtual void PutTask(std::function<void()> work) = 0;
    /// Drops every task that hasn't run yet.
    virtual void ClearUserTask() = 0;
    /// While held, also from inside a task, they wait.
    virtual void HoldUserTask(bool held) = 0;

    /// Repeats every `period` milliseconds, 50 to 3,600,000, in place of the timer's earlier period.
    virtual bool ScheduleTimer(ITimer* timer, int period) = 0;
    virtual bool CancelTimer(ITimer* timer) = 0;

    virtual IWorld* GetWorld() const = 0;
    virtual Env* GetEnv() const = 0;
    virtual IApp* GetApp() = 0;
    virtual Renderer* GetRenderer() = 0;
    virtual IFileIO* GetFileIO() = 0;
    virtual void SetEngineLayer(plat::Layer* layer) = 0;
    virtual plat::Layer* GetEngineLayer() const = 0;

    /// In logical units.
    virtual int GetScreenWidth() const = 0;
    virtual int GetScreenHeight() const = 0;
    QZWINDOW_STATE GetWindowState() const { return QZWS_ACTIVE; }

    /// A looping effect in screen coordinates, which the engine owns and updates; null when there is none of
    /// that name. `async` loads it in the background.
    virtual IEffect* CreateEffect(const std::wstring& name, bool async) = 0;
    virtual void DrawEffect(IEffect* effect) = 0;
    /// Stops the effect; it is deleted by the next frame at the latest.
    virtual void ReleaseEffect(IEffect* effect) = 0;
    /// Keeps an effect's resources loaded until the name is released.
    virtual void HoldEffect(const std::wstring& name) = 0;
    virtual void ReleaseEffect(const std::wstring& name) = 0;
    virtual bool EnableParticle(bool enabled) = 0;

    /// Draws the world into a new, opaque render target, which the caller frees. 0 when no map is fully loaded.
    virtual int CaptureWorld() = 0;
    virtual void SetCleanColor(QZCOLOR color) = 0;
    virtual QZCOLOR GetCleanColor() const = 0;

    /// Frees the animations that have been idle for some seconds, at most once in the cooldown.
    virtual void GCNow() = 0;
    virtual void setGCCooldown(int milliseconds) = 0;

    // The engine writes no such logs; these only tell whether the path would do.
    bool SetInfoLogPath(const std::wstring& path) const { return isLogPath(path); }
    bool SetErrorLogPath(const std::wstring& path) const { return isLogPath(path); }
    bool SetSegmpakLogPath(const std::wstring& path) const { return isLogPath(path); }

private:
    static bool isLogPath(const std::wstring& path) { return path.size() <= 255; }
};

/// The engine that the platform drives; null before `Run` has started the platform.
IEngine* GetEnginePtr();

} // namespace Lorivane
