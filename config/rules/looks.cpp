/*
 * Chooses tints, scales, shapes and effect ids from tables and number ranges. Colour texts go
 * through colourIn and then tintOf, which swaps red and blue. lastDigitRow serves both role shapes
 * and floating numbers, whose digits numberEffect turns into effect ids by colour.
 */
#include "config/rules/looks.h"

#include "config/effect.h"
#include "config/effect_path.h"
#include "config/game.h"
#include "config/npc.h"
#include "config/pet.h"
#include "config/rules/text_fields.h"

namespace rules {

using namespace kestal::gsp;

namespace {

uint32_t tintIn(std::wstring_view text)
{
    return tintOf(colourIn(text));
}

// The tables count from 1, so the digit 0 is their row 10.
int lastDigitRow(int number)
{
    return number % 10 == 0 ? 10 : number % 10;
}

int numberEffect(int key, NumberColour colour)
{
    const auto& row = effect::GetCcoloreffectTableInstance().getRecorder(key);
    switch (colour) {
    case NumberColour::Red: return row.red;
    case NumberColour::Yellow: return row.yellow;
    case NumberColour::Blue: return row.blue;
    case NumberColour::Green: return row.green;
    }
    return 0;
}

} // namespace

uint32_t dyeTint(int dye)
{
    return dye > 0 ? tintIn(game::GetCranseconfigTableInstance().getRecorder(dye).color) : kNoDye;
}

uint32_t petTint(int pet)
{
    return tintIn(pet::GetCPetAttrTableInstance().getRecorder(pet).tbcolor1);
}

float bodyScale(int bodyType)
{
    // Types 1 to 5 mean 0.6 to 1.0, so 3 gives 0.8; 50 to 150 are percentages, and other values
    // leave the size alone.
    if (bodyType >= 1 && bodyType <= 5)
        return static_cast<float>(5 + bodyType) / 10;
    return bodyType >= 50 && bodyType <= 150 ? static_cast<float>(bodyType) / 100 : 1;
}

int roleShapeOf(int model)
{
    return lastDigitRow(model);
}

const std::wstring& effectPathNamed(const std::wstring& name)
{
    // The reference points into the table's record and lasts as long as that does.
    return EffectPath::GetCEffectPathTableInstance().findFirst([&](const auto& row) { return row.Name == name; }).Patn;
}

std::vector<int> digitEffects(int number, NumberColour colour)
{
    std::vector<int> effects;
    // 205 gives the effects of rows 5, 10 and 2; a number of 0 or less gives none.
    for (; number > 0; number /= 10)
        effects.push_back(numberEffect(lastDigitRow(number), colour));
    return effects;
}

int signEffect(NumberColour colour)
{
    constexpr int kSignRow = 100;
    return numberEffect(kSignRow, colour);
}

} // namespace rules
