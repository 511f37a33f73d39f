/*
 * Gives the ids of items and pets as compile-time constants and derives an item's traits from its
 * id alone. Equipment and quest items are told by number range, grades and remedies by comparison
 * with single ids, and the stack limit rests on the two range tests. Nothing here holds state, so
 * a new item gets its treatment from the number chosen for it.
 */
#pragma once

// The ids of the items and pets of samples/features/role.

namespace sample {

inline constexpr int kRebirthPill = 31002;
inline constexpr int kSkillBook = 31100;
inline constexpr int kLesserTalisman = 31254;
inline constexpr int kGreaterTalisman = 31255;
inline constexpr int kFodder = 32000;
// Each fills one reserve.
inline constexpr int kFirstJar = 32014, kLastJar = 32017;
inline constexpr int kPotion = 33041;
inline constexpr int kHerb = 33042;
inline constexpr int kElixir = 33043;
inline constexpr int kRoughRuby = 35001;
inline constexpr int kCutRuby = 35002;
inline constexpr int kStarRuby = 35003;
inline constexpr int kPouch = 36067;
inline constexpr int kSpade = 36124;
inline constexpr int kBloodEssence = 36117;
inline constexpr int kCeladonVase = 36201;
inline constexpr int kBronzeMirror = 36202;
inline constexpr int kJadeDisc = 36203;
inline constexpr int kPelt = 36500;
inline constexpr int kRedPacket = 36501;
inline constexpr int kBountyNotice = 36502;
inline constexpr int kNet = 36510;
inline constexpr int kTigerTally = 36900;
inline constexpr int kSmallPurse = 38349;
inline constexpr int kFullPurse = 38350;
inline constexpr int kMoneyChest = 38771;
inline constexpr int kIronSword = 40001;
inline constexpr int kAzureSword = 40002;
inline constexpr int kRobe = 40101;
inline constexpr int kBoots = 40201;
inline constexpr int kLetter = 50001;

inline constexpr int kFoxPet = 201;

// Integer division makes 40000 to 49999 equipment: the boots, 40201, give 4.
constexpr bool isEquipment(int item)
{
    return item / 10'000 == 4;
}

constexpr bool isQuestItem(int item)
{
    return item / 10'000 == 5;
}

/// How well an antique has come through the ages: a row of npc.CAntiquePrice; 0 for all else.
constexpr int8_t gradeOf(int item)
{
    return item == kBronzeMirror ? 1 : item == kCeladonVase ? 2 : item == kJadeDisc ? 3 : 0;
}

/// What an item restores.
struct Remedy {
    // Zero restores nothing, so an item without a remedy compares equal to Remedy{}.
    int hp = 0;
    int mp = 0;
    bool operator==(const Remedy&) const = default;
};

constexpr Remedy remedyOf(int item)
{
    return item == kPotion   ? Remedy{150, 0}
           : item == kHerb   ? Remedy{0, 80}
           : item == kElixir ? Remedy{1000, 1000}
                             : Remedy{};
}

// Equipment and quest items don't stack: a letter, 50001, gives 1, a potion 99.
constexpr int largestStackOf(int item)
{
    return isEquipment(item) || isQuestItem(item) ? 1 : 99;
}

} // namespace sample
