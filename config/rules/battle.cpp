/*
 * Turns tables into answers for a battle: screen layout, formation effects, skill stages, attack
 * times and item rules. Formation rows come through formationRow, and formationBuffText asks
 * isFormationRestrained which of a row's two effect lists applies. An id without a row leads to
 * the default record, whose zeros and empty lists then shape the answer.
 */
#include "config/rules/battle.h"

#include "config/item.h"
#include "config/rules/looks.h"
#include "config/rules/text_fields.h"
#include "config/team.h"

#include <algorithm>
#include <cmath>

namespace rules {

using namespace kestal::gsp;
using XMLCONFIG::itemOr;
using XMLCONFIG::kNoId;

namespace {

constexpr int kPositionsPerSide = 14;
constexpr int kPositionsWithBuff = 5;

const battle::CFormationbaseConfig& formationRow(int formation)
{
    return battle::GetCFormationbaseConfigTableInstance().getRecorder(formation);
}

} // namespace

Spot BattleLayout::scaled(std::wstring_view spot) const
{
    const std::vector<int> numbers = numbersIn(spot);
    if (numbers.size() != 2)
        return {};
    // A float beyond the int range must not be cast to int, so the product is first held within
    // 2,000,000,000 either way.
    const auto fitted = [this](int value) { return static_cast<int>(std::clamp(value * scale, -2e9f, 2e9f)); };
    return {fitted(numbers[0]), fitted(numbers[1])};
}

BattleLayout battleLayoutFor(int screenWidth, int screenHeight)
{
    const auto& table = SystemSetting::GetResolutionTableInstance();
    const float screenShape = static_cast<float>(screenWidth) / static_cast<float>(std::max(screenHeight, 1));
    float leastDifference = 1000;
    int nearest = kNoId;
    float scale = 1;
    for (const auto& row : table) {
        if (row.longa == screenWidth && row.wide == screenHeight)
            return {&row};
        if (row.longa <= 0 || row.wide <= 0)
            continue;
        const auto width = static_cast<float>(row.longa);
        const float difference = std::abs(width / static_cast<float>(row.wide) - screenShape);
        // On equal differences the smaller id stays. A 2560 by 1440 screen against a 1280 by 720
        // row differs by 0 and gets scale 2, from the widths alone.
        if (difference < leastDifference) {
            leastDifference = difference;
            nearest = row.id;
            scale = static_cast<float>(screenWidth) / width;
        }
    }
    // Without a usable row this is the default record, at scale 1.
    return {&table.getRecorder(nearest), scale};
}

bool isFormationRestrained(int formation, int opposingFormation)
{
    const auto& row = formationRow(formation);
    // Without the check for kNoId, the zeros in a missing row's fear1 and fear2 would match an
    // opposing formation 0.
    return row.id != kNoId && formation != 0 && (opposingFormation == row.fear1 || opposingFormation == row.fear2);
}

std::optional<FormationBuffText> formationBuffText(int formation, int opposingFormation, int position)
{
    if (formation == 0 || position < 1 || position > 2 * kPositionsPerSide)
        return {};
    // Position 17 is place 2 of the second side and has a text; position 20 is place 5 and has
    // none.
    const int place = (position - 1) % kPositionsPerSide;
    if (place >= kPositionsWithBuff)
        return {};
    // Asked before the row is taken: with a cache folder, the look-up in here could end that
    // reference.
    const bool restrained = isFormationRestrained(formation, opposingFormation);
    const auto& row = formationRow(formation);
    return FormationBuffText{row.name, itemOr(restrained ? row.positionweak : row.positiondes, place)};
}

std::vector<int> formationEffects(int formation, int level)
{
    std::vector<int> effects;
    for (const auto& row : team::GetCZhenFaeffectTableInstance())
        if (row.zhenfaid == formation && row.zhenfaLv == level && row.effectid != 0)
            effects.push_back(row.effectid);
    return effects;
}

std::vector<int> skillStages(int skill)
{
    return numbersIn(battle::GetCSkillInfoTableInstance().getRecorder(skill).stagelist, L",");
}

const npc::CAttackTime& attackTimesOf(int model, int weaponType)
{
    const bool isRole = model < 1000 || model > 1'000'000;
    // Model 23 has role shape 3 and with weapon type 4 reads row 30004; model 1500 reads row
    // 15000000 whatever the weapon.
    const int64_t key = isRole ? roleShapeOf(model) * 10'000LL + weaponType : model * 10'000LL;
    return npc::GetCAttackTimeTableInstance().getRecorder(static_cast<int>(key));
}

bool isSummonItemForBattle(int item, int battle)
{
    return std::ranges::count(numbersIn(item::GetCBattleiniNpcTableInstance().getRecorder(item).battleid), battle) > 0;
}

bool itemAffectsMonster(int item, int monster)
{
    const auto& monsters = item::GetCItemBuffTableInstance().getRecorder(item).monsterids;
    // An item without a row has an empty list too, and so affects every monster.
    return monsters.empty() || std::ranges::count(monsters, monster) > 0;
}

} // namespace rules
