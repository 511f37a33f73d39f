// A scene object's sprite, and the effects on it.

#include "app/log/logger.h"
#include "config/npc.h"
#include "config/texts.h"
#include "engine/world/iworld.h"
#include "game/scene/objects/looks.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/objects/surroundings.h"

#include <unordered_map>

using namespace Lorivane;

namespace {

// Indexed by the shadow kind less one: kind 1 is 10154, kind 3 is 10152.
constexpr int kShadowEffects[] = {10154, 10153, 10152};

/// Never destroyed: objects may still end while the program does.
auto& spriteOwners = *new std::unordered_map<const ISelectableObj*, CSceneObject*>;

const kestal::gsp::npc::CNpcShape& shapeOfModel(int modelId)
{
    const auto& shape = kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(modelId);
    // Only logs; the row is still returned, and makeSprite refuses its empty name.
    if (shape.shape.empty())
        app::logError("There is no model for shape " + std::to_string(modelId));
    return shape;
}

constexpr unsigned flagIf(bool on, SpriteEffectFlag flag)
{
    return on ? unsigned{flag} : 0;
}

} // namespace

CSceneObject* CSceneObject::owning(const ISelectableObj* sprite)
{
    const auto found = spriteOwners.find(sprite);
    // An entry may outlast its sprite when the world deletes that by itself; GetSprite() is then
    // null and the entry doesn't count.
    return found != spriteOwners.end() && found->second->GetSprite() ? found->second : nullptr;
}

bool CSceneObject::makeSprite(const std::wstring& modelName, bool highLevel)
{
    // Also saves the old sprite's location in m_place, so the new one appears at the same spot.
    DeleteSpriteModel();
    IWorld* world = surroundings::world();
    // The battle layer takes precedence over the level.
    const QZSPRITE_LAYER layer = isInBattleLayer() ? QZSL_BATTLE : highLevel ? QZSL_UPPER : QZSL_GROUND;
    ISprite* sprite = world && !modelName.empty() ? world->NewSprite(layer, modelName) : nullptr;
    if (sprite) {
        m_sprite = sprite;
        // The plain address stays known after the world has deleted the sprite, so that
        // DeleteSpriteModel can still find the entry. It serves as a key only.
        m_spriteKey = sprite;
        spriteOwners[sprite] = this;
        sprite->SetVisible(IsVisiable());
        // Callers that want another speed must set it after this.
        sprite->SetMoveSpeed(kWalkSpeed);
        sprite->SetActor(m_type == eSceneMovie);
        sprite->SetLocation(m_place);
    }
    // Done even when no sprite came about, so the level and the move mask are remembered.
    SetInHighLevel(highLevel);
    return sprite != nullptr;
}

bool CSceneObject::NewSpriteModel(const std::wstring& modelName, bool highLevel)
{
    if (!makeSprite(modelName, highLevel))
        return false;
    // A model given by name has no row of shapes, so no components or shadow are set here.
    SetDefaultAction(eActionStand);
    return true;
}

bool CSceneObject::NewSpriteModel(int modelId, bool highLevel)
{
    // Kept even if making the sprite fails, for castShadow looks the shadow up by it.
    m_modelId = modelId;
    const auto shape = shapeOfModel(modelId);
    if (!makeSprite(shape.shape, highLevel))
        return false;
    takeShape(shape.dir, shape.shadow);
    return true;
}

void CSceneObject::ChangeSpriteModel(int modelId)
{
    m_modelId = modelId;
    // Without a sprite a new one is made on the level the object is on.
    if (!GetSprite()) {
        NewSpriteModel(modelId, m_highLevel);
        return;
    }
    const auto& shape = shapeOfModel(modelId);
    // The sprite itself stays, so m_spriteKey and its entry in spriteOwners still hold.
    GetSprite()->SetModel(shape.shape);
    takeShape(shape.dir, shape.shadow);
}

void CSceneObject::takeShape(int directions, int shadow)
{
    // Uses the sprite without a test: callers must make sure there is one.
    GetSprite()->SetOnly4Dir(directions == looks::kFourDirections);
    // The position in the list is also the layer number.
    for (int layer = 0; layer < std::ssize(looks::kBaseComponents); ++layer)
        SetComponent(layer, looks::kBaseComponents[layer]);
    UpdateShadowInfo(shadow);
    SetDefaultAction(eActionStand);
}

void CSceneObject::DeleteSpriteModel()
{
    // Must happen while the sprite still exists, since GetLocation reads from it.
    if (GetSprite())
        m_place = GetLocation();
    // The world may have deleted the sprite, and given its address to another object's.
    if (const auto found = spriteOwners.find(m_spriteKey); found != spriteOwners.end() && found->second == this)
        spriteOwners.erase(found);
    // GetSprite() is null if the world has already deleted the sprite, which keeps it from being
    // deleted twice.
    if (IWorld* world = surroundings::world(); world && GetSprite())
        world->DeleteSprite(GetSprite());
    m_sprite = {};
    m_spriteKey = nullptr;
    // Only the handle is dropped, as the sprite that carried the shadow is gone.
    m_shadow = {};
}

void CSceneObject::SetComponent(int layer, const std::wstring& name, QZCOLOR tint)
{
    // Without a sprite the component is lost, unlike a dye, which m_dyes keeps.
    if (ISprite* sprite = GetSprite())
        sprite->SetComponent(layer, name, tint);
}

void CSceneObject::SetPetColor(QZCOLOR dye)
{
    dyeLayer(looks::kBody, dye);
}

void CSceneObject::SetWeaponColor(QZCOLOR dye)
{
    dyeLayer(looks::kWeapon, dye);
}

void CSceneObject::SetHairColor(QZCOLOR dye)
{
    dyeLayer(looks::kHair, dye);
}

