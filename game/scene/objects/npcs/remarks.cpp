/*
 * Copies an id's chat lines from the gossip table and picks one by a draw from 0 to 2.
 */
#include "game/scene/objects/npcs/remarks.h"

#include "base/random.h"
#include "config/pet.h"

std::vector<std::wstring> remarksOf(int baseId)
{
    const auto& lines = kestal::gsp::pet::GetPetGossipTableInstance().getRecorder(baseId).scenechat;
    return {lines.begin(), lines.end()};
}

const std::wstring* randomRemark(const std::vector<std::wstring>& remarks)
{
    const size_t choice = base::randomBelow(3);
    // With two remarks, a draw of 2 gives null.
    return choice < remarks.size() ? &remarks[choice] : nullptr;
}
