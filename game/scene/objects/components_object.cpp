/*
 * Records what a figure wears and shows the part of it that a sprite can carry. m_components holds
 * the ids, and m_modelId decides whether a change reaches the sprite at all: a player's model gets
 * its layers through looks::pieceOf and setLayer, while for other models the ids are just stored.
 * When the model changes to another role type the sprite is replaced, and the stored ids are put
 * on again once the figure is back in its own shape. The names of actions, the type of weapon and
 * the footprints also depend on the current model or sprite.
 */
#include "game/scene/objects/components_object.h"

#include "config/game.h"

namespace {

// These creatures jump with the player's action names, though their other actions go by the
// creature's.
constexpr int kLeapingCreatures[] = {6138, 6080};

// One type of weapon counts as another, by who holds it.
constexpr int kSharedWeaponType = 2824;
constexpr int kKidsWeaponType = 2056;
constexpr int kWomensWeaponType = 2312;

} // namespace

// The riding name comes first, but only if there is one, the sprite rides and the action isn't
// eActionRunaway. Otherwise the model decides between the player's and the creature's name.
const std::wstring& CComponentsObject::GetActionName(enumActionType action) const
{
    const ActionNames& names = namesOf(action);
    if (!names.riding.empty() && action != eActionRunaway && GetSprite() && GetSprite()->IsRiding())
        return names.riding;
    const bool leaps = (action == eActionJump || action == eActionJumpSecond) &&
                       (m_modelId == kLeapingCreatures[0] || m_modelId == kLeapingCreatures[1]);
    return looks::isPlayerModel(m_modelId) || leaps ? names.player : names.creature;
}

void CComponentsObject::ChangeSpriteModel(int modelId)
{
    // The test for a player's model is needed because roleTypeOf gives 0 for all others: two
    // different creatures would pass as one role type and keep the wrong sprite.
    const bool sameRoleType =
        looks::isPlayerModel(modelId) && looks::roleTypeOf(modelId) == looks::roleTypeOf(m_modelId);
    if (GetSprite() && (modelId == m_modelId || sameRoleType)) {
        m_modelId = modelId;
        return;
    }
    CSceneObject::ChangeSpriteModel(modelId);
    // After a transformation its own looks are back, and the new model is bare.
    if (looks::isPlayerModel(modelId) && looks::roleTypeOf(modelId) == looks::roleTypeOf(GetShapeID())) {
        ResetSpriteComponent();
        dyeAgain();
    }
}

void CComponentsObject::SetSpriteComponent(eSceneComponent component, int id, bool force)
{
    // What isn't worn counts as 0, so taking off something that isn't there ends here unless
    // `force` is set.
    const auto worn = m_components.find(component);
    if (!force && id == (worn == m_components.end() ? 0 : worn->second))
        return;

    const bool shows = looks::isPlayerModel(m_modelId) && GetSprite();
    if (id == 0) {
        if (shows)
            DeleteComponent(component);
        m_components.erase(component);
        return;
    }
    // A component without a piece, such as a headdress, skips the sprite but is still recorded
    // below.
    if (const auto piece = shows ? looks::pieceOf(component, id) : std::nullopt) {
        setLayer(piece->layer, piece->name);
        // Of the pieces that pieceOf gives, those off the weapon layer are the mount and its
        // colour, which tie the sprite to four directions.
        if (piece->layer != looks::kWeapon)
            GetSprite()->SetOnly4Dir(true);
    }
    m_components[component] = id;
}

// Needs a sprite, which both callers check first. The action is restarted only when the new layer
// turns a walker into a rider or the other way round, and not in battle.
void CComponentsObject::setLayer(int layer, const std::wstring& name)
{
    const bool wasRiding = GetSprite()->IsRiding();
    SetComponent(layer, name);
    if (GetSprite()->IsRiding() == wasRiding || isInBattleLayer())
        return;
    // Until it acts as a rider its mount isn't drawn, and it would hover.
    SetDefaultActionWithoutLogic(eActionStand);
    continueAfterAction();
}

