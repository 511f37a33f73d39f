#pragma once

#include "config/battle.h"
#include "config/npc.h"
#include "config/system_setting.h"

#include <optional>

// A battle position is 1 to 14 on one side and 15 to 28 on the other.
namespace rules {

struct Spot {
    int x = 0;
    int y = 0;
    bool operator==(const Spot&) const = default;
};

/// The battle positions laid out for one screen size, and the factor that fits them to another.
struct BattleLayout {
    const kestal::gsp::SystemSetting::Resolution* row;
    float scale = 1;

    /// Scales "x;y"; any other text is the corner.
    Spot scaled(std::wstring_view spot) const;
};

/// The layout of exactly this screen, else the one nearest to its shape.
BattleLayout battleLayoutFor(int screenWidth, int screenHeight);

bool isFormationRestrained(int formation, int opposingFormation);

struct FormationBuffText {
    std::wstring name;
    std::wstring effect;
};

/// Only the first five positions of a side have one.
std::optional<FormationBuffText> formationBuffText(int formation, int opposingFormation, int position);

/// The effect ids shown over a side that fights in this formation.
std::vector<int> formationEffects(int formation, int level);

/// A skill's stages in playing order; none for a skill without a row.
std::vector<int> skillStages(int skill);

const kestal::gsp::npc::CAttackTime& attackTimesOf(int model, int weaponType);

/// Whether a summoning item lists this battle.
bool isSummonItemForBattle(int item, int battle);

/// An item that lists no monsters affects all.
bool itemAffectsMonster(int item, int monster);

} // namespace rules
