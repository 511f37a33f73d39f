// What the engine offers the game and its managers. Each answers for a manager that isn't there yet, or no more.

#include "engine/core/engine.h"

#include "base/survive.h"
#include "engine/anim/ani_manager.h"
#include "engine/core/adapter.h"
#include "engine/core/env.h"
#include "engine/core/screen_effects.h"
#include "engine/io/file_io_manager.h"
#include "engine/particle/iparticle_manager.h"
#include "engine/render/renderer.h"
#include "engine/world/sprite/sprite.h"
#include "engine/world/world.h"

namespace Lorivane {

IFileIO* Engine::GetFileIO()
{
    return m_fileIO.get();
}

ConfigManager* Engine::GetConfigManager()
{
    return m_env.get();
}

int Engine::GetScreenWidth() const
{
    // The logical width, which doesn't change with the size of the picture on the display.
    return m_adapter ? m_adapter->get_logic_w() : 0;
}

int Engine::GetScreenHeight() const
{
    return m_adapter ? m_adapter->get_logic_h() : 0;
}

size_t Engine::GetQueueOfIOTaskSize() const
{
    return m_fileIO ? m_fileIO->finishedReadCount() : 0;
}

bool Engine::ScheduleTimer(ITimer* timer, int period)
{
    constexpr int kShortestPeriod = 50, kLongestPeriod = 3'600'000;

    // Both limits are themselves accepted: 50 passes and 49 is refused. A refused timer is not
    // touched.
    if (!timer || period < kShortestPeriod || period > kLongestPeriod)
        return false;
    timer->schedule(m_timers, period);
    return true;
}

void Engine::OnTimer(int now)
{
    constexpr unsigned kCallsPerStatistic = 4;

    if (m_world)
        m_world->OnTimer(now);
    // The counter goes up even without file IO, because it is tested first. The load counters are
    // cleared on calls 4, 8, 12 and so on, so they cover at most four calls.
    if (++m_housekeepings % kCallsPerStatistic == 0 && m_fileIO)
        m_fileIO->loadCounters = {};
}

// The world

IWorld* Engine::GetWorld() const
{
    return world();
}

int Engine::GetGameTime() const
{
    return m_world ? m_world->GetGameTime() : 0;
}

CRECT Engine::GetViewport() const
{
    return m_world ? m_world->GetViewport() : CRECT();
}

float Engine::GetWorldScale() const
{
    // Without a world the scale is 1, so multiplying or dividing by it changes nothing.
    return m_world ? m_world->GetScale() : 1;
}

bool Engine::GetLightPos(CPOINT& position) const
{
    // Without a world the position keeps whatever the caller had in it.
    return m_world && m_world->GetLightPos(position);
}

// The depth is written in every case. Without a world, or with wading switched off, each point
// answers true with depth 0, even one off the map; only the world's own lookup can answer false.
bool Engine::GetWaterDepth(const CPOINT& point, unsigned& depth) const
{
    depth = 0;
    return !m_world || !m_env->IsEnableWade() || m_world->GetWaterDepth(point, depth);
}

void Engine::GetSpriteShadowParam(float& first, float& second) const
{
    // Without a world both values stay as the caller set them, so they should hold usable defaults
    // beforehand.
    if (m_world)
        m_world->GetSpriteShadowParam(first, second);
}

// Draws the world into a new render target and returns its handle, or 0 while there is no world or
// its map isn't full. The target has the size of the picture in display pixels, not in logical
// units.
int Engine::CaptureWorld()
{
    if (!m_world || !m_world->IsMapFull())
        return 0;
    // A 32-bit display gets 8 bits for each channel, any other display 4.
    const bool fullColor = m_renderer->GetDisplayMode().bitsPerPixel == 32;
    const PictureHandle target = m_renderer->CreateRenderTarget(m_adapter->get_display_w(), m_adapter->get_display_h(),
                                                                fullColor ? QZTEXFMT_A8R8G8B8 : QZTEXFMT_A4R4G4B4);
    if (m_renderer->PushRenderTarget(target)) {
        // The drawing is guarded so that a failure in it doesn't skip the pop below, which would
        // leave later drawing going into this target. The pop belongs to a successful push only.
        base::survive([this] {
            m_world->RenderCaptureWorld();
            m_renderer->makeOpaque();
        });
        m_renderer->PopRenderTarget();
    }
    return target;
}

// Sprites

std::unique_ptr<ISprite> Engine::newSprite(const std::wstring& modelName)
{
    // The null makes CreateEngineSprite() answer 0 without using up an id.
    return m_spriteManager ? std::make_unique<Sprite>(this, modelName) : nullptr;
}

void Engine::afterSpriteDrawn()
{
    // Pictures still waiting in the renderer are drawn now, so the sprite comes before whatever
    // the caller draws next.
    m_renderer->FlushDrawPicture();
}

void Engine::UpdateSpriteAction(unsigned delta)
{
    if (m_world)
        m_world->UpdateSpriteAction(delta);
    updateEngineSprites(delta);
}

int Engine::GetAllSpriteCount() const
{
    // Riders attached to an engine sprite are not in the engine's share of this count.
    return engineSpriteCount() + (m_world ? m_world->GetAllSpriteCount() : 0);
}

void Engine::GetAllSpriteDetail(std::map<std::wstring, int>& countsByModel) const
{
    // Cleared once, here, because the engine's sprites and then the world's are added to the same
    // map.
    countsByModel.clear();
    countEngineSprites(countsByModel);
    if (m_world)
        m_world->GetAllSpriteDetail(countsByModel);
}

// Effects

IEffect* Engine::CreateEffect(const std::wstring& name, bool async)
{
    return m_screenEffects ? m_screenEffects->create(name, async) : nullptr;
}

void Engine::DrawEffect(IEffect* effect)
{
    if (m_screenEffects)
        m_screenEffects->draw(effect);
}

void Engine::ReleaseEffect(IEffect* effect)
{
    if (m_screenEffects)
        m_screenEffects->release(effect);
}

void Engine::HoldEffect(const std::wstring& name)
{
    if (m_screenEffects)
        m_screenEffects->hold(name);
}

// The counterpart of HoldEffect(), by name; the overload taking a pointer gives back a single
// effect from CreateEffect().
void Engine::ReleaseEffect(const std::wstring& name)
{
    if (m_screenEffects)
        m_screenEffects->letGo(name);
}

bool Engine::EnableParticle(bool enabled)
{
    IParticleManager* particles = m_renderer ? m_renderer->GetParticleManager() : nullptr;
    if (particles)
        particles->SetEnabled(enabled);
    // Tells whether there was a particle manager to set, not whether particles are now on:
    // switching them off also answers true.
    return particles;
}

// Animations

void Engine::GCNow()
{
    if (m_animations)
        m_animations->GarbageCollectionAll();
}

void Engine::setGCCooldown(int milliseconds)
{
    if (m_animations)
        m_animations->gcCooldown = milliseconds;
}

void Engine::SetAniPicGCTime(int milliseconds)
{
    // Without an animation manager the value is not kept for later, and the getter answers 0.
    if (m_animations)
        m_animations->picGCTime = milliseconds;
}

int Engine::GetAniPicGCTime() const
{
    return m_animations ? m_animations->picGCTime : 0;
}

void Engine::SetAniXapGCTime(int milliseconds)
{
    if (m_animations)
        m_animations->xapGCTime = milliseconds;
}

int Engine::GetAniXapGCTime() const
{
    return m_animations ? m_animations->xapGCTime : 0;
}

} // namespace Lorivane
