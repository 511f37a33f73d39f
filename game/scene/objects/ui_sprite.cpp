/*
 * Drives an engine sprite that is drawn in the user interface, addressed through the handle
 * m_body. Choosing a model creates the body or gives the present one another shape, then dresses
 * it and lets it stand. Worn pieces are recorded in m_components beside what the engine shows, and
 * the refresh methods compare against that record to find a weapon to take off. Action names
 * depend on the model, on riding and on the weapon prefix, so the model must be set before actions
 * are played.
 */
#include "game/scene/objects/ui_sprite.h"

#include "config/item.h"
#include "config/npc.h"
#include "engine/core/engine.h"
#include "engine/world/isprite.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"

using namespace Lorivane;

// A shape id without a row skips the dressing, as there is no new model to dress.
CUISprite::CUISprite(int shapeId, bool, bool riding) : m_isRiding(riding)
{
    if (takeModel(shapeId))
        SetUISpriteComponentByShapeID(shapeId);
}

CUISprite::~CUISprite()
{
    // A script may keep one longer than the engine runs.
    if (IEngine* engine = GetEnginePtr())
        engine->ReleaseEngineSprite(m_body);
}

bool CUISprite::takeModel(int shapeId)
{
    m_modelId = shapeId;
    const auto& shape = kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(shapeId);
    if (shape.id == XMLCONFIG::kNoId)
        return false;
    // An existing body is reused, so the handle stays the same across models.
    if (m_body != 0) {
        GetEngine()->SetEngineSpriteModel(m_body, shape.shape, true);
    } else {
        m_body = GetEngine()->CreateEngineSprite(shape.shape);
        // A new body knows nothing of the place set earlier, so the remembered one is applied
        // again.
        SetUILocation(m_location);
    }
    return true;
}

void CUISprite::SetModel(int shapeId, bool)
{
    // Comes before the new model, so that neither the weapon nor the record of worn pieces carries
    // over, even when the id turns out to have no row.
    RemoveSpriteComponent();
    if (!takeModel(shapeId))
        return;
    SetUIDirection(QZDIR_BOTTOM);
    // Only the body layer is dressed here, whereas the constructor goes through all base
    // components.
    GetEngine()->SetEngineSpriteComponent(m_body, looks::kBody, looks::kBaseComponents[looks::kBody]);
    SetDefaultAction(eActionStand);
}

void CUISprite::SetUISpriteComponentByShapeID(int)
{
    SetUIDirection(QZDIR_BOTTOM);
    for (int layer = 0; layer < std::ssize(looks::kBaseComponents); ++layer)
        GetEngine()->SetEngineSpriteComponent(m_body, layer, looks::kBaseComponents[layer]);
    // Done after the loop, so that no base component can overwrite it.
    if (GetEngine()->IsRideSprite(m_body))
        GetEngine()->SetEngineSpriteComponent(m_body, looks::kWeapon, L"colouronly");
    SetDefaultAction(eActionStand);
}

void CUISprite::RenderUISprite()
{
    GetEngine()->RendererEngineSprite(m_body);
}

void CUISprite::SetUILocation(CPOINT location)
{
    m_location = location;
    GetEngine()->SetEngineSpriteLoc(m_body, location);
}

void CUISprite::SetUIDirection(QZDIRECTION direction)
{
    GetEngine()->SetEngineSpriteDirection(m_body, direction);
}

void CUISprite::SetUIDirection(CPOINT towards)
{
    GetEngine()->SetEngineSpriteDirection(m_body, towards);
}

void CUISprite::SetUIRotationSpeed(float timePerHalfTurn)
{
    GetEngine()->SetEngineSpriteRotationTimePerPI(m_body, timePerHalfTurn);
}

void CUISprite::SetUIScale(float scale)
{
    GetEngine()->SetEngineSpriteScale(m_body, scale);
}

void CUISprite::SetUISpriteComponentColor(int layer, QZCOLOR dye)
{
    GetEngine()->SetEngineSpriteComponentColor(m_body, layer, dye);
}

const std::wstring& CUISprite::GetComponentActionName(enumActionType action) const
{
    const ActionNames& names = namesOf(action);
    // A rider falls back to the preview name for an action that has no riding name.
    return m_isRiding && !names.riding.empty() ? names.riding : names.preview;
}

std::wstring CUISprite::weaponPrefix() const
{
    const auto& type =
        kestal::gsp::item::GetCItemTypeTableInstance().getRecorder(looks::defaultWeaponTypeOf(m_modelId));
    // A prefix from the item table wins; the model decides only when that is empty. Male is tested
    // before kid, and whatever is neither gets the last one.
    if (!type.weapon.empty())
        return type.weapon;
    return looks::isMale(m_modelId) ? L"dao_" : looks::isKid(m_modelId) ? L"jiguan_" : L"san_";
}

