#pragma once

#include "base/life.h"
#include "engine/base/geometry.h"

#include <map>
#include <string>

// Scripts and the server know these numbers.

enum eMemberState : int {
    eTeamMemberNULL,
    eTeamMemberNormal,
    eTeamMemberAbsent,
    eTeamMemberReturn,
    eTeamMemberFallline,
    eTeamMemberMax
};

enum eTeamState : int { eTeamNull, eTeamNormal, eTeamWaiting, eTeamJHSummon };

enum eJHSummonState : int {
    eJHSummonNone,
    eJHSummonWaitingTeam, ///< the player waits in a queue
    eJHSummonTeamWaiting  ///< a team was formed, and waits for answers
};

struct stTeamMember : base::Life {
    bool IsNormal() const { return eMemberState == eTeamMemberNormal; }
    int getComponentNum() const { return static_cast<int>(components.size()); }
    /// 0 for an empty slot.
    int getComponent(int slot) const;
    void setPlace(int64_t sceneId, Lorivane::CPOINT point);

    int64_t id = 0;
    std::wstring strName;
    int level = 0;
    int eSchool = 0;
    int shapeID = 0;
    int iMapID = 0;
    int64_t iSceneID = 0;
    Lorivane::CPOINT ptLogicLocation{-1, -1};
    int HP = 0;
    int MaxHP = 1;
    int MP = 0;
    int MaxMP = 1;
    int eMemberState = eTeamMemberNULL;
    std::map<int8_t, int> components;
    int mulTimeType = 0;
    int mulExpTime = 0;
    int8_t campType = 0;
};

struct stApplyMember {
    int64_t id = 0;
    std::wstring strName;
    int level = 0;
    int eSchool = 0;
    int life = 60'000; ///< milliseconds left
};

/// A team near by.
struct stTeamInfo {
    int64_t teamid = 0;
    int64_t leaderid = 0;
    int minlevel = 0;
    int maxlevel = 0;
    std::wstring leadername;
    int leaderlevel = 0;
    int leaderschool = 0;
    int membernum = 0;
};

/// A character near by that has no team.
struct stSingleCharacter {
    int64_t id = 0;
    std::wstring strName;
    int level = 0;
    int eSchool = 0;
    Lorivane::CPOINT ptLogicLocation;
    int campType = 0;
};

struct stWaitingForTeamMember {
    int64_t id = 0;
    std::wstring strName;
    // Only the server and the scripts know their meaning.
    int value1 = 0;
    int value2 = 0;
    int value3 = 0;
};
