#pragma once

#include "game/scene/objects/looks.h"
#include "game/scene/objects/scene_object.h"

/// A figure that can wear equipment. Weapons and mounts are layers of a player's model; flat sprites carry no other
/// sprites, so dresses and weapon glows are only kept.
class CComponentsObject : public CSceneObject {
public:
    using CSceneObject::CSceneObject;

    const std::wstring& GetActionName(enumActionType action) const override;
    /// Keeps the sprite as it is among the models of one role type.
    void ChangeSpriteModel(int modelId) override;

    /// The id 0 takes it off.
    void SetSpriteComponent(eSceneComponent component, int id, bool force = false);
    /// What `components` doesn't name stays on, but for the weapon's glow.
    void UpdateSpriteComponent(const ComponentMap& components);
    /// Puts on again all that it wears.
    void ResetSpriteComponent();
    /// Takes it off the sprite alone.
    void DeleteComponent(eSceneComponent component);
    /// -1 for none.
    int GetSpriteComponent(eSceneComponent component) const;
    const ComponentMap& components() const { return m_components; }
    /// Takes off all that it wears.
    void ClearShouXiSpriteComponent();
    /// Gives it its role's default weapon.
    void ClearSpriteComponentExceptWeapon();
    /// Without any model the weapon is taken off; models cannot be attached.
    void SetWeaponModel(const std::wstring& left, const std::wstring& right);

    // Both go by the default weapon of a player's model.
    bool IsWeaponType(int type) const;
    int GetWeaponType() const;

    // The colour areas of NPCs, pets and monsters. Every choice for the first one leaves the body untinted.
    void SetArea1Color(int choice);
    void SetArea2Color(int colour);

protected:
    /// Footprints take the place of the shadow. `effect` is made, or put back under the feet.
    void showFootprint(EffectHandle& effect, int footprint);
    void endFootprint(EffectHandle& effect);

private:
    void setLayer(int layer, const std::wstring& name);

    ComponentMap m_components;
};
