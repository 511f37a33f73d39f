#pragma once

// How a model and its equipment become the layers of a sprite, in the world and in windows alike.

#include <cstdint>
#include <map>
#include <optional>
#include <string>

/// What the server says that a character wears.
enum eSceneComponent : int {
    eSpriteWeapon = 1,
    eSpriteHeaddress,
    eSpriteBackdress,
    eSpriteFacedress1,
    eSpriteFacedress2,
    eSpriteHorse,
    eSpriteWeaponColor,
    eSpriteFashion,
    eSpriteHorseColor,
};

/// From `eSceneComponent` to the id of what is worn.
using ComponentMap = std::map<char, int>;

namespace looks {

enum Layer : int { kBody, kWeapon, kHair, kClothes, kMount, kMountColour };

/// What every model starts with, on the layers from `kBody` on.
inline const std::wstring kBaseComponents[] = {L"bodyonly", L"weapononly", L"haironly", L"clothonly"};
/// The `dir` of a shape that has only the diagonals.
inline constexpr int kFourDirections = 4;

constexpr bool isPlayerModel(int model)
{
    return model < 1000 || model > 1'000'000;
}

/// 1 to 10; 0 for a model that is no player's.
int roleTypeOf(int model);
bool isMale(int model);
bool isFemale(int model);
bool isKid(int model);

/// The item that a player's model holds when it has no other.
int defaultWeaponOf(int model);
/// The type of that item; 0 when it is unknown.
int defaultWeaponTypeOf(int model);

struct Piece {
    Layer layer;
    std::wstring name;
};

/// None for what doesn't show on the sprite.
std::optional<Piece> pieceOf(eSceneComponent component, int id);

/// A message's map of components, whatever its types.
ComponentMap componentsIn(const auto& sent)
{
    return {sent.begin(), sent.end()};
}

} // namespace looks
