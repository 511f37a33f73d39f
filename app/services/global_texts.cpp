/*
 * Fills the shared name lists from the string table, and they stay empty until InitGlobalStringRes
 * has run; the pet and team lookups do not use them.
 */
#include "app/services/global_texts.h"

#include "config/pet.h"
#include "config/rules/pets.h"
#include "config/texts.h"

#include <span>

using VARQ_UTILS::GETSTRING;

namespace {

// The order matters: the entry at index i is paired with text 1015 + i, so 520 gets 1016 and the
// last, 88, gets 1031.
constexpr std::array kEquipTypes = {264,  520, 776, 1032, 1288, 1544, 1800, 2056, 2312,
                                    2568, 280, 536, 312,  568,  40,   72,   88};
constexpr int kFirstEquipTypeText = 1015;
constexpr int kNamedTeamStates = 4;
constexpr int kFirstTeamStateText = 1257;

void fill(std::span<std::wstring> names, int firstText, int lastText)
{
    // Both ends count: 960 to 966 fills 7 of the 12 slots and leaves the rest empty.
    for (int text = firstText; text <= lastText; ++text)
        names[text - firstText] = GETSTRING(text);
}

} // namespace

void InitGlobalStringRes()
{
    fill(listSchoolName, 960, 966);
    fill(EquipName, 1001, 1008);
    fill(EquipMatchGem, 1009, 1014);
    for (int index = 0; index < std::ssize(kEquipTypes); ++index)
        c_stEquipInfoList[index] = {kEquipTypes[index], GETSTRING(kFirstEquipTypeText + index)};
}

std::wstring GetPetNameTextColourByStar(int star)
{
    return rules::petNameMarkup(kestal::gsp::pet::GetCPetstarsTableInstance().getRecorder(star).color);
}

std::wstring GetTeamStateName(int state)
{
    // State 1 gives text 1257 and state 4 gives 1260.
    return state >= 1 && state <= kNamedTeamStates ? GETSTRING(kFirstTeamStateText + state - 1) : L"";
}
