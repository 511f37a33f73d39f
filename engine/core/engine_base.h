#pragma once

#include "engine/base/geometry.h"

namespace astar {
class PathFinder;
}

namespace Lorivane {

class AniManager;
class ConfigManager;
class EffectManager;
class EntitativeTitleManager;
class FileIOManager;
class IApp;
class ITimer;
class IWorld;
class Renderer;
class SpriteManager;
class SystemResourceManager;

/// The engine as its own managers, effects and sprites see it. A manager is null before its start step and
/// after the exit. GL thread only.
class EngineBase {
public:
    virtual FileIOManager* GetFileIOManager() = 0;
    virtual Renderer* GetRenderer() = 0;
    virtual ConfigManager* GetConfigManager() = 0;
    virtual AniManager* GetAniManager() = 0;
    virtual SpriteManager* GetSpriteManager() = 0;
    virtual EffectManager* GetEffectManager() = 0;
    virtual IApp* GetApp() = 0;
    virtual SystemResourceManager* GetSystemResourceManager() { return nullptr; }
    virtual EntitativeTitleManager* GetEntitativeTitleManager() { return nullptr; }
    virtual IWorld* GetQZWorld() { return nullptr; }
    virtual astar::PathFinder* GetPathFinder() { return nullptr; }

    /// `GetMilliSeconds()` as of the start of this frame.
    virtual int GetTick() const = 0;
    /// Milliseconds into the game's day.
    virtual int GetGameTime() const { return 0; }
    virtual bool IsDaytime() const { return true; }

    /// What the camera shows, in world pixels.
    virtual CRECT GetViewport() const = 0;
    virtual float GetWorldScale() const { return 1; }
    virtual bool GetLightPos(CPOINT&) const { return false; }
    /// False for a point off the map.
    virtual bool GetWaterDepth(const CPOINT&, unsigned& depth) const
    {
        depth = 0;
        return true;
    }

    /// An off-screen picture to draw a sprite through; 0 has it drawn directly.
    virtual int GetSpritePictureHandle() const { return 0; }
    virtual void Render(bool) {}

    /// Whether resources are read on the worker thread.
    virtual bool IsAsyncRead() const { return false; }
    virtual void SetAsyncRead(bool async) = 0;

    virtual bool ScheduleTimer(ITimer*, int /*period*/) { return false; }
    virtual bool CancelTimer(ITimer*) { return false; }

protected:
    ~EngineBase() = default;
};

} // namespace Lorivane