void CSceneObject::SetClothesColor(QZCOLOR dye)
{
    dyeLayer(looks::kClothes, dye);
}

void CSceneObject::dyeLayer(int layer, QZCOLOR dye)
{
    // Remembered even without a sprite, so that dyeAgain can apply it later. The layer must be a
    // valid index of m_dyes.
    m_dyes[layer] = dye;
    if (ISprite* sprite = GetSprite())
        sprite->SetComponentColor(layer, dye);
}

void CSceneObject::dyeAgain()
{
    // makeSprite doesn't put the dyes on a new sprite; this does, for all layers.
    for (int layer = 0; layer < std::ssize(m_dyes); ++layer)
        dyeLayer(layer, m_dyes[layer]);
}

void CSceneObject::SetAlpha(uint8_t alpha)
{
    if (ISprite* sprite = GetSprite())
        sprite->SetAlpha(alpha);
}

uint8_t CSceneObject::GetAlpha() const
{
    // Without a sprite this is 0, the same as fully transparent.
    return m_sprite ? m_sprite->GetAlpha() : 0;
}

void CSceneObject::SetScale(float scale)
{
    if (ISprite* sprite = GetSprite())
        sprite->SetScale(scale);
}

float CSceneObject::GetScale() const
{
    return m_sprite ? m_sprite->GetScale() : 0;
}

void CSceneObject::SetHighlight(bool highlight)
{
    // Switching off gets through in any case, switching on only while highlights are enabled.
    if (ISprite* sprite = GetSprite())
        sprite->SetHighlight(highlight && m_highlightEnabled);
}

void CSceneObject::UpdateShadowInfo(int kind)
{
    // The old shadow goes first, so there is at most one. A kind outside 1 to 3, such as 0, thus
    // just removes it.
    detachEffect(m_shadow);
    if (kind >= 1 && kind <= std::ssize(kShadowEffects) && m_type != eSceneBattleIllusion)
        m_shadow = attachEffect(kShadowEffects[kind - 1], kUnderFoot);
}

void CSceneObject::castShadow()
{
    // Finds the kind again from the remembered model.
    UpdateShadowInfo(shapeOfModel(m_modelId).shadow);
}

void CSceneObject::SetShadowScale(float scale)
{
    // The handle gives null when there is no shadow.
    if (IEffect* shadow = m_shadow.get())
        shadow->SetScale(scale);
}

EffectHandle CSceneObject::attachEffect(const std::wstring& path, unsigned flags, CPOINT offset)
{
    // The handle is the means to move or remove the effect later; it is empty when there is no
    // sprite or no path.
    return m_sprite && !path.empty() ? m_sprite->SetDurativeEffect(path, offset, flags) : EffectHandle();
}

EffectHandle CSceneObject::attachEffect(int effectId, unsigned flags, CPOINT offset)
{
    return attachEffect(VARQ_UTILS::GetEffectPath(effectId), flags, offset);
}

void CSceneObject::detachEffect(EffectHandle& effect)
{
    // The handle is emptied first, so detaching again passes null, which RemoveDurativeEffect
    // ignores.
    RemoveDurativeEffect(std::exchange(effect, {}).get());
}

void CSceneObject::moveEffect(const EffectHandle& effect, CPOINT offset)
{
    if (m_sprite && effect)
        m_sprite->ChangeEffectOffset(effect.get(), offset);
}

EffectHandle CSceneObject::SetDurativeEffect(const std::wstring& path, int flags, int x, int y, bool offsetTurns,
                                             bool async, bool unscaled, bool onTop, bool underneath, bool)
{
    // Each switch adds its bit to what `flags` already holds and can't clear one. The last,
    // unnamed argument has no effect.
    const unsigned more = flagIf(offsetTurns, EffectOffsetTurns) | flagIf(async, EffectLoadsInBackground) |
                          flagIf(unscaled, EffectUnscaled) | flagIf(onTop, EffectOnTop) |
                          flagIf(underneath, EffectUnderneath);
    return attachEffect(path, flags | more, {x, y});
}

EffectHandle CSceneObject::SetDurativeEffect(const std::wstring& path, int x, int y, const std::wstring&, bool)
{
    // The two unnamed arguments are ignored, and the effect loads in the background in any case.
    return attachEffect(path, EffectLoadsInBackground, {x, y});
}

void CSceneObject::RemoveDurativeEffect(IEffect* effect)
{
    if (m_sprite && effect)
        m_sprite->RemoveDurativeEffect(effect);
}

void CSceneObject::PlayEffect(const std::wstring& path, int x, int y, int loops, bool offsetTurns, bool unscaled,
                              bool sounds, bool onTop)
{
    // Gives no handle back, so the effect can't be detached through one. `sounds` works in
    // reverse: the flag is set when it is false.
    if (m_sprite && !path.empty())
        m_sprite->PlayEffect(path, x, y, loops,
                             flagIf(offsetTurns, EffectOffsetTurns) | flagIf(unscaled, EffectUnscaled) |
                                 flagIf(!sounds, EffectSilent) | flagIf(onTop, EffectOnTop));
}

void CSceneObject::PlayEffect(const std::wstring& path, bool async, bool sounds, bool followsFrame)
{
    // Plays once, without an offset.
    if (m_sprite && !path.empty())
        m_sprite->PlayEffect(path, 0, 0, 1,
                             flagIf(async, EffectLoadsInBackground) | flagIf(!sounds, EffectSilent) |
                                 flagIf(followsFrame, EffectFollowsFrame));
}

void CSceneObject::Play3DEffect(const std::wstring& path, const std::wstring&, bool, int, int, int)
{
    // Only the path counts; the other arguments are ignored.
    PlayEffect(path, true, true, false);
}
