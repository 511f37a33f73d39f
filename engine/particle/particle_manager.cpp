/*
 * Keeps the living particle systems in a map from handle to shared pointer and passes calls on to
 * them. A call by handle looks its system up first, and an unknown handle ends in a neutral answer
 * such as false, 0 or null. Updating and drawing by handle also check the system against the on
 * switch and the machine's configuration, and give it its rectangle. Updates add to a clock that
 * now and then starts a garbage collection in the library.
 */
#include "engine/particle/particle_manager.h"

#include "engine/particle/general_system.h"
#include "engine/particle/special_system.h"
#include "engine/render/ibase_renderer.h"

namespace Lorivane {
namespace {

/// Counted in the update time of all systems together.
constexpr float kSecondsBetweenCollections = 600;
constexpr CRECT kFullScreenBox = {-1000, -1000, 1000, 1000};

/// Calls `operation` on the system if there is one, and answers whether there was.
template <class System, class Operation, class... Arguments>
bool tell(const std::shared_ptr<System>& system, Operation operation, Arguments&&... arguments)
{
    // What the operation returns is dropped: the answer only tells whether the handle named a
    // system of the wanted kind.
    if (system)
        ((*system).*operation)(std::forward<Arguments>(arguments)...);
    return system != nullptr;
}

} // namespace

ParticleManager::ParticleManager(IBaseRenderer* renderer, FileIOManager* files, bool autoCollect)
    : m_renderer(renderer), m_files(files), m_autoCollect(autoCollect)
{
    // The renderer is asked at once, so it must not be null. Until OnViewportUpdate brings another
    // viewport, both rectangles cover the whole display.
    const XDisplayMode display = renderer->GetDisplayMode();
    m_viewport = m_screen = {0, 0, display.width, display.height};
}

ParticleManager::~ParticleManager()
{
    Destroy();
}

// Leaves the manager empty but usable. Handles start again at 1, so one kept from before must be
// dropped, as it may come to name a new system.
void ParticleManager::Destroy()
{
    m_waiters.clear();
    m_systems.clear();
    m_library.clear();
    m_nextHandle = 1;
}

bool ParticleManager::DeleteParticleSystem(Handle handle)
{
    m_waiters.erase(handle);
    // The pointer from `find` lives to the end of the statement, so a system that nobody else
    // holds is destroyed only after the map has finished erasing it.
    return find(handle) && m_systems.erase(handle);
}

bool ParticleManager::ReleaseParticleSystemRes(Handle handle)
{
    return tell(find<CGeneralParticleSystem>(handle), &CGeneralParticleSystem::ReleaseResource);
}

bool ParticleManager::ResetParticleSystem(Handle handle)
{
    return tell(find(handle), &CParticleSystem::Reset);
}

bool ParticleManager::ModifyParticleSystem(Handle handle, const PSModifyParam& placement)
{
    const auto system = findToModify(handle);
    if (system)
        system->modify(placement, m_viewport);
    return system;
}

bool ParticleManager::ModifyParticleSystem(Handle handle, const PSParameter& parameters)
{
    const auto system = findToModify(handle);
    if (!system)
        return false;
    // Read before `modify`, which may replace the flag; the log line shows this former value.
    const bool wasOnScreen = system->parameters().m_bVertexRHWflag;
    system->modify(parameters, m_viewport);
    if (system->parameters().m_bVertexRHWflag != wasOnScreen)
        m_log.write(L"%ls---Modify: m_bVertexRHWflag: %s\n", system->name(), wasOnScreen);
    return true;
}

// Unlike `find` it hands out a bare pointer, good only while the system exists, and logs under a
// fixed name.
CParticleSystem* ParticleManager::findToModify(Handle handle) const
{
    if (const auto entry = m_systems.find(handle); entry != m_systems.end())
        return entry->second.get();
    m_log.write(L"ParticleManager::ModifyParticleSystem()--ParticleSystemHandle %d\n", handle);
    return nullptr;
}

void ParticleManager::SetStopFlag(Handle handle, bool stop)
{
    tell(find(handle), &CParticleSystem::setStopped, stop);
}

bool ParticleManager::SetKeyPointIndex(Handle handle, int index)
{
    const auto system = find<CGeneralParticleSystem>(handle);
    return system && system->SetKeyPointIndex(index);
}

bool ParticleManager::InsertParticleNotify(Handle handle, IParticleNotify* listener)
{
    return tell(find(handle), &CParticleSystem::InsertParticleNotify, listener);
}

bool ParticleManager::RemoveParticleNotify(Handle handle, IParticleNotify* listener)
{
    return tell(find(handle), &CParticleSystem::RemoveParticleNotify, listener);
}

// Systems in screen coordinates are bounded by the whole screen, the others by the viewport last
// reported.
const CRECT& ParticleManager::viewOf(const CParticleSystem& system) const
{
    return system.parameters().m_bScreenCoord ? m_screen : m_viewport;
}

// A system whose description asks for a higher configuration than `m_config` is neither updated
// nor drawn by handle.
bool ParticleManager::mayRun(const CParticleSystem& system) const
{
    return m_enabled && m_config >= system.description().nPSConfigReq;
}

bool ParticleManager::UpdateParticleSystem(Handle handle, float seconds)
{
    const auto system = find(handle);
    if (!system || !m_enabled)
        return false;
    // Set even for a system that `mayRun` then turns away, so its rectangle stays current.
    system->SetViewPort(viewOf(*system));
    if (!mayRun(*system))
        return false;
    // Each system adds its own seconds: ten systems updated for 60 seconds each make 600, and the
    // next step goes over the limit. Updates turned away above add nothing.
    if (m_autoCollect && (m_sinceCollection += seconds) > kSecondsBetweenCollections) {
        m_sinceCollection = 0;
        GarbageCollect();
    }
    return system->Update(seconds);
}

bool ParticleManager::RenderParticleSystem(Handle handle, bool updated, bool immediate)
{
    const auto system = find(handle);
    if (!system || !mayRun(*system))
        return false;
    // UpdateParticleSystem has set the rectangle already if it ran before; otherwise it may be out
    // of date.
    if (!updated)
        system->SetViewPort(viewOf(*system));
    return system->Render(updated, immediate);
}

bool ParticleManager::RenderParticleSystemByLayer(int layer)
{
    // Listeners may delete systems meanwhile, so no iterator is kept.
    for (auto next = m_systems.begin(); next != m_systems.end();) {
        // A copy, not a reference: it keeps the system alive through Render even if a listener
        // deletes it.
        const auto [handle, system] = *next;
        if (system->parameters().layer == layer && system->parameters().autorender) {
            system->SetViewPort(viewOf(*system));
            system->Render(false, true);
        }
        // Works without the old entry: with handles 1, 2 and 5, if 2 vanishes while it is drawn,
        // the search still finds 5.
        next = m_systems.upper_bound(handle);
    }
    return true;
}

int ParticleManager::GetTotalNumActiveParticles() const
{
    int total = 0;
    for (const auto& [handle, system] : m_systems)
        total += system->activeCount();
    return total;
}

int ParticleManager::GetNumActiveParticles(Handle handle) const
{
    const auto system = find(handle);
    // -1 tells an unknown handle from a system that has no particles at the moment.
    return system ? system->activeCount() : -1;
}

// An unknown handle gives a value-initialised record. The centre and the cycle flag come from the
// current parameters, the rest from the description.
PSINFO ParticleManager::GetParticleSystemInfo(Handle handle) const
{
    const auto system = find(handle);
    if (!system)
        return {};
    const PSL& psl = system->description();
    const CRECT box = {psl.rctMaxBoxL, psl.rctMaxBoxT, psl.rctMaxBoxR, psl.rctMaxBoxB};
    return {.m_rctMaxBox = psl.nMoveType == PSLMOVETYPE_FULLSCREEN ? kFullScreenBox : box,
            .m_pointCent = system->parameters().m_psModifyParam.m_pointCent,
            .m_moveType = psl.nMoveType,
            .m_emisType = psl.nPosType,
            .m_nPSLConfigReq = psl.nPSConfigReq,
            .m_bCycle = system->parameters().cycle};
}

const PSParameter* ParticleManager::GetParticleSystemParameter(Handle handle) const
{
    const auto system = find(handle);
    // Points into the system, so it must not be used once the system is deleted.
    return system ? &system->parameters() : nullptr;
}

float ParticleManager::GetSysLife(Handle handle) const
{
    const auto system = find(handle);
    return system ? system->life() : 0;
}

float ParticleManager::GetParticleMaxLife(Handle handle) const
{
    const auto system = find(handle);
    return system ? system->description().fParticleLifeMax : 0;
}

int ParticleManager::GetEffectBindType(Handle handle) const
{
    const auto system = find(handle);
    return system ? system->description().nSkillEffectSpritePoint : 0;
}

CParticleSystem* ParticleManager::GetParticleSysByHandle(Handle handle) const
{
    return find(handle).get();
}

bool ParticleManager::SetSpecialPsTexture(Handle handle, int picture, float u, float v)
{
    const auto system = find<CSpecialParticleSystem>(handle);
    return system && system->SetShapePsTexture(picture, u, v);
}

int ParticleManager::GetSpecialPSTextureHandle(Handle handle) const
{
    const auto system = find<CSpecialParticleSystem>(handle);
    return system ? system->GetSpecialPSTextureHandle() : 0;
}

bool ParticleManager::SetSpecialPsScale(Handle handle, float x, float y)
{
    return tell(find<CSpecialParticleSystem>(handle), &CSpecialParticleSystem::SetShapePsScale, x, y);
}

bool ParticleManager::SetSilentTime(Handle handle, float seconds)
{
    return tell(find<CSpecialParticleSystem>(handle), &CSpecialParticleSystem::SetSilentTime, seconds);
}

bool ParticleManager::SetSpecialPsVertexs(Handle handle, std::vector<SHAPE> shapes)
{
    return tell(find<CSpecialParticleSystem>(handle), &CSpecialParticleSystem::SetShapePsVertexs, std::move(shapes));
}

bool ParticleManager::LoadPSLFromMem(const XBuffer& file, PSL* description)
{
    // `*description` is written only on success, so the caller's record survives a file that
    // cannot be parsed.
    auto parsed = m_library.LoadPSLFromMem(file);
    if (parsed)
        *description = std::move(*parsed);
    return parsed.has_value();
}

void ParticleManager::SetGCParam(float megabytes, float minutes)
{
    m_collectFromMegabytes = megabytes;
    m_collectAfterMinutes = minutes;
}

void ParticleManager::GarbageCollect()
{
    if (m_library.megabytesInUse() < m_collectFromMegabytes)
        return;
    m_log.write(L"ParticleManager::GarbageCollect()\n");
    m_library.collect(m_collectAfterMinutes * 60);
}

} // namespace Lorivane
