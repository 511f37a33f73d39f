#pragma once

#include "base/life.h"
#include "engine/base/direction.h"
#include "engine/effect/effect_handle.h"
#include "game/scene/objects/actions.h"
#include "game/scene/objects/looks.h"

/// A model drawn on the screen instead of in the world, as dialogs show characters and pets. To put one into a
/// window, see "game/ui/sprites/window_sprites.h". With a shape that has no row it shows nothing. GL thread only.
class CUISprite : public base::Life {
public:
    using CPOINT = Lorivane::CPOINT;

    explicit CUISprite(int shapeId, bool shadow = false, bool riding = false);
    CUISprite(const CUISprite&) = delete;
    virtual ~CUISprite();

    /// Takes off all that it wears.
    void SetModel(int shapeId, bool = false);
    int GetModelID() const { return m_modelId; }
    /// Back to the model's plain looks, facing down.
    void SetUISpriteComponentByShapeID(int shapeId);
    void RenderUISprite();

    /// Of its feet.
    void SetUILocation(CPOINT location);
    CPOINT GetUILocation() const { return m_location; }
    void SetUIDirection(Lorivane::QZDIRECTION direction);
    void SetUIDirection(CPOINT towards);
    void SetUIRotationSpeed(float timePerHalfTurn);
    void SetUIScale(float scale);
    void SetUISpriteComponentColor(int layer, Lorivane::QZCOLOR dye);

    /// For a player's model with its weapon's prefix.
    std::wstring GetActionName(enumActionType action) const;
    const std::wstring& GetComponentActionName(enumActionType action) const;
    void SetDefaultAction(enumActionType action);
    void PlayAction(enumActionType action, float = 1);

    /// The id 0 takes a weapon off, and nothing else.
    void SetSpriteComponent(eSceneComponent component, int id);
    void DeleteComponent(eSceneComponent component);
    void UpdateSpriteComponent(const ComponentMap& components);
    void ResetSpriteComponent() { UpdateSpriteComponent(m_components); }
    /// Also takes off what `components` doesn't name.
    void RefreshSpriteComponent(const ComponentMap& components);
    /// Wears what the player does, without the mount.
    void RefreshSpriteWeaponStatus();
    /// Takes the weapon off until a reset.
    void ClearSpriteComponent();
    void RemoveSpriteComponent();

    // `flags` are `Lorivane::SpriteEffectFlag`s. No model has sockets: the effects bound to one don't show.
    void PlayUISpriteEffect(const std::wstring& path, int loops, unsigned flags);
    void PlayUISprite3DEffect(const std::wstring& path, const std::wstring& socket, int = 1, bool async = true);
    Lorivane::IEffect* SetEngineSpriteDurativeEffect(const std::wstring& path, bool underneath, unsigned flags = 0);
    Lorivane::IEffect* SetEngineSpriteDurative3DEffect(const std::wstring& path, const std::wstring& socket,
                                                       bool async);
    void RemoveEngineSpriteDurativeEffect(Lorivane::IEffect* effect);

    // Scripts call these; they have no effect.
    void SetRandomAction() {}
    void AddUISpriteShadow() {}
    void UpdatePetEffect() {}
    void ClearPetEffect() {}
    void SetUISpriteHairComponentWithHat() {}

private:
    bool takeModel(int shapeId);
    std::wstring weaponPrefix() const;

    int m_modelId = 0;
    unsigned m_body = 0;
    CPOINT m_location;
    ComponentMap m_components;
    bool m_isRiding;
};
