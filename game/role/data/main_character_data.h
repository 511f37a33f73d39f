#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace kestal::gsp {
struct RoleDetail;
}

/// How the equipment looks on a character.
struct stCharacterChangeEquipData {
    int colorTemplate = 1;
    int weaponID = 0;
    int hatID = 0;
    int8_t weaponColor = 0;
};

/// The player's own role.
struct stMainCharacterData {
    int64_t roleid = 0;
    std::wstring strName;
    int race = 0;
    int shape = 0; ///< the model's id
    int school = 0;
    int roleflag = 0;
    std::wstring schoolName;
    std::wstring schoolSkill;
    int sex = 0;
    std::map<int, int> attributes; ///< by attr::AttrType
    int TitleID = -1;
    int64_t exp = 0;
    int64_t nexp = 0; ///< needed for the next level
    int fightpet = 0;
    int showpet = 0;
    int servantid = 0;
    int64_t masterid = 0;
    int footprint = 0;
    stCharacterChangeEquipData EquipData;

    /// 0 for an attribute it doesn't have.
    int GetValue(int attribute) const;
};

/// The shapes of role creation, 1 to 10, and their later forms below 300 stand for models; others are models.
int modelOfRoleShape(int shape);
stMainCharacterData mainCharacterOf(const kestal::gsp::RoleDetail& role);
