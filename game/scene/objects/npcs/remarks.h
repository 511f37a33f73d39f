#pragma once

#include <string>
#include <vector>

/// What an NPC or a pet of that base id says in the scene.
std::vector<std::wstring> remarksOf(int baseId);
/// One of the first three; null when the choice falls on one that there isn't.
const std::wstring* randomRemark(const std::vector<std::wstring>& remarks);
