/*
 * Keeps the sprites that are drawn outside the world and carries out operations on them by id.
 * Each sprite sits in one of two maps: free, or attached to a host. Attaching and detaching move
 * its entry between the two under the same id. Drawing, placing and turning look among the free
 * sprites only, while model, action and effect calls reach attached ones too. The update walks
 * just the free map, since a host takes care of its riders. Making a sprite and finishing its
 * drawing are left to the derived class.
 */
#include "engine/core/engine_sprites.h"

#include "base/survive.h"
#include "engine/world/isprite.h"

#include <utility>

namespace Lorivane {
namespace {

// Accepts null, so the result of a lookup can be passed in unchecked.
bool hasSkeleton(const ISprite* sprite)
{
    return sprite && sprite->GetType() == ISprite::kSkeletalType;
}

} // namespace

EngineSprites::EngineSprites() = default;
EngineSprites::~EngineSprites() = default;

// Null for an unknown id and also for an attached rider, which is how the operations built on it
// leave riders to their host.
ISprite* EngineSprites::findFree(Id id) const
{
    const auto found = m_free.find(id);
    return found == m_free.end() ? nullptr : found->second.get();
}

// An id is never in both maps, so the order of the two lookups doesn't affect the result.
ISprite* EngineSprites::findAny(Id id) const
{
    const auto found = m_attached.find(id);
    return found == m_attached.end() ? findFree(id) : found->second.get();
}

EngineSprites::Id EngineSprites::CreateEngineSprite(const std::wstring& modelName)
{
    std::unique_ptr<ISprite> sprite = newSprite(modelName);
    if (!sprite)
        return 0;
    sprite->SetScreenCoord(true);
    sprite->EnableShadow(false);
    // The id is taken only once the sprite exists, so a failed creation uses none. The first one
    // is 1, which leaves 0 to mean failure.
    m_free[++m_lastId] = std::move(sprite);
    // Has to follow the insertion, because it finds the sprite by its id. It does nothing for a
    // sprite without a skeleton.
    SetEngineSpriteIncline(m_lastId, 0);
    return m_lastId;
}

// An attached rider isn't found here and stays; it has to be detached before it can be released.
// The extracted entry dies at the end of the statement, when a listener that calls back no longer
// finds the id.
void EngineSprites::ReleaseEngineSprite(Id id)
{
    // Out of the map first: the sprite's effects tell their listeners as they die.
    m_free.extract(id);
}

void EngineSprites::RendererEngineSprite(Id id)
{
    if (ISprite* sprite = findFree(id)) {
        sprite->Render(nullptr);
        afterSpriteDrawn();
    }
}

bool EngineSprites::IsRideSprite(Id id) const
{
    const ISprite* sprite = findFree(id);
    return sprite && sprite->IsRiding();
}

void EngineSprites::SetEngineSpriteLoc(Id id, const CPOINT& location)
{
    if (ISprite* sprite = findFree(id))
        sprite->SetLocation(location);
}

void EngineSprites::SetEngineSpriteDirection(Id id, QZDIRECTION direction)
{
    if (ISprite* sprite = findFree(id))
        sprite->SetDirection(direction);
}

void EngineSprites::SetEngineSpriteDirection(Id id, const CPOINT& towards)
{
    if (ISprite* sprite = findFree(id))
        sprite->SetDirection(towards.x, towards.y);
}

void EngineSprites::SetEngineSpriteRotationTimePerPI(Id id, float time)
{
    if (ISprite* sprite = findFree(id))
        sprite->SetAutoRotationTimePerPI(time);
}

void EngineSprites::SetEngineSpriteIncline(Id id, float incline)
{
    if (ISprite* sprite = findFree(id); hasSkeleton(sprite))
        sprite->SetSpriteIncline(incline);
}

void EngineSprites::EnableEngineSpriteShadow(Id id, bool enabled)
{
    if (ISprite* sprite = findFree(id))
        sprite->EnableShadow(enabled);
}

// Both sprites must be free, different and skeletal, so a rider already attached can't become a
// host or ride a second one until it is detached. Two unknown ids are both null and fail the first
// test.
bool EngineSprites::AttachSprite(Id host, Id rider, const std::wstring& hostSocket, const std::wstring& riderSocket,
                                 const QZVECTOR3& offset)
{
    ISprite* carrier = findFree(host);
    ISprite* carried = findFree(rider);
    if (carrier == carried || !hasSkeleton(carrier) || !hasSkeleton(carried) ||
        !carrier->AttachSprite(hostSocket, riderSocket, carried, offset))
        return false;
    // Done only after the carrier has accepted, so a refusal leaves both sprites free. With host 1
    // and rider 2, the free map then holds 1 and the attached map 2; the sprite object itself
    // stays where it is.
    m_attached.insert(m_free.extract(rider));
    return true;
}

// The rider must be in the attached map and the host in the free one. A host that has itself been
// attached to another sprite must therefore be detached before its own riders can be.
bool EngineSprites::DetachSprite(Id host, Id rider)
{
    ISprite* carrier = findFree(host);
    ISprite* carried = m_attached.contains(rider) ? findAny(rider) : nullptr;
    if (!hasSkeleton(carrier) || !hasSkeleton(carried) || !carrier->DetachSprite(carried))
        return false;
    m_free.insert(m_attached.extract(rider));
    return true;
}

void EngineSprites::SetEngineSpriteModel(Id id, const std::wstring& modelName, bool async)
{
    if (ISprite* sprite = findAny(id))
        sprite->SetModel(modelName, async);
}

void EngineSprites::SetEngineSpriteScale(Id id, float scale)
{
    if (ISprite* sprite = findAny(id))
        sprite->SetScale(scale);
}

void EngineSprites::SetEngineSpriteComponent(Id id, int slot, const std::wstring& name, QZCOLOR color)
{
    if (ISprite* sprite = findAny(id))
        sprite->SetComponent(slot, name, color);
}

void EngineSprites::SetEngineSpriteComponentColor(Id id, int slot, QZCOLOR color)
{
    if (ISprite* sprite = findAny(id))
        sprite->SetComponentColor(slot, color);
}

void EngineSprites::SetEngineSpriteAction(Id id, const std::wstring& action)
{
    if (ISprite* sprite = findAny(id))
        sprite->PlayAction(action);
}

void EngineSprites::SetEngineSpriteDefaultAction(Id id, const std::wstring& action)
{
    if (ISprite* sprite = findAny(id)) {
        // Reads the old default, so it must run before the new one is set; otherwise the new
        // action would be released and the old one would stay held.
        sprite->ReleaseAction(sprite->GetDefaultAction());
        sprite->HoldAction(action);
        sprite->SetDefaultAction(action);
    }
}

IEffect* EngineSprites::SetEngineSpriteDurativeEffect(Id id, const std::wstring& name, const CPOINT& offset,
                                                      unsigned flags)
{
    ISprite* sprite = findAny(id);
    // The caller gets a plain pointer without ownership, which serves to name the effect in
    // RemoveEngineSpriteDurativeEffect().
    return sprite ? sprite->SetDurativeEffect(name, offset, flags).get() : nullptr;
}

IEffect* EngineSprites::SetEngineSpriteDurativeEffect(Id id, const std::wstring& name, const CPOINT& offset,
                                                      const std::wstring& socket, bool async)
{
    ISprite* sprite = findAny(id);
    return sprite ? sprite->SetDurativeEffect(name, offset, socket, async).get() : nullptr;
}

void EngineSprites::RemoveEngineSpriteDurativeEffect(Id id, IEffect* effect)
{
    if (ISprite* sprite = findAny(id))
        sprite->RemoveDurativeEffect(effect);
}

void EngineSprites::PlayEngineSpriteEffect(Id id, const std::wstring& name, int x, int y, int loops, unsigned flags,
                                           unsigned char soundType)
{
    if (ISprite* sprite = findAny(id))
        sprite->PlayEffect(name, x, y, loops, flags, soundType);
}

void EngineSprites::PlayEngineSpriteEffect(Id id, const std::wstring& name, const CPOINT& offset, int loops,
                                           const std::wstring& socket, bool async)
{
    if (ISprite* sprite = findAny(id))
        sprite->PlayEffect(name, offset, loops, socket, async);
}

bool EngineSprites::GetEngineSpriteSocketPos(Id id, const std::wstring& socket, CPOINT& position) const
{
    const ISprite* sprite = findAny(id);
    // For an unknown id the position is left as it was.
    return sprite && sprite->GetSocketPos(socket, position);
}

int EngineSprites::GetEngineSpriteBubbleItemOffset(Id id) const
{
    const ISprite* sprite = findAny(id);
    return sprite ? sprite->GetBubbleItemOffset() : 0;
}

void EngineSprites::updateEngineSprites(unsigned delta)
{
    // A sprite reports to the game in the middle of its update, and the game may release it or any other.
    for (auto next = m_free.begin(); next != m_free.end();) {
        // Copies the shared pointer along with the id, so the sprite lives to the end of its turn
        // even if the game releases it meanwhile.
        const auto [id, kept] = *next;
        ISprite& sprite = *kept;
        const auto update = [&] {
            sprite.Update(delta);
            sprite.UpdateAction(delta);
        };
        // Each sprite is guarded on its own, so a failure in one doesn't cost the later ones their
        // update.
        base::survive(update, typeid(sprite));
        // Searches again by id, because the old iterator may point to an erased entry. With
        // sprites 1, 3 and 5, if the update of 3 releases both 3 and 5 and creates 6, the next one
        // is 6. A sprite created during the walk has the highest id and so is still updated in
        // this pass.
        next = m_free.upper_bound(id);
    }
}

void EngineSprites::releaseEngineSprites()
{
    // The map is already empty when the old sprites die, so a listener that calls back can't reach
    // one half destroyed. The last id isn't reset, so old ids don't come to mean new sprites.
    std::exchange(m_free, {});
    std::exchange(m_attached, {});
}

void EngineSprites::countEngineSprites(std::map<std::wstring, int>& counts) const
{
    // Attached riders are left out, in keeping with engineSpriteCount().
    for (const auto& [id, sprite] : m_free)
        ++counts[sprite->GetModelName()];
}

} // namespace Lorivane
