#pragma once

#include <array>
#include <string>

// Names that many dialogs show, taken from the string table at the start.

struct stEquipType {
    int type;
    std::wstring name;
};

inline std::array<std::wstring, 12> listSchoolName;
inline std::array<std::wstring, 12> EquipName;
inline std::array<std::wstring, 12> EquipMatchGem;
inline std::array<stEquipType, 17> c_stEquipInfoList;

void InitGlobalStringRes();

/// Mark-up for a pet's name in the colour of its star's blood line; white for an unknown one.
std::wstring GetPetNameTextColourByStar(int star);

/// Empty for a state without a name.
std::wstring GetTeamStateName(int state);
