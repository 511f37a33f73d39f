#pragma once

/// A skill's id tells its kind, and its kind which table describes it.
enum eSkillType : int {
    eSkillTypeNone,
    eSkillTypeOther,
    eSkillTypeSchool,
    eSkillTypePet,
    eSkillTypeLife,
    eSkillTypeEquip,
    eSkillTypeZaxue, ///< miscellaneous
    eSkillTypeMarriage,
    eSkillTypeAwake,
};

// The bits of `bCanUseInBattle`.
inline constexpr int kSkillInBattle = 1;
inline constexpr int kSkillOutOfBattle = 2;
/// The `skilltype` of a skill that a pet is told to use.
inline constexpr int kActivePetSkill = 2;

inline constexpr int kAttackCommand = 1;
inline constexpr int kDefendCommand = 2;
inline constexpr int kCookingSkill = 310202;
inline constexpr int kShopSkill = 600002;
inline constexpr int kPortableShopSkill = 600018;
inline constexpr int kFlyRuneSkill = 600003;

constexpr eSkillType GetSkillTypeByID(int skill)
{
    if (skill < 100'000 || skill >= 900'000)
        return eSkillTypeNone;
    if (skill < 110'000)
        return eSkillTypeOther;
    constexpr eSkillType byFirstDigit[] = {eSkillTypeSchool, eSkillTypePet,   eSkillTypeLife,     eSkillTypeEquip,
                                           eSkillTypeSchool, eSkillTypeZaxue, eSkillTypeMarriage, eSkillTypeAwake};
    return byFirstDigit[skill / 100'000 - 1];
}
