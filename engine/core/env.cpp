/*
 * Answers questions about settings and changes them by passing each call to the part of the engine
 * that holds the value: renderer, sound, world, animations or sprites. Nothing is stored here, so
 * a setting lasts only as long as its holder. The display calls need the renderer to exist, while
 * the world and the sprite manager may be absent.
 */
#include "engine/core/env.h"

#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "engine/world/sprite/sprite_manager.h"
#include "engine/world/world.h"

namespace Lorivane {

XDisplayMode Env::GetDisplayMode() const
{
    return m_engine.GetRenderer()->GetDisplayMode();
}

QZMULTISAMPLE_TYPE Env::GetCurrentMultiSampleType() const
{
    return m_engine.GetRenderer()->GetCurrentMultiSampleType();
}

void Env::GetAvailableMultiSampleType(std::vector<QZMULTISAMPLE_TYPE>& types) const
{
    m_engine.GetRenderer()->GetAvailableMultiSampleType(types);
}

bool Env::IsSoundInited() const
{
    return m_engine.GetSystemResourceManager()->IsSoundInited();
}

bool Env::EnableRenderDuringLoading(bool enabled)
{
    World* world = m_engine.world();
    if (world)
        world->EnableRenderDuringLoading(enabled);
    // True means that a world took the setting, not that rendering is now enabled.
    return world;
}

bool Env::IsRenderDuringLoading() const
{
    // Without a world the answer is true.
    return !m_engine.world() || m_engine.world()->IsRenderDuringLoading();
}

int Env::GetAniPicGCTime() const
{
    return m_engine.GetAniPicGCTime();
}

void Env::SetAniPicGCTime(int milliseconds)
{
    m_engine.SetAniPicGCTime(milliseconds);
}

int Env::GetAniXapGCTime() const
{
    return m_engine.GetAniXapGCTime();
}

void Env::SetAniXapGCTime(int milliseconds)
{
    m_engine.SetAniXapGCTime(milliseconds);
}

unsigned char Env::GetActionSoundType(const std::wstring& action) const
{
    SpriteManager* sprites = m_engine.GetSpriteManager();
    return sprites ? sprites->actionSoundTypes[action] : 0;
}

void Env::SetActionSoundType(const std::wstring& action, unsigned char type)
{
    // Without a sprite manager the type is dropped, and GetActionSoundType() answers 0.
    if (SpriteManager* sprites = m_engine.GetSpriteManager())
        sprites->actionSoundTypes[action] = type;
}

} // namespace Lorivane
