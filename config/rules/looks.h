#pragma once

#include <cstdint>
#include <string>
#include <vector>

// How models and effects look. A tint has red in its lowest byte, as sprites take it.
namespace rules {

/// The tint that leaves a sprite as it is.
inline constexpr uint32_t kNoDye = 0xFF808000;

/// Of an AARRGGBB colour.
constexpr uint32_t tintOf(uint32_t colour)
{
    return (colour & 0xFF00FF00) | (colour >> 16 & 0xFF) | (colour & 0xFF) << 16;
}

uint32_t dyeTint(int dye);
uint32_t petTint(int pet);

/// The scale of a character's or monster's `bodytype`.
float bodyScale(int bodyType);

/// The role shape, 1 to 10, that a player's model belongs to: its row of CreateRoleConfig.
int roleShapeOf(int model);

/// The path of the effect that cut-scenes know by this name; empty when there is none.
const std::wstring& effectPathNamed(const std::wstring& name);

enum class NumberColour { Red = 1, Yellow, Blue, Green };

/// The effect ids that draw a floating number, lowest digit first.
std::vector<int> digitEffects(int number, NumberColour colour);
/// The effect id of the picture beside the digits.
int signEffect(NumberColour colour);

} // namespace rules
