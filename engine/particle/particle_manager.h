/*
 * Declares the manager that owns the particle systems, the library they are served from, the log
 * and the bookkeeping of background reads. Callers hold only a handle, which `find` or
 * `findToModify` turns into a system. Ownership is shared, so that a system can be deleted while
 * it is still at work. The small setters just store their value, which is read at the next update,
 * drawing or collection.
 */
#pragma once

#include "base/life.h"
#include "engine/io/file_io_manager.h"
#include "engine/particle/iparticle_manager.h"
#include "engine/particle/particle_library.h"
#include "engine/particle/particle_log.h"

#include <set>

namespace Lorivane {

// Enough for the reference in attachTextures; calling `find` for this kind needs the full
// definition.
class CGeneralParticleSystem;

class ParticleManager final : public IParticleManager {
public:
    /// Finds no files and so makes no systems: it only serves `LoadPSLFromMem`.
    ParticleManager() = default;
    /// Both must outlive the manager. With `autoCollect` it collects its garbage by itself now and then.
    ParticleManager(IBaseRenderer* renderer, FileIOManager* files, bool autoCollect);
    // Calls Destroy, which lets go of the systems before it clears the library.
    ~ParticleManager() override;

    Handle CreateParticleSystem(const std::wstring& name, const PSParameter& parameters, bool ensureNow) override;
    bool DeleteParticleSystem(Handle handle) override;
    Readiness EnsureParticleSystemResouce(Handle handle, bool async, ParticleLoadingNotify* listener) override;
    bool ReleaseParticleSystemRes(Handle handle) override;

    bool ResetParticleSystem(Handle handle) override;
    bool ModifyParticleSystem(Handle handle, const PSModifyParam& placement) override;
    bool ModifyParticleSystem(Handle handle, const PSParameter& parameters) override;
    void SetStopFlag(Handle handle, bool stop) override;
    bool SetKeyPointIndex(Handle handle, int index) override;
    bool InsertParticleNotify(Handle handle, IParticleNotify* listener) override;
    bool RemoveParticleNotify(Handle handle, IParticleNotify* listener) override;

    // Systems take the new rectangle at their next update or drawing, through `viewOf`.
    void OnViewportUpdate(const CRECT& viewport) override { m_viewport = viewport; }
    void setScreenSize(int width, int height) override { m_screen = {0, 0, width, height}; }
    bool UpdateParticleSystem(Handle handle, float seconds) override;
    bool RenderParticleSystem(Handle handle, bool updated, bool immediate) override;
    bool RenderParticleSystemByLayer(int layer) override;

    int GetParticleSystemCount() const override { return static_cast<int>(m_systems.size()); }
    int GetTotalNumActiveParticles() const override;
    int GetNumActiveParticles(Handle handle) const override;
    PSINFO GetParticleSystemInfo(Handle handle) const override;
    const PSParameter* GetParticleSystemParameter(Handle handle) const override;
    float GetSysLife(Handle handle) const override;
    float GetParticleMaxLife(Handle handle) const override;
    int GetEffectBindType(Handle handle) const override;
    CParticleSystem* GetParticleSysByHandle(Handle handle) const override;

    bool SetSpecialPsTexture(Handle handle, int picture, float u, float v) override;
    int GetSpecialPSTextureHandle(Handle handle) const override;
    bool SetSpecialPsScale(Handle handle, float x, float y) override;
    bool SetSilentTime(Handle handle, float seconds) override;
    bool SetSpecialPsVertexs(Handle handle, std::vector<SHAPE> shapes);

    bool Enabled() const override { return m_enabled; }
    // Turning it off destroys nothing: the systems stay as they are, and updates by handle answer
    // false until it is on again.
    void SetEnabled(bool enabled) override { m_enabled = enabled; }
    // Compared anew at each update and drawing by handle, so a change also reaches systems that
    // already exist.
    void SetSystemConfig(QZCOMPUTERCONFIGTYPE config) override { m_config = config; }
    void SetParticlePath(const std::wstring& folder) override { m_library.setFolder(folder); }
    void SetLogPath(const std::wstring& folder) override { m_log.setFolder(folder); }
    PSLLOADERROR GetLastError() const override { return m_lastError; }
    bool LoadPSLFromMem(const XBuffer& file, PSL* description) override;

