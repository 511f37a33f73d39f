#pragma once

#include "engine/base/geometry.h"
#include "game/scene/map/coordinates.h"

#include <cstdint>
#include <string>

enum eSexType : int { eSexMale = 1, eSexFemale = 2 };

/// The bits of `characterstate`.
enum eCharacterState : int {
    eCharacterStateBattle = 0x1,
    eCharacterStateWatchBattle = 0x2,
    eCharacterStateFirstMark = 0x4,
    eCharacterStateSecondMark = 0x8,
    eCharacterStateFirstKite = 0x10,
    eCharacterStateSecondKite = 0x20,
    eCharacterStateOrnaments = 0x7C0,
    eCharacterStateFamily = 0x3800,
    eCharacterStateThirdMarks = 0xFC000,
    eCharacterStateHidden = 0x100000,
    eCharacterStateGameMaster = 0x200000,
    eCharacterStateThunder = 0x400000,
    eCharacterStateFirstJumpStyle = 0x800000, ///< three more follow
};

/// What the server tells of a role in the scene. Positions are logic ones.
struct stCharacterData {
    static constexpr int kLeaderIndex = 1;
    static constexpr int kLastIndex = 5;
    /// The `teamstate` of a member who walks with the leader.
    static constexpr int kWithTeam = 1;

    int64_t dwID = 0;
    std::wstring strName;
    int TitleID = -1;
    std::wstring strTitle;
    int face = 0;
    int eSex = eSexMale;
    int eSchool = 0;
    Lorivane::CPOINT ptPos;
    int dir = 0;
    Lorivane::CPOINT ptTargetPos = game::kNowhere;
    int level = 0;
    int64_t teamID = 0;
    int teamindex = 0;
    int teamstate = 0;
    int showpetlevel = 0;
    int shape = 0;
    std::wstring strStallName;
    int camp = 0;
    int relation = 0;
    int gongde = 0;
    int honour = 0;
    int baitangstate = 0;  ///< the step of the wedding ceremony
    int actuallyshape = 0; ///< shown in place of `shape`
    int characterstate = 0;
    int weaponbaseid = 0;
    bool bhighlevel = false;
    bool actiondefault = false;
    int footprint = 0;
    int awakestate = 0; ///< bit 0: awakened
    int hairColor = 0;
    int clothesColor = 0;
};
