/*
 * Picks remarks and random places for figures that act by themselves.
 */
#include "game/scene/objects/npcs/habits.h"

#include "base/random.h"
#include "config/pet.h"
#include "game/scene/map/coordinates.h"

std::vector<std::wstring> remarksOf(int baseId)
{
    const auto& lines = kestal::gsp::pet::GetPetGossipTableInstance().getRecorder(baseId).scenechat;
    return {lines.begin(), lines.end()};
}

// Draws from three whatever the size: with a single remark, two choices out of three give null.
// The pointer leads into `remarks`.
const std::wstring* randomRemark(const std::vector<std::wstring>& remarks)
{
    const size_t choice = base::randomBelow(3);
    return choice < remarks.size() ? &remarks[choice] : nullptr;
}

Lorivane::CPOINT randomPlaceAround(Lorivane::CPOINT home, int cells)
{
    // For 2 cells, randomBelow(5) - 2 gives -2 to 2.
    const int across = base::randomBelow(2 * cells + 1) - cells, down = base::randomBelow(2 * cells + 1) - cells;
    return home + game::cornerOfCell(across, down);
}
