// How the particle manager makes systems and gets them their textures.

#include "engine/particle/particle_manager.h"

#include "engine/particle/general_system.h"
#include "engine/particle/special_system.h"

namespace Lorivane {
namespace {

// Adds the ending unless the name already has it, so "fire" and "fire.psl" both become "fire.psl"
// and share one cached description. A bare ".psl" is no longer than the ending and becomes
// ".psl.psl".
std::wstring fileNameOf(const std::wstring& name)
{
    const std::wstring ending = L".psl";
    return name.size() > ending.size() && name.ends_with(ending) ? name : name + ending;
}

} // namespace

// Reads one texture in the background and then hands its bytes to the library and the outcome to
// `NotifyLoadingUrl`.
class ParticleManager::ParticleSysResourceReadTask : public FileIOManager::AsyncReadTask {
public:
    ParticleSysResourceReadTask(ParticleManager& manager, const std::wstring& texture)
        : AsyncReadTask(manager.m_library.texturePath(texture)), m_manager(manager),
          m_managerLife(manager.m_life.token()), m_texture(texture)
    {
    }

    void OnReady() override
    {
        // The manager may have gone while the file was being read. `m_manager` would then dangle,
        // so nothing may touch it before this test.
        if (!m_managerLife.alive())
            return;
        m_manager.m_files->loadCounters.animationBytes += buffer.size();
        // If the texture was cached in the meantime, the library answers that record and ignores
        // this buffer. Null means it couldn't be decoded, which the waiting systems are told as a
        // failure.
        const bool ok = m_manager.m_library.SaveAsyncReadTextureResource(buffer, m_texture) != nullptr;
        m_manager.NotifyLoadingUrl(m_texture, ok);
    }

private:
    ParticleManager& m_manager;
    base::LifeToken m_managerLife;
    std::wstring m_texture;
};

ParticleSystemHandle ParticleManager::CreateParticleSystem(const std::wstring& name, const PSParameter& parameters,
                                                           bool ensureNow)
{
    const auto system = m_enabled ? makeSystem(fileNameOf(name), parameters) : nullptr;
    if (!system)
        return 0;
    // The system is entered before its textures are asked for, because
    // `EnsureParticleSystemResouce` finds it by its handle. On failure the entry is taken out
    // again and `m_nextHandle` stays as it was, so the next system gets that number.
    m_systems[m_nextHandle] = system;
    if (ensureNow && EnsureParticleSystemResouce(m_nextHandle, false, nullptr) != Readiness::Ready) {
        m_systems.erase(m_nextHandle);
        return 0;
    }
    m_log.write(L"-----------------------------------------------\n");
    m_log.write(L"%ls---Create: m_bVertexRHWflag: %s\n", system->name(), system->parameters().m_bVertexRHWflag);
    return m_nextHandle++;
}

// Reads everything the system needs except its textures before building it, so a file that fails
// leaves no half-made system behind. `path` and `shapes` point into the library's own maps and are
// used only within this call.
std::shared_ptr<CParticleSystem> ParticleManager::makeSystem(const std::wstring& fileName,
                                                             const PSParameter& parameters)
{
    const XHardRef<PSL> psl = m_library.description(fileName);
    if (!psl) {
        m_lastError = PSLLOADERROR_FILE;
        m_log.write(L"ParticleManager::CreateParticleSystem()-- LoadPSLFromFile()-FAILED, fileName: %ls\n\n", fileName);
        return nullptr;
    }

    const SampledPath* path = nullptr;
    if (psl->nPosType == PSLTYPE_CUSTOMPATH) {
        path = m_library.path(*psl);
        if (!path)
            return failCreation(PSLLOADERROR_PATH, "LoadPathFromFile", psl->strFullPathFile);
        path->fitSpeeds(*psl);
    }

    if (psl->isSpecial()) {
        const std::vector<SHAPE>* shapes = m_library.shapes(psl->strVtxsObjectPath);
        if (!shapes)
            return failCreation(PSLLOADERROR_SHAPELIST, "LoadShapeListFromFile", psl->strVtxsObjectPath);
        auto system = std::make_shared<CSpecialParticleSystem>(psl, parameters, m_viewport, m_renderer, fileName);
        system->SetShapePsVertexs(*shapes);
        return system;
    }
    auto system = std::make_shared<CGeneralParticleSystem>(psl, parameters, m_viewport, m_renderer, fileName);
    if (path)
        system->SetPathVector(path->placedBy(*psl));
    return system;
}

// Notes and logs the failure. The `nullptr_t` result lets `makeSystem` return this call directly
// as its empty pointer.
std::nullptr_t ParticleManager::failCreation(PSLLOADERROR error, const char* reader, const std::wstring& fileName)
{
    m_lastError = error;
    m_log.write(L"ParticleManager::CreateParticleSystem()-- %s()-FAILED, fileName: %ls\n", reader, fileName);
    return nullptr;
}

Readiness ParticleManager::EnsureParticleSystemResouce(Handle handle, bool async, ParticleLoadingNotify* listener)
{
    // The lookup is for general systems only. A handle that is known but not found here belongs to
    // a special system, which needs no textures of its description and so counts as ready.
    const auto system = find<CGeneralParticleSystem>(handle);
    if (!system)
        return m_systems.contains(handle) ? Readiness::Ready : Readiness::Unavailable;
    if (system->GetLoadedResFlag())
        return Readiness::Ready;

    Waiter waiter = {.listener = listener};
    // Collects only textures that aren't cached and whose background read is under way. With A
    // cached and B being read, `missing` holds just B. A read that couldn't be started isn't
    // waited for: `attachTextures` reads that file directly later.
    for (const std::wstring& texture : system->description().textures)
        if (async && !m_library.hasTexture(texture) && readInBackground(texture))
            waiter.missing.insert(texture);
    if (!waiter.missing.empty()) {
        // A second call for the same handle replaces the earlier entry along with its listener, so
        // only the latest listener is told.
        m_waiters[handle] = std::move(waiter);
        return Readiness::Loading;
    }
    // Nothing is left to wait for, so an earlier wait is dropped. Otherwise a texture still on its
    // way would attach everything a second time.
    m_waiters.erase(handle);
    return attachTextures(*system) ? Readiness::Ready : Readiness::Unavailable;
}

// Gathers all pictures first, reading those that aren't cached, then gets the atlas. The system is
// changed only once both have succeeded, so a failure leaves it as it was.
bool ParticleManager::attachTextures(CGeneralParticleSystem& system)
{
    ParticlePictures textures;
    for (const std::wstring& name : system.description().textures) {
        if (!textures.emplace_back(m_library.texture(name))) {
            m_lastError = PSLLOADERROR_TEXTURE;
            m_log.write(
                L"ParticleManager::EnsureParticleSystemResouce()-- LoadTextureFromFile()-FAILED, fileName: %ls\n",
                name);
            return false;
        }
    }
    auto atlas = m_library.InsertPslTexture(textures, system.name(), system.description());
    if (!atlas) {
        m_lastError = PSLLOADERROR_TEXTURE;
        return false;
    }
    // The pictures may be moved only now, since making the atlas above reads them.
    system.SetPicHandleRefResource(std::move(textures));
    system.SetParticleSysResouce(std::move(atlas));
    return true;
}

bool ParticleManager::readInBackground(const std::wstring& texture)
{
    // Systems that wait for the same texture share one read, and its end serves them all.
    if (m_texturesBeingRead.contains(texture))
        return true;
    if (!m_files->AsyncReadFile(std::make_unique<ParticleSysResourceReadTask>(*this, texture)))
        return false;
    // Noted only after the read was accepted. A name noted for a refused read would make later
    // callers wait for an end that never comes.
    m_texturesBeingRead.insert(texture);
    return true;
}

void ParticleManager::NotifyLoadingUrl(const std::wstring& texture, bool ok)
{
    m_texturesBeingRead.erase(texture);
    std::vector<Handle> served;
    for (auto& [handle, waiter] : m_waiters) {
        if (!waiter.missing.erase(texture))
            continue;
        // One failure marks the whole wait as failed, but the listener is told only when the last
        // missing texture has come or failed.
        waiter.failed |= !ok;
        if (waiter.missing.empty())
            served.push_back(handle);
    }

    // A listener may delete any system, or have one wait anew, so each is looked up again.
    for (const Handle handle : served) {
        const auto entry = m_waiters.find(handle);
        if (entry == m_waiters.end() || !entry->second.missing.empty())
            continue;
        // The entry leaves the map before the listener is called, so that the listener can start a
        // new wait for the same handle without it being erased afterwards.
        const Waiter waiter = std::move(m_waiters.extract(entry).mapped());
        // After a failure nothing is attached. Trying would read the failed file again, as
        // failures aren't cached.
        const bool ready = !waiter.failed && attachTextures(*find<CGeneralParticleSystem>(handle));
        if (waiter.listener)
            waiter.listener->OnReady(ready);
    }
}

} // namespace Lorivane
