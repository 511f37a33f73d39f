#pragma once

#include "protocol/specialquest_records.h"

#include <span>

// What the client knows of quests by their ids and mission types alone.
namespace quests {

using Id = kestal::gsp::specialquest::SpecialQuestID;
using State = kestal::gsp::specialquest::SpecialQuestState;
using Step = kestal::gsp::specialquest::SpecialQuestType;

/// Both ends belong to it.
struct Range {
    int first;
    int last;

    constexpr bool has(int number) const { return first <= number && number <= last; }
};

constexpr bool isOneOf(int number, std::initializer_list<int> numbers)
{
    for (const int candidate : numbers)
        if (candidate == number)
            return true;
    return false;
}

inline constexpr Range kMainScenario{100000, 199999};
inline constexpr Range kMasterStroke{100001, 199999};
inline constexpr Range kMingDongJiangHu{300001, 319999};
inline constexpr Range kDummyBranch{300001, 399999};
inline constexpr Range kWuJueLing{Id::wujuelingtask1, Id::wujuelingtask21};

/// The state of a scenario quest that the player gave up.
inline constexpr int kGivenUp = -2;

// Mission types.
inline constexpr int kHandInMission = 11;
inline constexpr int kBringItemMission = 12;
inline constexpr int kFightMission = 40;
inline constexpr Range kUseItemMissions{20, 29};
inline constexpr Range kFightMissions{40, 49};
constexpr bool isAreaMission(int type)
{
    return type % 10 == 6;
}

/// A received quest that is not treated like all others.
struct Traits {
    int id = 0;
    /// The family whose counter it raises; 0 for none.
    int countedUnder = 0;
    bool isTimeLimited = false;
    bool hasFinishEffect = true;
};
Traits traitsOf(int quest);
/// All of them; those of a family stand in the order in which its giver's mark looks for them.
std::span<const Traits> allTraits();

/// A quest that may be done only so often.
struct Allowance {
    int id = 0;
    int limit = 0;
    /// What its label names as the limit.
    int shownLimit = 0;
    bool labelStopsAtLimit = true;
};
/// Null for any other quest, and for the school's, whose limit depends on the level.
const Allowance* allowanceOf(int quest);

/// Its display NPCs lose their marks once it is done.
constexpr bool clearsDisplayNpcsWhenDone(int quest)
{
    return isOneOf(quest, {102012, 200606, 210202});
}

} // namespace quests
