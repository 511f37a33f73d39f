#pragma once

#include "config/battle.h"

/// Skills, by their operate ids, that the demonstration shows in a way of their own.
namespace staged {

// Spells.
inline constexpr int kLongCall = 100007;
inline constexpr int kDouble = 100008;
inline constexpr int kLeapAcross = 110201;
inline constexpr int kFromTheMiddle = 140201;
inline constexpr int kCirclingSwords = 150302;
inline constexpr int kSwordSwarm = 160101;
inline constexpr int kSwordRounds = 170302;
inline constexpr int kLeapingShadows = 180101;
inline constexpr int kCrossingShadows = 190302;

/// Its illusions bring on the results, each that of one target.
constexpr bool strikesByIllusions(int skill)
{
    return skill == kLeapingShadows || skill == kSwordSwarm || skill == kSwordRounds;
}

// Attacks.
inline constexpr int kFlyingDragon = 120302;
inline constexpr int kSnare = 130502;
inline constexpr int kFlurry = 400009;

constexpr bool isGreatPalm(int skill)
{
    return skill == 130602 || skill == 500042 || skill == 500080;
}

constexpr bool isElephantCharge(int skill)
{
    return skill == 130202 || skill == 500041 || skill == 500081;
}

constexpr bool isProudDragon(int skill)
{
    return skill == 120201 || skill == 500008;
}

} // namespace staged

inline const kestal::gsp::battle::CBattleMagicConfig& magicRow(int magic)
{
    return kestal::gsp::battle::GetCBattleMagicConfigTableInstance().getRecorder(magic);
}