    // `megabytes` is the use below which GarbageCollect does nothing; `minutes` is handed to the
    // library in seconds.
    void SetGCParam(float megabytes, float minutes) override;
    void GarbageCollect() override;
    /// Nothing to do: the renderer brings every picture back under its handle.
    bool OnResetDevice() override { return true; }
    // Ends the systems too, not just their resources, so all handles become invalid.
    void ClearAllResouce() override { Destroy(); }
    void Destroy();

private:
    class ParticleSysResourceReadTask;

    /// A system whose textures are being read.
    struct Waiter {
        std::set<std::wstring> missing;
        ParticleLoadingNotify* listener = nullptr;
        bool failed = false;
    };

    /// Null for a system of another kind, and for an unknown handle, which is logged under the caller's name. Holding
    /// the answer keeps the system alive should one of its listeners delete it.
    template <class System = CParticleSystem>
    std::shared_ptr<System> find(Handle handle, const char* caller = __builtin_FUNCTION()) const;
    CParticleSystem* findToModify(Handle handle) const;
    const CRECT& viewOf(const CParticleSystem& system) const;
    bool mayRun(const CParticleSystem& system) const;

    // Loading: manager_loading.cpp.
    std::shared_ptr<CParticleSystem> makeSystem(const std::wstring& fileName, const PSParameter& parameters);
    std::nullptr_t failCreation(PSLLOADERROR error, const char* reader, const std::wstring& fileName);
    bool attachTextures(CGeneralParticleSystem& system);
    /// False when the texture must be read at once after all.
    bool readInBackground(const std::wstring& texture);
    void NotifyLoadingUrl(const std::wstring& texture, bool ok);

    IBaseRenderer* m_renderer = nullptr;
    FileIOManager* m_files = nullptr;
    ParticleLog m_log;
    // Built from the three members above, which must stay declared before it, because members are
    // initialised in the order of their declaration.
    ParticleLibrary m_library{m_renderer, m_files, m_log};

    // Ordered by handle, on which RenderParticleSystemByLayer relies to go on after a handle that
    // has vanished.
    std::map<Handle, std::shared_ptr<CParticleSystem>> m_systems;
    Handle m_nextHandle = 1;
    // Keyed by the handle of the waiting system; DeleteParticleSystem removes the entry along with
    // the system.
    std::map<Handle, Waiter> m_waiters;
    std::set<std::wstring> m_texturesBeingRead;
    base::Life m_life; ///< Reads may end after the manager has.

    CRECT m_viewport;
    CRECT m_screen;
    bool m_enabled = true;
    QZCOMPUTERCONFIGTYPE m_config = QZCOMPUTERCONFIG_H;
    PSLLOADERROR m_lastError = PSLLOADERROR_SUCC;

    bool m_autoCollect = false;
    // Seconds added up over the updates of all systems since the last automatic collection;
    // calling GarbageCollect from outside does not set it back.
    float m_sinceCollection = 0;
    // With the defaults a collection runs from 1 megabyte in use and passes 60 seconds to the
    // library.
    float m_collectFromMegabytes = 1;
    float m_collectAfterMinutes = 1;
};

// `caller` is filled in where the call stands, so a helper wrapped around `find` would put its own
// name in the log.
template <class System>
std::shared_ptr<System> ParticleManager::find(Handle handle, const char* caller) const
{
    if (const auto entry = m_systems.find(handle); entry != m_systems.end())
        return std::dynamic_pointer_cast<System>(entry->second);
    m_log.write(L"ParticleManager::%s(%d)--Failed\n", caller, handle);
    return nullptr;
}

} // namespace Lorivane
