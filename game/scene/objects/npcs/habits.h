#pragma once

#include "engine/base/geometry.h"

#include <string>
#include <vector>

// What NPCs, passers-by and pets have in common.

/// What an NPC or a pet of that base id says in the scene.
std::vector<std::wstring> remarksOf(int baseId);
/// One of the first three; null when the choice falls on one that there isn't.
const std::wstring* randomRemark(const std::vector<std::wstring>& remarks);

/// Up to that many cells from home along each axis, in logic units.
Lorivane::CPOINT randomPlaceAround(Lorivane::CPOINT home, int cells);

/// These models of four directions look right in only one of them.
constexpr bool alwaysFacesRight(int model)
{
    return model == 6100 || model == 6126;
}