std::wstring CUISprite::GetActionName(enumActionType action) const
{
    const std::wstring& name = GetComponentActionName(action);
    // Only players' models have a prefix, and riding or empty names stay bare. A male model
    // without a prefix in the table turns a preview name "x" into "dao_x". The names are compared
    // by value, so a preview name equal to the riding one stays bare too.
    const bool isArmed = looks::isPlayerModel(m_modelId) && !name.empty() && name != namesOf(action).riding;
    return isArmed ? weaponPrefix() + name : name;
}

void CUISprite::SetDefaultAction(enumActionType action)
{
    // Takes the name without the weapon prefix, unlike PlayAction.
    GetEngine()->SetEngineSpriteDefaultAction(m_body, GetComponentActionName(action));
}

void CUISprite::PlayAction(enumActionType action, float)
{
    GetEngine()->SetEngineSpriteAction(m_body, GetActionName(action));
}

void CUISprite::SetSpriteComponent(eSceneComponent component, int id)
{
    // An id of 0 means taking the piece off, which has an effect for the weapon alone.
    if (id == 0)
        return DeleteComponent(component);
    if (const auto piece = looks::isPlayerModel(m_modelId) ? looks::pieceOf(component, id) : std::nullopt)
        GetEngine()->SetEngineSpriteComponent(m_body, piece->layer, piece->name);
    // Recorded even when no piece was found or the model is not a player's, so the record holds
    // what was asked for, not just what shows.
    m_components[component] = id;
    // The prefix belongs to the armed stance, so a weapon changes the standing action as well.
    if (component == eSpriteWeapon)
        GetEngine()->SetEngineSpriteDefaultAction(m_body, GetActionName(eActionStand));
}

void CUISprite::DeleteComponent(eSceneComponent component)
{
    // Other pieces cannot be taken off singly: they keep both their look and their record until
    // something replaces them.
    if (component != eSpriteWeapon)
        return;
    ClearSpriteComponent();
    m_components.erase(eSpriteWeapon); // or a reset would bring it back
}

void CUISprite::ClearSpriteComponent()
{
    GetEngine()->SetEngineSpriteComponent(m_body, looks::kWeapon, {});
}

void CUISprite::UpdateSpriteComponent(const ComponentMap& components)
{
    // Setting a piece writes to m_components, and an id of 0 for the weapon erases from it, which
    // would invalidate the loop over that same map.
    const ComponentMap wanted = components; // they may be its own
    for (const auto& [component, id] : wanted)
        SetSpriteComponent(static_cast<eSceneComponent>(component), id);
    // Comes last, so this name without a prefix replaces the standing action that a weapon has set
    // in the loop.
    SetDefaultAction(eActionStand);
}

void CUISprite::RefreshSpriteComponent(const ComponentMap& components)
{
    // The update below only visits pieces that are in the new map, so a weapon missing from it
    // must be taken off first. With a weapon and clothes recorded and only clothes given, the
    // weapon goes; a missing piece of another kind stays.
    if (m_components.contains(eSpriteWeapon) && !components.contains(eSpriteWeapon))
        DeleteComponent(eSpriteWeapon);
    UpdateSpriteComponent(components);
}

void CUISprite::RefreshSpriteWeaponStatus()
{
    if (!GetMainCharacter())
        return;
    // A copy, so that erasing the mount and its colour leaves the hero's own components alone. The
    // sprite then wears what the hero wears, but without the horse.
    ComponentMap worn = GetMainCharacter()->components();
    worn.erase(eSpriteHorse);
    worn.erase(eSpriteHorseColor);
    RefreshSpriteComponent(worn);
}

void CUISprite::RemoveSpriteComponent()
{
    // Empties the weapon layer only. The other layers keep their look until they are set again,
    // although the record of them is cleared.
    ClearSpriteComponent();
    m_components.clear();
}

void CUISprite::PlayUISpriteEffect(const std::wstring& path, int loops, unsigned flags)
{
    GetEngine()->PlayEngineSpriteEffect(m_body, path, 0, 0, loops, flags, 0);
}

void CUISprite::PlayUISprite3DEffect(const std::wstring& path, const std::wstring& socket, int, bool async)
{
    GetEngine()->PlayEngineSpriteEffect(m_body, path, CPOINT(), 1, socket, async);
}

IEffect* CUISprite::SetEngineSpriteDurativeEffect(const std::wstring& path, bool underneath, unsigned flags)
{
    // The flag is added to the caller's own flags, which stay in force.
    return GetEngine()->SetEngineSpriteDurativeEffect(m_body, path, {}, underneath ? flags | EffectUnderneath : flags);
}

IEffect* CUISprite::SetEngineSpriteDurative3DEffect(const std::wstring& path, const std::wstring& socket, bool async)
{
    return GetEngine()->SetEngineSpriteDurativeEffect(m_body, path, {}, socket, async);
}

void CUISprite::RemoveEngineSpriteDurativeEffect(IEffect* effect)
{
    GetEngine()->RemoveEngineSpriteDurativeEffect(m_body, effect);
}
