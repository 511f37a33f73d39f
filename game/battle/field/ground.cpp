// What a battle is fought on and under.

#include "app/frame/application.h"
#include "config/battle.h"
#include "engine/world/iworld.h"
#include "game/battle/field/field.h"
#include "game/battle/field/world_effects.h"
#include "game/scene/objects/surroundings.h"

#include <algorithm>
#include <utility>

using namespace Lorivane;

// Gives no handle back, so an effect started here cannot be taken away through remove. Without a
// world, or with an empty path, nothing is played.
void battle_ground::playOnce(const std::wstring& effect, QZEFFECT_LAYER layer, CPOINT point, bool async)
{
    constexpr uint8_t kBattleSound = 2;

    if (IWorld* world = surroundings::world(); world && !effect.empty())
        world->PlayEffect(effect, layer, point.x, point.y, 1, async, kBattleSound);
}

// Gives an empty handle when there is no world or no path, which remove accepts as nothing to do.
EffectHandle battle_ground::lay(const std::wstring& effect, QZEFFECT_LAYER layer, CPOINT point, bool async)
{
    IWorld* world = surroundings::world();
    return world && !effect.empty() ? world->SetEffect(effect, layer, point.x, point.y, async) : EffectHandle();
}

void battle_ground::remove(EffectHandle& effect)
{
    // The caller's handle is emptied first, so a second call finds nothing, and it is cleared even
    // when the world is already gone.
    if (IEffect* laid = std::exchange(effect, {}).get(); laid && surroundings::world())
        surroundings::world()->RemoveEffect(laid);
}

CPOINT battle_ground::fromSmallScreen(CPOINT point)
{
    constexpr int kWideDisplayMode = 1;
    constexpr CPOINT kWideDisplayMargin{112, 84};
    const CRECT view = surroundings::viewport();
    // With the view's corner at (1000, 500), the point (10, 20) becomes (1010, 520), and (1122,
    // 604) in the wide mode.
    return CPOINT(view.left, view.top) + point + (GetDisPlayMode() == kWideDisplayMode ? kWideDisplayMargin : CPOINT());
}

CPOINT battle_ground::insideMap(CPOINT point)
{
    const IWorld* world = surroundings::world();
    if (CPOINT size; world && world->hasMap() && world->GetMapSize(size))
        point = {std::min(point.x, size.x - 1), std::min(point.y, size.y - 1)};
    // On a map 2000 pixels wide, an x of 2500 becomes 1999 and one of -5 becomes 1. Without a map
    // only this lower bound applies.
    return {std::max(point.x, 1), std::max(point.y, 1)};
}

void BattleField::showGround(const std::wstring& picture, bool filling)
{
    IWorld* world = surroundings::world();
    const int loaded = world && !picture.empty() ? world->LoadWarBackgound(picture) : 0;
    // A picture that fails to load leaves the old ground in place. The same handle again must also
    // stop here, because ResetBattleGround would free the very picture that is to be shown.
    if (loaded == 0 || loaded == m_groundPicture)
        return;
    ResetBattleGround();
    m_groundPicture = loaded;
    world->SetWarBackground(loaded, filling ? QZWBT_FILLING : QZWBT_CENTRED);
}

void BattleField::ResetBattleGround()
{
    if (const int picture = std::exchange(m_groundPicture, 0); picture != 0 && surroundings::world())
        surroundings::world()->FreeWarBackgroundHandle(picture);
}

void BattleField::SetBattleEnvironmentID(int environment)
{
    m_environment = environment;
    // The old effect must go before the handle is overwritten, as the field has no other hold on
    // it.
    battle_ground::remove(m_environmentEffect);
    const auto& row = kestal::gsp::battle::GetCBattleEnvironmentTableInstance().getRecorder(environment);
    m_environmentEffect = battle_ground::lay(row.battleeffect, QZEL_BATTLE_HEIGHT, GetBattleCenter(), true);
}

int BattleField::GetBattleEnvironmentDemoEffectID() const
{
    return kestal::gsp::battle::GetCBattleEnvironmentTableInstance().getRecorder(m_environment).effectentry;
}