void CComponentsObject::DeleteComponent(eSceneComponent component)
{
    // Only these three components have a layer of their own to empty.
    Lorivane::ISprite* sprite = GetSprite();
    if (!sprite || (component != eSpriteWeapon && component != eSpriteHorse && component != eSpriteHorseColor))
        return;
    setLayer(component == eSpriteWeapon  ? looks::kWeapon
             : component == eSpriteHorse ? looks::kMount
                                         : looks::kMountColour,
             {});
    // A rider who only puts the weapon away still sits on a mount of four directions.
    sprite->SetOnly4Dir(sprite->IsRiding());
    continueAfterAction();
}

void CComponentsObject::UpdateSpriteComponent(const ComponentMap& components)
{
    // Without the copy, ResetSpriteComponent would pass m_components itself: the erasure below
    // would lose the glow, and SetSpriteComponent would change the map during the loop.
    const ComponentMap wanted = components; // they may be its own
    m_components.erase(eSpriteWeaponColor);
    // `force` is needed because the ids may equal the recorded ones while the sprite is new and
    // bare. The glow has no layer and is just noted.
    for (const auto& [component, id] : wanted) {
        if (component == eSpriteWeaponColor)
            m_components[component] = id;
        else
            SetSpriteComponent(static_cast<eSceneComponent>(component), id, true);
    }
}

void CComponentsObject::ResetSpriteComponent()
{
    UpdateSpriteComponent(m_components);
    SetDefaultAction(eActionStand);
}

int CComponentsObject::GetSpriteComponent(eSceneComponent component) const
{
    const auto worn = m_components.find(component);
    return worn == m_components.end() ? -1 : worn->second;
}

void CComponentsObject::ClearSpriteComponentExceptWeapon()
{
    UpdateSpriteComponent({{eSpriteWeapon, looks::defaultWeaponOf(m_modelId)}});
}

void CComponentsObject::ClearShouXiSpriteComponent()
{
    // Runs over a copy, since SetSpriteComponent erases each entry from m_components when given 0.
    for (const auto& [component, id] : ComponentMap(m_components))
        SetSpriteComponent(static_cast<eSceneComponent>(component), 0, true);
    SetComponent(looks::kWeapon, looks::kBaseComponents[looks::kWeapon]);
}

void CComponentsObject::SetWeaponModel(const std::wstring& left, const std::wstring& right)
{
    if (left.empty() && right.empty())
        DeleteComponent(eSpriteWeapon);
}

int CComponentsObject::GetWeaponType() const
{
    return looks::defaultWeaponTypeOf(m_modelId);
}

// A default weapon of kSharedWeaponType answers to the holder's type instead of its own number: in
// a woman's hands 2312 is true and 2824 false.
bool CComponentsObject::IsWeaponType(int type) const
{
    if (!looks::isPlayerModel(m_modelId))
        return false;
    const int held = GetWeaponType();
    if (held == kSharedWeaponType)
        return (IsKid() && type == kKidsWeaponType) || (IsFemale() && type == kWomensWeaponType);
    return held == type;
}

void CComponentsObject::SetArea1Color(int)
{
    SetComponent(looks::kBody, looks::kBaseComponents[looks::kBody]);
}

void CComponentsObject::SetArea2Color(int colour)
{
    SetComponent(looks::kHair, L"Area2", colour == 0 ? QZCOLOR() : QZCOLOR(colour));
}

// The shadow comes back only if a footprint was there to replace it.
void CComponentsObject::endFootprint(EffectHandle& effect)
{
    if (!effect)
        return;
    detachEffect(effect);
    castShadow();
}

// While an effect is attached `footprint` isn't looked at, so changing to another one takes
// endFootprint first.
void CComponentsObject::showFootprint(EffectHandle& effect, int footprint)
{
    if (effect) {
        moveEffect(effect, {});
    } else if (footprint > 0) {
        UpdateShadowInfo(0);
        effect =
            attachEffect(kestal::gsp::game::GetCfootprintTableInstance().getRecorder(footprint).effectpath, kUnderFoot);
    }
}
