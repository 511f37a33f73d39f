#pragma once

#include "engine/base/readiness.h"
#include "engine/base/system_level.h"
#include "engine/particle/parameters.h"

#include <string>

namespace Lorivane {

class CParticleSystem;
class XBuffer;
struct PSL;

/// 0 is none.
using ParticleSystemHandle = int;

enum PSLLOADERROR : int32_t {
    PSLLOADERROR_FILE = 5,
    PSLLOADERROR_TEXTURE = 6,
    PSLLOADERROR_PATH = 7,
    PSLLOADERROR_SHAPELIST = 8,
    PSLLOADERROR_SUCC = 100,
};

struct PSINFO {
    CRECT m_rctMaxBox = {0, 0, 200, 200};
    FPOINT m_pointCent = {400, 400};
    int m_moveType = 0;
    int m_emisType = 0;
    int m_nPSLConfigReq = 0;
    bool m_bCycle = false;
};

class ParticleLoadingNotify {
public:
    virtual ~ParticleLoadingNotify() = default;

    /// Once, when the textures that a system waited for have come or failed. May delete any system.
    virtual void OnReady(bool ok) = 0;
};

/// Owns all particle systems and shares their files. An unknown handle answers false, 0 or null. Times are in
/// seconds. GL thread only.
class IParticleManager {
public:
    using Handle = ParticleSystemHandle;

    virtual ~IParticleManager() = default;

    /// `name` is a file of the "psl" folder, with or without ".psl". With `ensureNow` the textures are read too.
    /// On failure 0, and `GetLastError` tells why.
    virtual Handle CreateParticleSystem(const std::wstring& name, const PSParameter& parameters, bool ensureNow) = 0;
    virtual bool DeleteParticleSystem(Handle handle) = 0;
    /// A system runs only once it has its textures. `listener` may be null, and is told only after Readiness::Loading.
    virtual Readiness EnsureParticleSystemResouce(Handle handle, bool async, ParticleLoadingNotify* listener) = 0;
    virtual bool ReleaseParticleSystemRes(Handle handle) = 0;

    virtual bool ResetParticleSystem(Handle handle) = 0;
    virtual bool ModifyParticleSystem(Handle handle, const PSModifyParam& placement) = 0;
    virtual bool ModifyParticleSystem(Handle handle, const PSParameter& parameters) = 0;
    /// Time stands still for a stopped system.
    virtual void SetStopFlag(Handle handle, bool stop) = 0;
    /// Uses a path only up to that point, with fewer particles to match.
    virtual bool SetKeyPointIndex(Handle handle, int index) = 0;
    virtual bool InsertParticleNotify(Handle handle, IParticleNotify* listener) = 0;
    virtual bool RemoveParticleNotify(Handle handle, IParticleNotify* listener) = 0;

    /// The part of the map that is on the screen.
    virtual void OnViewportUpdate(const CRECT& viewport) = 0;
    /// What takes its place for systems in screen coordinates, which the map's zoom doesn't touch.
    virtual void setScreenSize(int width, int height) = 0;
    /// False too when the system has finished.
    virtual bool UpdateParticleSystem(Handle handle, float seconds) = 0;
    /// Unless `updated`, the system first moves on by the clock. Unless `immediate`, its quads are left to the
    /// renderer's `BatchDrawParticles`.
    virtual bool RenderParticleSystem(Handle handle, bool updated, bool immediate) = 0;
    /// Moves on and draws the systems of that layer that have `autorender` set.
    virtual bool RenderParticleSystemByLayer(int layer) = 0;

    virtual int GetParticleSystemCount() const = 0;
    virtual int GetTotalNumActiveParticles() const = 0;
    /// -1 for an unknown handle.
    virtual int GetNumActiveParticles(Handle handle) const = 0;
    virtual PSINFO GetParticleSystemInfo(Handle handle) const = 0;
    virtual const PSParameter* GetParticleSystemParameter(Handle handle) const = 0;
    virtual float GetSysLife(Handle handle) const = 0;
    virtual float GetParticleMaxLife(Handle handle) const = 0;
    virtual int GetEffectBindType(Handle handle) const = 0;
    virtual CParticleSystem* GetParticleSysByHandle(Handle handle) const = 0;

    // For systems that break a picture into fragments; false or 0 for the others.
    /// The picture stays the caller's. `u` and `v` are how much of it is used.
    virtual bool SetSpecialPsTexture(Handle handle, int picture, float u, float v) = 0;
    virtual int GetSpecialPSTextureHandle(Handle handle) const = 0;
    virtual bool SetSpecialPsScale(Handle handle, float x, float y) = 0;
    /// How long the picture stays whole.
    virtual bool SetSilentTime(Handle handle, float seconds) = 0;

    /// While disabled, no system is created, and none is updated or drawn by its handle.
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual void SetSystemConfig(QZCOMPUTERCONFIGTYPE config) = 0;
    /// The package folder that holds "psl", "texture", "path" and "vertex".
    virtual void SetParticlePath(const std::wstring& folder) = 0;
    /// A native folder for a log of failures; empty for none.
    virtual void SetLogPath(const std::wstring& folder) = 0;
    /// Of the last failure, however long ago.
    virtual PSLLOADERROR GetLastError() const = 0;
    virtual bool LoadPSLFromMem(const XBuffer& file, PSL* description) = 0;

    /// Once the files take `megabytes`, a collection frees what no system uses: pictures only after `minutes`.
    virtual void SetGCParam(float megabytes, float minutes) = 0;
    virtual void GarbageCollect() = 0;
    virtual bool OnResetDevice() = 0;
    /// Deletes every system, and gives out handles from 1 again.
    virtual void ClearAllResouce() = 0;
};

} // namespace Lorivane
