/*
 * Reads pet tables for name colours, growth and grade texts, attribute points and rates. Each
 * function takes a row by id or the first band that fits. A missing row shows as zeros or empty
 * texts, except for name colours, which check for it and have their own answer.
 */
#include "config/rules/pets.h"

#include "config/pet.h"
#include "config/rules/text_fields.h"
#include "config/texts.h"

#include <algorithm>
#include <cstdlib>

namespace rules {

using namespace kestal::gsp;
using XMLCONFIG::itemOr;
using XMLCONFIG::kNoId;

PetNameColours petNameColours(int colour)
{
    const auto& row = pet::GetCPetXueMaiConfigTableInstance().getRecorder(colour);
    if (row.id == kNoId)
        return {};
    return {colourIn(row.colourrgb), colourIn(row.colournormal), colourIn(row.colourhover),
            colourIn(row.hoverprojection)};
}

std::wstring petNameMarkup(int colour)
{
    const auto& row = pet::GetCPetXueMaiConfigTableInstance().getRecorder(colour);
    const std::wstring text = row.id == kNoId ? L"FFFFFFFF" : row.colourrgb;
    return L"[colrect='tl:" + text + L" tr:" + text + L" bl:" + text + L" br:" + text + L"']";
}

std::wstring petGrowthText(int pet, int growth)
{
    constexpr int kFirstGradeText = 1098, kGrades = 5, kTolerance = 5;
    const auto& rates = pet::GetCPetAttrTableInstance().getRecorder(pet).growrate;
    // The first rate within 5 wins: with rates 1000 and 1010, growth 1005 gets text 1098 and
    // growth 1008 gets 1099. 64 bits keep the difference from overflowing.
    for (int grade = 0; grade < kGrades && grade < std::ssize(rates); ++grade)
        if (std::abs(int64_t{rates[grade]} - growth) <= kTolerance)
            return VARQ_UTILS::GETSTRING(kFirstGradeText + grade);
    return {};
}

std::wstring petGradeName(int grade)
{
    constexpr int kBands = 7;
    const auto holdsIt = [grade](const pet::CPetGradeLevelCfg& band) {
        // Both ends of a band count, and rows with ids outside 1 to 7 are passed over.
        return band.id >= 1 && band.id <= kBands && band.mingrade <= grade && grade <= band.maxgrade;
    };
    return pet::GetCPetGradeLevelCfgTableInstance().findFirst(holdsIt).gradelevel;
}

std::array<int64_t, 5> recommendedPetPoints(int pet, int freePoints)
{
    const auto& weights = pet::GetCPetAttrTableInstance().getRecorder(pet).addpoint;
    std::array<int64_t, 5> points;
    // The integer division comes first: 10 free points give 2 for each unit of weight, so weight 3
    // gets 6. Missing and negative weights count as 0.
    for (int attribute = 0; attribute < std::ssize(points); ++attribute)
        points[attribute] = int64_t{freePoints / 4} * std::max(itemOr(weights, attribute), 0);
    return points;
}

int bloodPower(int useLevel, int colour)
{
    // Colours count from 1; one outside the list gives 0.
    return itemOr(pet::GetCPetBloodPowerConfigTableInstance().getRecorder(useLevel).powervalue, colour - 1);
}

double colourTransferRate(int colour, int petsOffered)
{
    const auto& row = pet::GetCPetDouzhuanRateTableInstance().getRecorder(colour);
    const double rates[] = {row.one, row.two, row.three, row.four};
    // One pet offered reads the first rate; outside 1 to 4 the answer is 0, and the array isn't
    // touched.
    return petsOffered >= 1 && petsOffered <= std::ssize(rates) ? rates[petsOffered - 1] : 0;
}

} // namespace rules
