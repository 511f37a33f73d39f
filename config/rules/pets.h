#pragma once

#include <array>
#include <cstdint>
#include <string>

// `pet` is a species, a row of CPetAttr; `colour` is a pet's colour grade, counted from 1.
namespace rules {

/// AARRGGBB. Without a row: white on a black shadow.
struct PetNameColours {
    uint32_t name = 0xFFFFFFFF;
    uint32_t shadow = 0xFF000000;
    uint32_t hover = 0xFFFFFFFF;
    uint32_t hoverShadow = 0xFF000000;
};

PetNameColours petNameColours(int colour);
/// The tag that gives the GUI text after it the name's colour.
std::wstring petNameMarkup(int colour);

/// The name of the growth grade that `growth` lies near; empty when there is none.
std::wstring petGrowthText(int pet, int growth);
/// The name of the band that holds a pet's score; empty when there is none.
std::wstring petGradeName(int grade);

/// How to spend `freePoints` on the five attributes.
std::array<int64_t, 5> recommendedPetPoints(int pet, int freePoints);

/// What freeing a pet gives.
int bloodPower(int useLevel, int colour);
/// The chance, 0 to 1, that one to four offered pets rise a colour.
double colourTransferRate(int colour, int petsOffered);

} // namespace rules
