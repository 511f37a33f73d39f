#pragma once

#include "game/scene/objects/characters/character.h"
#include "game/scene/objects/npcs/pet.h"
#include "protocol/move_records.h"

#include <optional>

namespace game {

/// A role that comes into view, with all the layers of its record decoded.
struct RoleInView {
    /// Throws `GNET::Marshal::Exception` for a malformed one.
    explicit RoleInView(const kestal::gsp::move::RoleBasic& sent);

    stCharacterData data;
    ComponentMap components;
    /// As tables write colours; 0 for none.
    uint32_t weaponColour = 0;
    std::optional<stMapPetData> pet;
    std::optional<kestal::gsp::move::HorseOctets> horse;
    bool showsHorse = true;

private:
    void takeExtra(int kind, GNET::OctetsStream value);
};

/// The kind 1 is the colouring that the pet's row names.
uint32_t shownPetTint(int baseId, int colourKind);

// These also keep the colour for the player's previews.
void dyeHair(CCharacter& character, int dye);
void dyeClothes(CCharacter& character, int dye);
void tintWeapon(CCharacter& character, uint32_t colour);

} // namespace game
